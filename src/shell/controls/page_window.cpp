#include "shell/controls/page_window.h"

#include "core/ui/ui.h"
#include "media/pixels/blitter.h"

static constexpr u32 k_KeyColour = 0xFF00FF;

ShellPageWindow::ShellPageWindow(i32* result, i32 id, const char* block, u32 depth, u32 layer, bool refillKey)
    : ozu_Window(result, id, block, depth, layer)
    , m_bRefillKey(refillKey)
{ }

i32 ShellPageWindow::Draw(ozu_Surface* surface, i32 dx, i32 dy, const RECT* clip)
{
    if (!IsTransparent())
        return ozu_Window::Draw(surface, dx, dy, clip);
    if ((m_bKeyFilled && !m_bRefillKey) || GetColourSurface() == nullptr)
        return result::k_Ok;

    const RECT all { 0, 0, GetWidth(), GetHeight() };
    m_bKeyFilled = true;
    return g_pUI->GetBlitter()->Fill(GetColourSurface(), clip != nullptr ? clip : &all, k_KeyColour, 0);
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
