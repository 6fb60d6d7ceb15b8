/*
 * Loads the data of a group of pages and then builds their windows ahead of use. Both loaders fill
 * ShellData first and pass the same list to PrebuildWindows, which creates what the registry lacks
 * and hides it again. Windows that one loader has left in the registry are not built again by the
 * other.
 */
#include "shell/screens/page_loading.h"

#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"

#include <algorithm>

static constexpr i32 k_SquadWindows[] = { window_id::k_Back, window_id::k_Pilot0, window_id::k_AwaySquadTitle,
    window_id::k_Pilot1, window_id::k_Pilot2, window_id::k_Pilot3, window_id::k_Pilot4,
    window_id::k_LnBrfVideoController, window_id::k_SquadLaunchThreatTotal, window_id::k_SquadLaunchThreatMax,
    window_id::k_SquadSelectThreatTotal, window_id::k_SquadSelectThreatMax, window_id::k_SqdlThrtpgrMax,
    window_id::k_SqdsThrtpgrMax, window_id::k_LowLaunch, window_id::k_LowSquad, window_id::k_LowGear,
    window_id::k_LnBrfSummaryTitle, window_id::k_LnBrfVideoTitle, window_id::k_CharacterListboxTitle,
    window_id::k_CharacterStats, window_id::k_CharacterRegister, window_id::k_CharacterListbox,
    window_id::k_LnBrfSummary, window_id::k_LnBrfVideo };

void LoadCharacterPages(ShellApp& app)
{
    app.GetData().LoadCharacterData();
    PrebuildWindows(app, k_SquadWindows);
}

void LoadMissionPages(ShellApp& app)
{
    app.GetData().LoadMissionData();
    PrebuildWindows(app, k_SquadWindows);
}

void PrebuildWindows(ShellApp& app, std::span<const i32> windows)
{
    WindowRegistry& registry = app.GetWindows();
    // A number without a row in the catalogue does not count as missing; otherwise it alone would
    // bring up the loading screen.
    const auto isMissing
        = [&](i32 window) { return FindWindowRow(window) != nullptr && registry.GetWindow(window) == nullptr; };
    // An empty list ends here too.
    if (std::ranges::none_of(windows, isMissing))
        return;

    // The total counts the windows that exist already, because a step is reported by its place in
    // the whole list: if only the last of 25 is missing, the one step reported is 24.
    app.BeginLoading(static_cast<i32>(windows.size()), false);
    for (std::size_t step = 0; step < windows.size(); ++step) {
        // Asked again at each step, so a number that stands twice in the list is built once.
        if (!isMissing(windows[step]))
            continue;
        registry.CreateWindowById(windows[step]);
        app.StepLoading(static_cast<i32>(step));
        registry.HideWindowById(windows[step]);
    }
    app.EndLoading();
}
