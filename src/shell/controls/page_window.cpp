#include "shell/controls/page_window.h"

#include "core/ui/ui.h"
#include "media/pixels/blitter.h"

static constexpr u32 k_KeyColour = 0xFF00FF;

ShellPageWindow::ShellPageWindow(i32* result, i32 id, const char* block, u32 depth, u32 layer, bool refillKey)
    : ozu_Window(result, id, block, depth, layer)
    , m_bRefillKey(refillKey)
{ }

void ShellPageWindow::Draw(const PaintRequest& paint)
{
    if (!IsTransparent()) {
        ozu_Window::Draw(paint);
        return;
    }
    if (!paint.HasPictures() || (m_bKeyFilled && !m_bRefillKey))
        return;

    const RECT all { 0, 0, GetWidth(), GetHeight() };
    m_bKeyFilled = true;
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
