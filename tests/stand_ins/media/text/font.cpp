// Characters of eight pixels that nobody sees.
#include "media/text/font.h"

struct ozu_Font::Face
{ };

struct ozu_Font::Glyph
{ };

// The parts are joined by bars: face "Sans", size 12, not bold, italic gives "Sans|12|0|1".
std::string ozu_Font::MakeKey(std::string_view face, i32 size, i32 bold, i32 italic)
{
    return std::string(face) + '|' + std::to_string(size) + '|' + std::to_string(bold) + '|' + std::to_string(italic);
}

ozu_Font::ozu_Font(i32* result, const char* key)
    : m_key(key)
{
    *result = result::k_Ok;
}

ozu_Font::~ozu_Font() = default;

i32 ozu_Font::Open()
{
    return result::k_Ok;
}

i32 ozu_Font::DrawString(ozu_Surface*, RECT*, RECT*, const char*, u32, u32, i32)
{
    return result::k_Ok;
}

// Counts bytes up to the closing zero, eight pixels each, so "lost" is 32 wide. The text must not
// be null.
i32 ozu_Font::GetStringWidth(const char* text)
{
    return static_cast<i32>(std::string_view(text).size()) * 8;
}
