/*
 * Draws a label in two passes: Draw fills the ground when pictures are due and leaves the text to
 * the base class. The constructor reads the switch and the colour from the block.
 */
#include "shell/controls/text_bg_static.h"

#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "ui/ui.h"
#include "ui/window.h"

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

    // If one of the three parts is absent or no integer, m_crTextBg stays 0.
    const auto gives = [&](const char* key) { return block->GetAttributeType(key) == ldl_Type::Int; };
    m_bUseTextBg = block->GetBool("usetextbg");
    if (gives("textbgred") && gives("textbggreen") && gives("textbgblue"))
        m_crTextBg = ReadColour(*block, "textbg");
}

void TextBgStatic::Draw(const PaintRequest& paint)
{
    const RECT rect = GetSurfaceRect(paint.dx, paint.dy);
    if (paint.HasPictures() && m_bUseTextBg)
        g_pUI->GetBlitter()->Fill(paint.surface, &rect, m_crTextBg, 0);
    // Narrowed to texts, so no picture of the base class covers the fill.
    ozu_Static::Draw(paint.Only(PaintRequest::k_Texts));
}
