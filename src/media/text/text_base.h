// The text of a control: a bounded buffer, its font, colours and justification.
#pragma once

#include "core/base/types.h"

#include <string>
#include <string_view>

class ozu_Font;
class ozu_Surface;

// How ozu_Font::DrawString lays text out.
namespace text_format {

inline constexpr u32 k_Left = 1;
inline constexpr u32 k_Right = 2;
inline constexpr u32 k_Center = 4;
inline constexpr u32 k_Full = 8;
inline constexpr u32 k_All = 16;
inline constexpr u32 k_VertCenter = 32;
inline constexpr u32 k_WordWrap = 64;

} // namespace text_format

class ozu_TextBase
{
public:
    static constexpr u32 k_DefaultMaxLength = 256;

    struct Style
    {
        std::string fontName = "arial.ttf";
        u32 fontSize = 12;
        u32 colour = 0xFFFFFF; // 0x00BBGGRR
        u32 shadowColour = 0;
        i32 bold = 0;
        i32 italic = 0;
        i32 underline = 0; // thickness in pixels
        bool shadow = false;
        u32 format = text_format::k_Center | text_format::k_VertCenter;
    };

    explicit ozu_TextBase(const char* block, const char* textKey = nullptr); // from a layout block
    ozu_TextBase(const char* text, u32 maxLength);
    ozu_TextBase(const ozu_TextBase&) = delete;
    ozu_TextBase& operator=(const ozu_TextBase&) = delete;
    virtual ~ozu_TextBase();

    i32 InitFromLdl(const char* block, const char* textKey);
    void Init(const char* text, u32 maxLength, const Style& style);

    const char* GetText() const { return m_text.c_str(); }
    u32 GetTextLength() const { return static_cast<u32>(m_text.size()); }
    u32 GetMaxLength() const { return m_maxLength; }
    const Style& GetTextStyle() const { return m_style; }
    void SetTextColour(u32 colour) { m_style.colour = colour; }
    void SetTextFormat(u32 format) { m_style.format = format; }

    virtual i32 SetText(const char* text, u32 count = 0xFFFFFFFF);
    virtual i32 AppendText(const char* text);
    virtual i32 SetMaskedText(u32 count); // as many asterisks
    virtual void SetFontName(const char* name);
    virtual void SetFontSize(u32 points);
    void SetBold(i32 bold);
    void SetItalic(i32 italic);

    ozu_Font* GetFont(); // loads it when it is due; null when it cannot be had
    void ReloadFont();
    i32 DrawText(ozu_Surface* surface, const RECT* rect, const RECT* clip = nullptr); // null: it may leave the rect
    u32 FitChars(const char* text, i32 width); // how many characters fit, word by word

protected:
    std::string m_text;
    u32 m_maxLength = k_DefaultMaxLength;
    Style m_style;
    ozu_Font* m_font = nullptr; // one use of the font cache
    bool m_fontDirty = true;
};

// The nth place in text where any of the characters stands; the last one when there are fewer; null when there is none.
const char* FindAnyOf(const char* text, const char* characters, i32 nth);

// The value for the size of the screen out of "640x480?10:800x600?12"; 0 when it has none, k_Missing without a text.
i32 ParseResolutionValue(const char* text);
