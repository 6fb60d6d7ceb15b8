// The windows of the shell's pages.
#pragma once

#include "ui/window.h"

// Every page, dialog and bar. A transparent one is filled with the key colour, which is see-through: only its controls
// show.
class ShellPageWindow : public ozu_Window
{
public:
    using ozu_Window::ozu_Window;

    void Draw(const PaintRequest& paint) override;
};

// A window that a click outside it hides. It can be shown again as it was.
class ShellPopupWindow : public ShellPageWindow
{
public:
    using ShellPageWindow::ShellPageWindow;

    void OnLeftDownOutside(const ozu_MouseEvent& event) override;
    void OnRightDownOutside(const ozu_MouseEvent& event) override;
};
