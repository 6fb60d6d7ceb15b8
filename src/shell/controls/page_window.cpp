/*
 * Fills transparent pages with the key colour instead of their pictures, and lets popups close on
 * a click outside them.
 */
#include "shell/controls/page_window.h"

#include "media/pixels/blitter.h"
#include "ui/ui.h"

static constexpr u32 k_KeyColour = 0xFF00FF;

void ShellPageWindow::Draw(const PaintRequest& paint)
{
    if (!IsTransparent()) {
        ozu_Window::Draw(paint);
        return;
    }
    if (!paint.HasPictures())
        return;

    const RECT all { 0, 0, GetWidth(), GetHeight() };
    // Without a clip the whole window is filled, in its own coordinates from 0, 0.
    g_pUI->GetBlitter()->Fill(paint.surface, paint.clip != nullptr ? paint.clip : &all, k_KeyColour, 0);
}

void ShellPopupWindow::OnLeftDownOutside(const ozu_MouseEvent&)
{
    if (!IsCloseOnOutsideClick())
        return;
    HideTree();
    RaiseInputResult(input::k_Handled);
}

void ShellPopupWindow::OnRightDownOutside(const ozu_MouseEvent& event)
{
    OnLeftDownOutside(event);
}
