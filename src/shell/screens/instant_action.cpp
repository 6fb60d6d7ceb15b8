// Instant action: fire teams, terrain and vehicles on one page.
#include "core/base/run_reset.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"

#include <utility>
#include <vector>

static bool g_bPagesLoaded = false;

static const RunReset k_Reset { [] { g_bPagesLoaded = false; } };

void LoadInstantActionPages(ShellApp& app)
{
    constexpr i32 k_LoadingText = 34;
    if (std::exchange(g_bPagesLoaded, true))
        return;
    std::vector<i32> windows { window_id::k_Back, window_id::k_LowLaunchIa, window_id::k_IaFireTeams };
    for (i32 slot = window_id::k_IaPlayerSquadHeader; slot <= window_id::k_IaEnemyS5; ++slot)
        windows.push_back(slot);
    windows.insert(windows.end(), { window_id::k_IaTerrain, window_id::k_LowIaGear });

    app.SetLoadingText(app.GetData().GetString(k_LoadingText));
    const auto count = static_cast<i32>(windows.size());
    app.BeginLoading(count, false);
    for (i32 i = 0; i < count; ++i) {
        app.GetWindows().ShowWindowById(windows[i]);
        app.StepLoading(i);
    }
    app.EndLoading();
}
