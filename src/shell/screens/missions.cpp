#include "shell/screens/missions.h"

#include "core/base/run_reset.h"
#include "shell/controls/movie_screen.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

std::string g_BriefingVideoName;
static const RunReset k_Reset { [] { g_BriefingVideoName.clear(); } };

void Action_splash_single_historical(ShellApp&) { } // to come

void Action_splash_training(ShellApp&) { } // to come

void Action_low_load_game(ShellApp&) { } // to come

// ---- the briefing ---------------------------------------------------------------------------------------------------

static MovieScreen* GetScreen(ShellApp& app)
{
    return app.GetWindows().GetControl<MovieScreen>(control_id::k_LnBrfVideo_Display);
}

void SetBriefingVideoName(const std::string& film)
{
    if (!film.empty())
        g_BriefingVideoName = film;
}

void ShowBriefingText(ShellApp& app, const std::string& text)
{
    ShowFromTop(app, control_id::k_LnBrfSummary_Display, text);
}

void ShowBriefingImage(ShellApp& app, const std::string& picture)
{
    ShowPicture(app, control_id::k_LnBrfVideo_Display, picture);
    if (MovieScreen* screen = GetScreen(app))
        screen->DrawTree({});
}

void ShowBriefingNote(ShellApp& app, const std::string& text)
{
    ShowText(app, control_id::k_LnBrfVideo_Display, text);
    if (MovieScreen* screen = GetScreen(app))
        screen->DrawTree({});
}

void Action_ln_brf_video_play(ShellApp&) { } // to come

void Action_ln_brf_video_stop(ShellApp& app)
{
    MovieScreen* screen = GetScreen(app);
    if (screen != nullptr && screen->IsPlaying())
        screen->SetPlaying(false, -1);
}
