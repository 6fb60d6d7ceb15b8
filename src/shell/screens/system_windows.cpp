// The main menu, the escape window, the credits, the title film and the debriefing.
#include "controls/static.h"
#include "controls/text_box.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/credit_box.h"
#include "shell/controls/movie_window.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/options.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Lists the windows of the main menu, the escape window, the credits, the film and the debriefing,
// and hands them out as one span. Many rows just tie a button to the action it runs. The film's
// row also names its own maker, NewMovieWindow, which gives the new window the app and returns
// null if none could be made.
static ozu_Window* NewMovieWindow(i32* result, const char* block, u32 depth, u32, ShellApp& app)
{
    auto* window = Make<MovieWindow>(result, ozu_UniqueId(), block, depth);
    if (window != nullptr)
        window->SetApp(&app);
    return window;
}

// The background is listed ahead of the buttons, since each button names it as the control it
// belongs to. The window is modal and lies on the dialog layer, above the page it interrupts.
static WindowRow BuildWindow_escape()
{
    const auto button = [](i32 control, ActionRow action) {
        return ControlRow { control, New<ColorTextButton>, k_Escape_Bkgnd, action };
    };
    return { win::k_Escape,
        {
            { k_Escape_Bkgnd, New<ozu_Static> },
            button(k_Escape_BkgndSplash, { Action_MainMenu }),
            button(k_Escape_BkgndGraphics, { Action_escape_graphics }),
            button(k_Escape_BkgndSound, { Action_escape_sound }),
            button(k_Escape_BkgndControlConfig, { Action_escape_control_config }),
            button(k_Escape_BkgndExit, { Action_exit }),
        },
        layer::k_Dialog, treatment::k_Modal };
}

std::span<const WindowRow> GetSystemWindows()
{
    // Static, since the span returned points into it; the rows are built once, at the first call.
    static const WindowRow k_Rows[] = {
        BuildWindowControl(win::k_Exit, k_Exit_Exit, { Action_exit }),
        BuildWindowControl(win::k_Back, k_Back_Back, { Action_back }),
        BuildWindowControl(win::k_BackCharacterScrn, k_BackCharacterScrn_Back, { Action_back }),
        BuildWindow_escape(),
        { win::k_Movie, { { k_Movie_Screen, New<ozu_Static> } }, layer::k_Slot, treatment::k_Modal, NewMovieWindow },
        BuildWindowStatic(win::k_SmLogo, k_SmLogo_Static),

        BuildWindowControl(win::k_SplashMultiPlayer, k_SplashMultiPlayer_Enter, { Action_splash_multi_player }),
        BuildWindowControl(win::k_SplashOptions, k_SplashOptions_Escape, { ToggleEscapeWindow }),
        BuildWindowControl(win::k_SplashAllSingles, k_SplashAllSingles_Btn, { Action_splash_all_singles }),
        BuildWindowControl(win::k_SplashBack, k_SplashBack_Btn, { Action_back }),
        BuildWindowControl(win::k_SplashCredit, k_SplashCredit_Btn, { Action_splash_credit }),
        { win::k_CreditBox, { { k_CreditBox_Cb, New<CreditBox> } } },
        BuildWindowControl(win::k_CreditBack, k_CreditBack_Btn, { Action_back }),

        BuildWindowTexts(win::k_DbrfTitle, k_DbrfTitle_Title, k_DbrfTitle_Title),
        { win::k_DbrfBody, { { k_DbrfBody_Body, New<ozu_TextBox> } } },
        BuildWindowTexts(win::k_DbrfStats, k_DbrfStats_BgTitle, k_DbrfStats_BgCasVal, k_DbrfStats_Bg),
    };
    return k_Rows;
}
