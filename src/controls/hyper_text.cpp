/*
 * Keeps a text of limited length and the runs made from it, and draws those runs. SetText and
 * AppendText cut and store the text, then hand over to the virtual Rebuild, which makes the runs
 * through MakeRun. The constructors only store the text, so nothing is there to draw until Rebuild
 * has run once.
 */
#include "controls/hyper_text.h"

#include "core/base/result.h"
#include "core/layout/layout.h"
#include "media/text/font.h"

#include <algorithm>
#include <cstring>

ozu_HyperText::ozu_HyperText(i32* result, const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    *result = block != nullptr ? result::k_Ok : result::k_Failed;
    // A negative length becomes 0, which Init replaces by the default of 1024.
    if (block != nullptr)
        Init(block->GetString("hypertext"), static_cast<u32>(std::max(block->GetInt("hypermaxlength"), 0)));
}

ozu_HyperText::ozu_HyperText(const char* text, u32 maxLength)
{
    Init(text, maxLength);
}

void ozu_HyperText::Init(const char* text, u32 maxLength)
{
    m_hyperMaxLength = maxLength != 0 ? maxLength : k_DefaultMaxLength;
    if (text != nullptr)
        m_hyperText.assign(text, strnlen(text, m_hyperMaxLength));
    m_runStyle.format = text_format::k_Left;
}

i32 ozu_HyperText::SetText(const char* text, u32 count)
{
    if (text == nullptr)
        return result::k_Missing;
    // The new string is complete before the old one goes, so text may point into the present text.
    m_hyperText = std::string(text, strnlen(text, std::min(count, m_hyperMaxLength)));
    return Rebuild(nullptr);
}

i32 ozu_HyperText::AppendText(const char* text)
{
    if (text == nullptr)
        return result::k_Missing;
    // Only the room that is left gets filled: with a limit of 1024 and 1000 characters held, 24 of
    // 30 are added. When there is no room, added is empty but not null, so Rebuild does not start
    // anew.
    const std::string added(text, strnlen(text, m_hyperMaxLength - m_hyperText.size()));
    m_hyperText += added;
    return Rebuild(added.c_str());
}

i32 ozu_HyperText::Rebuild(const char* added)
{
    if (added == nullptr)
        m_runs.clear();
    const std::string_view text = added != nullptr ? std::string_view(added) : m_hyperText;
    if (!text.empty())
        MakeRun(text);
    return result::k_Ok;
}

ozu_HyperText::Run& ozu_HyperText::MakeRun(std::string_view text)
{
    Run& run = m_runs.emplace_back();
    run.text.Init(std::string(text).c_str(), static_cast<u32>(text.size()), m_runStyle);
    run.font = run.text.GetFont();
    // Only name and size come from the fallback; colours and the rest of the run's style stay.
    if (run.font == nullptr) {
        run.text.SetFontName(m_fallbackFont.fontName.c_str());
        run.text.SetFontSize(m_fallbackFont.fontSize);
        run.font = run.text.GetFont();
    }
    run.width = run.font != nullptr ? run.font->GetStringWidth(run.text.GetText()) : 0;
    run.height = run.font != nullptr ? run.font->GetLineHeight() : static_cast<i32>(m_fallbackFont.fontSize);
    return run;
}

i32 ozu_HyperText::Draw(ozu_Surface* surface, const RECT* rect, i32 dx, i32 dy)
{
    for (Run& run : m_runs) {
        if (run.font == nullptr)
            continue;
        const ozu_TextBase::Style& style = run.text.GetTextStyle();
        const auto draw = [&](i32 x, i32 y, u32 colour) {
            RECT place { x, y, x + run.width, y + run.height };
            RECT clip = *rect;
            return run.font->DrawString(
                surface, &place, &clip, run.text.GetText(), style.format, colour, style.underline);
        };
        const i32 x = rect->left + dx + run.x;
        const i32 y = rect->top + dy + run.y;
        // The shadow lies one pixel to the left and below, and is drawn first so that the text
        // covers it.
        if (style.shadow) {
            if (const i32 result = draw(x - 1, y + 1, style.shadowColour); result != result::k_Ok)
                return result;
        }
        draw(x, y, style.colour);
    }
    return result::k_Ok;
}
