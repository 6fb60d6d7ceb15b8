#include "shell/controls/text_bg_static.h"

#include "core/layout/layout.h"
#include "core/ui/ui.h"
#include "core/ui/window.h"
#include "media/pixels/blitter.h"

TextBgStatic::TextBgStatic(i32* result, i32 id, const char* name)
    : ozu_Static(result, id, name)
{
    if (*result != result::k_Ok)
        return;
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr) {
        *result = result::k_NoBlock;
        return;
    }
    SetGroups(0, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy); // whatever pictures its block names

    const auto gives = [&](const char* key) { return block->GetAttributeType(key) == ldl_Type::Int; };
    m_bUseTextBg = block->GetBool("usetextbg");
    if (gives("textbgred") && gives("textbggreen") && gives("textbgblue"))
        m_crTextBg = ReadColour(*block, "textbg");
}

i32 TextBgStatic::Draw(ozu_Surface* surface, i32 dx, i32 dy, const RECT* clip)
{
    DrawImages(surface, dx, dy, clip);
    return DrawText(surface, dx, dy);
}

i32 TextBgStatic::DrawImages(ozu_Surface* surface, i32 dx, i32 dy, const RECT*)
{
    if (surface == nullptr && m_ownerWindow != nullptr)
        surface = m_ownerWindow->GetColourSurface();
    if (IsHidden() || !m_bUseTextBg || surface == nullptr)
        return result::k_Ok;
    const RECT rect = GetSurfaceRect(dx, dy);
    g_pUI->GetBlitter()->Fill(surface, &rect, m_crTextBg, 0);
    if (surface == m_ownerWindow->GetColourSurface())
        m_ownerWindow->Invalidate(&rect);
    return result::k_Ok;
}
