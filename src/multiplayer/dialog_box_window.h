// The questions and notes of the network: a title, a description and a bar that moves, as far as the layout has them,
// and the buttons "button0", "button1" and so on.
#pragma once

#include "multiplayer/net_window.h"

class ColorTextButton;

class DialogBoxWindow : public NetWindow
{
public:
    using Answer = std::function<void()>;

    // An answer for each button; those without one do nothing.
    DialogBoxWindow(i32* result, const char* block, std::vector<Answer> answers);

    void EnableButtons(std::size_t first, std::size_t count, bool on);

private:
    std::vector<ColorTextButton*> m_buttons;
};

// Belongs to the window that asks. Null where the layout has none: nobody ever sees it then.
using NetDialog = std::unique_ptr<DialogBoxWindow>;

NetDialog MakeDialog(const char* block, std::vector<DialogBoxWindow::Answer> answers = {});
NetDialog MakeMenu(const char* block, std::vector<DialogBoxWindow::Answer> answers); // the page can still be used
void ShowDialog(const NetDialog& dialog);                                            // over the page, in front
void ShowAtPointer(const NetDialog& menu);
void CloseDialog(const NetDialog& dialog);
