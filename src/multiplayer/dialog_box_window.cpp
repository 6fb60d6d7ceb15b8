/*
 * Builds dialogs and menus from whatever parts their layout block has, and shows or closes them.
 * Answers belong to buttons by number: the first one is called by "button0". Callers hold a
 * NetDialog that may be null, and the helpers for showing and closing then do nothing.
 */
#include "multiplayer/dialog_box_window.h"

#include "controls/progress_bar.h"
#include "controls/static.h"
#include "core/layout/layout.h"
#include "multiplayer/flow.h"
#include "shell/controls/color_text_button.h"
#include "shell/navigation.h"

DialogBoxWindow::DialogBoxWindow(i32* result, const char* block, std::vector<Answer> answers)
    : NetWindow(result, block, k_DialogLayer)
{
    const auto has = [block](const std::string& name) { return LdlBlockExists((block + ('.' + name)).c_str()); };
    for (const char* text : { "titlestatictext", "descriptionstatictext" }) {
        if (has(text))
            Add<ozu_Static>(result, text);
    }
    if (has("progressbar"))
        Add<ozu_ProgressBar>(result, "progressbar");

    // The first missing number ends the search: with "button0", "button1" and "button3" only two
    // are made. A button beyond the answers gets no callback, and answers beyond the buttons are
    // dropped.
    for (std::size_t i = 0;; ++i) {
        const std::string button = "button" + std::to_string(i);
        if (!has(button))
            break;
        m_buttons.push_back(
            Add<ColorTextButton>(result, button, i < answers.size() ? OnClick(std::move(answers[i])) : nullptr));
    }
    SetModal(true);
}

void DialogBoxWindow::EnableButtons(std::size_t first, std::size_t count, bool on)
{
    // The range is cut to the buttons there are: of three buttons, first 1 and count 5 reach
    // numbers 1 and 2.
    for (std::size_t i = first; i < std::min(first + count, m_buttons.size()); ++i)
        m_buttons[i]->Enable(on, true);
}

NetDialog MakeDialog(const char* block, std::vector<DialogBoxWindow::Answer> answers)
{
    i32 result = result::k_Ok;
    return NetDialog(Make<DialogBoxWindow>(&result, block, std::move(answers)));
}

NetDialog MakeMenu(const char* block, std::vector<DialogBoxWindow::Answer> answers)
{
    NetDialog menu = MakeDialog(block, std::move(answers));
    if (menu != nullptr)
        menu->SetCloseOnOutsideClick(true); // and no longer modal
    return menu;
}

void ShowDialog(const NetDialog& dialog)
{
    if (dialog != nullptr)
        ShowOver(*dialog);
}

// The menu is fitted to the screen only after it has been shown.
void ShowAtPointer(const NetDialog& menu)
{
    ShowDialog(menu);
    if (menu != nullptr)
        FitPopupOnScreen(menu.get());
}

void CloseDialog(const NetDialog& dialog)
{
    if (dialog != nullptr)
        TakeOff(*dialog);
}
