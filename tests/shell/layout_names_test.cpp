#include "shell/layout_names.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

// A control's path begins with the name of a window: a slip in the catalogue would hang it nowhere.
TEST(LayoutNames, EveryControlLiesInAWindow)
{
    std::set<std::string> windows(g_WindowNames.begin(), g_WindowNames.end());
    std::set<std::string> paths;
    for (const std::string path : g_ControlPaths) {
        if (path.empty())
            continue;
        EXPECT_TRUE(windows.contains(path.substr(0, path.find('.')))) << path;
        EXPECT_TRUE(paths.insert(path).second) << path << " stands twice";
    }
    EXPECT_STREQ(g_ControlPaths[control_id::k_SplashOptions_Escape], "splash_options.escape");
}
