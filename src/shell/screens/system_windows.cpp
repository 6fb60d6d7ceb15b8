// The main menu, the escape window, the credits, the title film and the debriefing.
#include "controls/static.h"
#include "controls/text_box.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/credit_box.h"
#include "shell/controls/movie_window.h"
#include "shell/screens/page_actions.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace slot = action_slot;
namespace win = window_id;

static ozu_Window* NewMovieWindow(i32* result, const char* block, u32 depth, u32, ShellApp& app)
{
    auto* window = Make<MovieWindow>(result, ozu_UniqueId(), block, depth);
    if (window != nullptr)
        window->SetApp(&app);
    return window;
}

static WindowRow BuildWindow_escape()
{
    const auto button = [](i32 control, ActionRow action) {
        return ControlRow { control, New<ColorTextButton>, k_Escape_Bkgnd, action };
    };
    return { win::k_Escape,
        {
            { k_Escape_Bkgnd, New<ozu_Static> },
            button(k_Escape_BkgndSplash, On<Action_MainMenu>(slot::k_Escape_BkgndSplash)),
            button(k_Escape_BkgndGraphics, On<Action_escape_graphics>(slot::k_Escape_BkgndGraphics)),
            button(k_Escape_BkgndSound, On<Action_escape_sound>(slot::k_Escape_BkgndSound)),
            button(k_Escape_BkgndControlConfig, On<Action_escape_control_config>(slot::k_Escape_BkgndControlConfig)),
            button(k_Escape_BkgndExit, On<Action_exit>(slot::k_Escape_BkgndExit)),
        },
        layer::k_Dialog, treatment::k_Modal };
}

std::span<const WindowRow> GetSystemWindows()
{
    static const WindowRow k_Rows[] = {
        BuildWindowControl(win::k_Exit, k_Exit_Exit, On<Action_exit>(slot::k_Exit_Exit)),
        BuildWindowControl(win::k_Back, k_Back_Back, On<Action_back>(slot::k_Back_Back)),
        BuildWindowControl(
            win::k_BackCharacterScrn, k_BackCharacterScrn_Back, On<Action_back>(slot::k_BackCharacterScrn_Back)),
        BuildWindow_escape(),
        { win::k_Movie, { { k_Movie_Screen, New<ozu_Static> } }, layer::k_Slot, treatment::k_Modal, NewMovieWindow },
        BuildWindowStatic(win::k_SmLogo, k_SmLogo_Static),

        BuildWindowControl(win::k_SplashSinglePlayer, k_SplashSinglePlayer_Enter,
            On<Action_splash_single_player>(slot::k_SplashSinglePlayer_Enter)),
        BuildWindowControl(win::k_SplashSingleHistorical, k_SplashSingleHistorical_Enter,
            On<Action_splash_single_historical>(slot::k_SplashSingleHistorical_Enter)),
        BuildWindowControl(win::k_SplashInstantAction, k_SplashInstantAction_Enter,
            On<Action_splash_instant_action>(slot::k_SplashInstantAction_Enter)),
        BuildWindowControl(win::k_SplashMultiPlayer, k_SplashMultiPlayer_Enter,
            On<Action_splash_multi_player>(slot::k_SplashMultiPlayer_Enter)),
        BuildWindowControl(
            win::k_SplashOptions, k_SplashOptions_Escape, On<Action_splash_options>(slot::k_SplashOptions_Escape)),
        BuildWindowControl(win::k_SplashAllSingles, k_SplashAllSingles_Btn,
            On<Action_splash_all_singles>(slot::k_SplashAllSingles_Btn)),
        BuildWindowControl(win::k_SplashBack, k_SplashBack_Btn, On<Action_back>(slot::k_SplashBack_Btn)),
        BuildWindowControl(win::k_SplashCredit, k_SplashCredit_Btn, On<Action_splash_credit>(slot::k_SplashCredit_Btn)),
        { win::k_CreditBox, { { k_CreditBox_Cb, New<CreditBox> } } },
        BuildWindowControl(win::k_CreditBack, k_CreditBack_Btn, On<Action_back>(slot::k_CreditBack_Btn)),

        BuildWindowTexts(win::k_DbrfTitle, k_DbrfTitle_Title, k_DbrfTitle_Title),
        { win::k_DbrfBody, { { k_DbrfBody_Body, New<ozu_TextBox> } } },
        BuildWindowTexts(win::k_DbrfStats, k_DbrfStats_BgTitle, k_DbrfStats_BgCasVal, k_DbrfStats_Bg),
    };
    return k_Rows;
}
