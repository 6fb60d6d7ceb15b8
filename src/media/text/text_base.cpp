/*
 * Keeps a text with its style and draws it with a font borrowed from the font cache. Text and
 * style come from a layout block or from the caller, and both ways end in Init. Changes to the
 * font's name, size, bold or italic only mark it as dirty; GetFont then swaps it through
 * ReloadFont, so several changes in a row cost one load. DrawText and FitChars get the font that
 * way before they use it, and the destructor gives it back.
 */
#include "media/text/text_base.h"

#include "core/base/rect.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "media/devices.h"
#include "media/text/font.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace {

constexpr std::size_t k_MostFontName = 260;

// Null gives an empty text. The result is a copy, so it may be assigned to the string that text
// points into.
std::string CutText(const char* text, std::size_t most)
{
    return text != nullptr ? std::string(text, strnlen(text, most)) : std::string();
}

// ---- layout keys ----------------------------------------------------------------------------------------------

u32 ReadFontSize(const ldl_DataBlock& block)
{
    const char* sizes = block.GetString("fontsizedependent");
    // The size for the current resolution is only the default for "fontsize". It keeps its low
    // eight bits, and is 0 if the list doesn't name the resolution.
    const u32 usual = sizes != nullptr ? static_cast<u8>(ParseResolutionValue(sizes)) : ozu_TextBase::Style {}.fontSize;
    return static_cast<u32>(block.GetInt("fontsize", static_cast<i32>(usual)));
}

// No word gives no flag at all, while an unknown one counts as left.
u32 ReadJustification(const char* word)
{
    using namespace text_format;
    if (word == nullptr)
        return 0;
    if (EqualsNoCase(word, "right"))
        return k_Right;
    if (EqualsNoCase(word, "center"))
        return k_Center;
    if (EqualsNoCase(word, "full"))
        return k_Full;
    if (EqualsNoCase(word, "all"))
        return k_All;
    return k_Left;
}

u32 ReadFormat(const ldl_DataBlock& block)
{
    using namespace text_format;
    const char* justification = block.GetString("just");
    const bool centered = block.GetBool("vertcenter");
    const bool wrapped = block.GetBool("wordwrap");
    // One of the three keys is enough to leave the defaults below unused. A switch that is off
    // counts as absent, so "wordwrap" turned off alone still gets them.
    if (justification != nullptr || centered || wrapped)
        return ReadJustification(justification) | (centered ? k_VertCenter : 0) | (wrapped ? k_WordWrap : 0);

    return block.IsWord("textblttype", "fill") ? k_Left | k_WordWrap : k_Center | k_VertCenter;
}

} // namespace

ozu_TextBase::ozu_TextBase(const char* block, const char* textKey)
{
    InitFromLdl(block, textKey);
}

ozu_TextBase::ozu_TextBase(const char* text, u32 maxLength)
{
    Init(text, maxLength, Style {});
}

ozu_TextBase::~ozu_TextBase()
{
    if (m_font != nullptr && g_Devices.fonts != nullptr)
        g_Devices.fonts->Release(m_font);
}

i32 ozu_TextBase::InitFromLdl(const char* name, const char* textKey)
{
    const ldl_DataBlock* block = FindBlock(name);
    // Without its block the object stays as it was.
    if (block == nullptr)
        return result::k_Failed;

    Style style;
    if (const char* fontName = block->GetString("fontname"))
        style.fontName = fontName;
    style.fontSize = ReadFontSize(*block);
    style.colour = ReadColour(*block, "fontcolor", style.colour);
    style.shadowColour = ReadColour(*block, "fontshadowcolor", style.shadowColour);
    style.bold = block->GetInt("boldfont");
    style.italic = block->GetInt("italicfont");
    style.underline = block->GetInt("underlinefont");
    style.shadow = block->GetBool("shadowfont");
    style.format = ReadFormat(*block);
    // A negative length becomes 0, for which Init takes the default.
    const i32 maxLength = std::max(block->GetInt("maxlength"), 0);
    Init(block->GetString(textKey != nullptr ? textKey : "text"), static_cast<u32>(maxLength), style);
    return result::k_Ok;
}

void ozu_TextBase::Init(const char* text, u32 maxLength, const Style& style)
{
    m_maxLength = maxLength != 0 ? maxLength : k_DefaultMaxLength;
    m_text = CutText(text, m_maxLength);
    m_style = style;
    // Only ever shortens the name; the minimum keeps resize from padding it with NULs.
    m_style.fontName.resize(std::min(m_style.fontName.size(), k_MostFontName));
    m_fontDirty = true;
}

// ---- the text -------------------------------------------------------------------------------------------------

i32 ozu_TextBase::SetText(const char* text, u32 count)
{
    if (text == nullptr)
        return result::k_Missing;
    m_text = CutText(text, std::min(count, m_maxLength)); // text may be this very one
    return result::k_Ok;
}

i32 ozu_TextBase::AppendText(const char* text)
{
    if (text == nullptr)
        return result::k_Missing;
    // The difference can't wrap around, because Init, SetText and SetMaskedText keep the text
    // within the limit. With a limit of 10 and 8 characters present, at most 2 are added.
    m_text += CutText(text, m_maxLength - m_text.size());
    return result::k_Ok;
}

i32 ozu_TextBase::SetMaskedText(u32 count)
{
    m_text.assign(std::min(count, m_maxLength), '*');
    return result::k_Ok;
}

// Counts from 1. If there are fewer matches than nth, the last one is returned: the 5th blank of
// "a b c" is its second. Null only if there is none.
const char* FindAnyOf(const char* text, const char* characters, i32 nth)
{
    if (text == nullptr || characters == nullptr)
        return nullptr;
    const char* found = std::strpbrk(text, characters);
    for (; found != nullptr && nth > 1; --nth) {
        const char* next = std::strpbrk(found + 1, characters);
        if (next == nullptr)
            break;
        found = next;
    }
    return found;
}

// Finds the value for the current screen size in a list such as "800x600?10:1024x768?12", which
// gives 12 at 1024x768. The search ends with 0 at the first entry that can't be read, at the end
// of the list, or while no width is set.
i32 ParseResolutionValue(const char* text)
{
    if (text == nullptr)
        return result::k_Missing;
    while (g_Devices.width != 0) {
        i32 width, height, value;
        if (std::sscanf(text, "%dx%d?%d", &width, &height, &value) != 3
            && std::sscanf(text, "%dX%d?%d", &width, &height, &value) != 3)
            break;
        if (width == g_Devices.width && height == g_Devices.height)
            return value;
        const char* separator = std::strchr(text, ':');
        if (separator == nullptr)
            break;
        text = separator + 1;
    }
    return 0;
}

// ---- the font -------------------------------------------------------------------------------------------------

void ozu_TextBase::SetFontName(const char* name)
{
    if (name == nullptr)
        return;
    m_style.fontName = CutText(name, k_MostFontName);
    m_fontDirty = true;
}

void ozu_TextBase::SetFontSize(u32 points)
{
    m_style.fontSize = points;
    m_fontDirty = true;
}

void ozu_TextBase::SetBold(i32 bold)
{
    m_style.bold = bold;
    m_fontDirty = true;
}

void ozu_TextBase::SetItalic(i32 italic)
{
    m_style.italic = italic;
    m_fontDirty = true;
}

// May be null, without a cache or after a failed load. The text keeps its claim on the font and
// releases it itself.
ozu_Font* ozu_TextBase::GetFont()
{
    ReloadFont();
    return m_font;
}

void ozu_TextBase::ReloadFont()
{
    if (!m_fontDirty || g_Devices.fonts == nullptr)
        return;

    // The new one first: a font that stays the same is not read again.
    ozu_FontCache& fonts = *g_Devices.fonts;
    const std::string key
        = ozu_Font::MakeKey(m_style.fontName, static_cast<i32>(m_style.fontSize), m_style.bold, m_style.italic);
    ozu_Font* font = fonts.Load(key.c_str());
    if (m_font != nullptr)
        fonts.Release(m_font);
    m_font = font;
    // After a failure the old font is gone and the flag stays set, so the next GetFont tries
    // again.
    m_fontDirty = font == nullptr;
}

i32 ozu_TextBase::DrawText(ozu_Surface* surface, const RECT* rect, const RECT* clip)
{
    if (m_text.empty() || GetFont() == nullptr)
        return result::k_Ok;

    // Works on copies of both rectangles, because DrawString may clip them in place and the
    // shadow's pass must not change those of the text.
    const auto draw = [&](RECT place, u32 colour) {
        RECT part = clip != nullptr ? *clip : RECT {};
        return m_font->DrawString(surface, &place, clip != nullptr ? &part : nullptr, m_text.c_str(), m_style.format,
            colour, m_style.underline);
    };
    // The shadow goes first, a pixel to the left and down, so that the text covers it.
    if (m_style.shadow) {
        if (const i32 result = draw(ozu_Rect::Offset(*rect, -1, 1), m_style.shadowColour); result != result::k_Ok)
            return result;
    }
    return draw(*rect, m_style.colour);
}

// Counts the characters of the whole words that stay narrower than width, each with the delimiter
// behind it. If "ab " is 20 wide and "cd" 15, a width of 30 gives 3. A first word that is too wide
// gives 0.
u32 ozu_TextBase::FitChars(const char* text, i32 width)
{
    if (text == nullptr || GetFont() == nullptr)
        return 0;

    std::size_t count = 0;
    i32 total = 0;
    while (true) {
        const char* rest = text + count;
        const char* delimiter = FindAnyOf(rest, " \t\n", 1);
        const std::string word = delimiter != nullptr ? std::string(rest, delimiter + 1) : std::string(rest);
        total += m_font->GetStringWidth(word.c_str());
        // A text exactly as wide as the limit no longer fits.
        if (total >= width)
            return static_cast<u32>(count);
        count += word.size();
        // A line end is counted, too, and closes the line.
        if (delimiter == nullptr || *delimiter == '\n')
            return static_cast<u32>(count);
    }
}
