// One TrueType face at one size: draws and measures text. Get fonts from the UI root's font cache by their key.
#pragma once

#include "core/base/object.h"
#include "media/resources/named_cache.h"

#include <array>
#include <string>
#include <vector>

class ozu_Surface;

class ozu_Font : public ozu_Base
{
public:
    // "face|points|bold|italic"
    static std::string MakeKey(std::string_view face, i32 size, i32 bold, i32 italic);

    ozu_Font(i32* result, const char* key);
    ~ozu_Font() override;

    const char* GetPath() const { return m_key.c_str(); }
    i32 Open();
    i32 LoadResource() { return Open(); }
    void Close();

    i32 GetPointSize() const { return m_pointSize; }
    i32 GetLineHeight() const { return m_lineHeight; }
    i32 GetAscent() const { return m_ascent; }
    i32 GetLineSpacing() const { return m_lineSpacing; }
    i32 SetLineSpacing(i32 spacing); // returns the previous value
    i32 SetTabWidth(i32 width);
    bool GetEndPosition(POINT* position) const; // where the last DrawString stopped

    // flags: text_format. A null surface is the screen, a null rect or clip all of it.
    i32 DrawString(
        ozu_Surface* surface, RECT* rect, RECT* clip, const char* text, u32 flags, u32 colour, i32 underline);
    // Measures one line: moves pen and cursor. A null rect does not wrap.
    i32 MeasureText(RECT* rect, POINT* pen, i32* top, i32* bottom, const char** cursor, const char* end,
        bool breakWords, bool charWrap);
    i32 GetStringWidth(const char* text);

private:
    struct Glyph
    {
        bool loaded = false;
        i32 advance = 0;
        i32 left = 0, top = 0; // of its picture: from the pen to the right, from the baseline down
        i32 width = 0, height = 0;
        std::size_t picture = 0; // where its rows begin in m_pictures
    };

    struct Line;
    class Painter;

    i32 MakeGlyphs(std::vector<u8> face);
    const Glyph& GetGlyph(char character) const { return m_glyphs[static_cast<u8>(character)]; }
    i32 GetAdvance(char character, i32 lineWidth) const;
    const char* FindLineEnd(const Line& line) const;
    i32 LayoutRun(const Line& line, Painter* painter, POINT* pen, const char** cursor) const;
    i32 DrawLines(Painter& painter, const RECT& rect, std::string_view text, u32 flags);

    std::string m_key;
    i32 m_pointSize = 0;
    i32 m_lineHeight = 0;
    i32 m_ascent = 0;
    i32 m_lineSpacing = 0;
    i32 m_tabWidth = 0;
    POINT m_end;
    std::array<Glyph, 256> m_glyphs; // by character, Latin-1
    std::vector<u8> m_pictures;      // opacity, a byte a pixel
};
