// One TrueType face at one size: draws and measures text. Get fonts from the UI root's font cache by their key.
#pragma once

#include "core/base/object.h"
#include "media/resources/named_cache.h"

#include <array>
#include <memory>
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
    i32 Close();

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
    struct Face; // what FreeType holds
    struct Glyph;

    std::string m_key;
    std::string m_faceName;
    i32 m_pointSize = 0;
    i32 m_bold = 0;
    i32 m_italic = 0;
    i32 m_lineHeight = 0;
    i32 m_ascent = 0;
    i32 m_lineSpacing = 0;
    i32 m_tabWidth = -1;
    POINT m_end;
    std::unique_ptr<Face> m_face;
};
