/*
 * Walks the rows of the window catalogues and checks them against the tables of window names and
 * control paths. Two sets carry over from row to row, so a window or control that stands twice is
 * found across catalogues as well. A last loop over the ids finds named windows without a row.
 */
#include "shell/screens/window_catalogue.h"

#include <gtest/gtest.h>

#include <set>
#include <string_view>

// A slip in a row, or a row forgotten, shows only when somebody opens that window: here all of them are read.
TEST(WindowCatalogue, EveryWindowHasOneRowWithControlsOfItsOwn)
{
    std::set<i32> windows, controls;
    for (const auto getWindows : k_Catalogues) {
        for (const WindowRow& row : getWindows()) {
            const std::string_view window = g_WindowNames[row.window];
            SCOPED_TRACE(window);
            EXPECT_TRUE(windows.insert(row.window).second) << "has a second row";
            // Holds the permitted parents: the window itself, then each control after its own
            // check, so naming itself or a later control fails.
            std::set<i32> made { ControlRow::k_InWindow };
            for (const ControlRow& control : row.controls) {
                const std::string_view path = g_ControlPaths[control.control];
                SCOPED_TRACE(path);
                EXPECT_TRUE(path.starts_with(window) && path[window.size()] == '.');
                EXPECT_TRUE(controls.insert(control.control).second) << "stands here twice";
                EXPECT_TRUE(made.contains(control.parent)) << "its parent does not stand before it";
                made.insert(control.control);
            }
        }
    }
    for (i32 window = 0; window < window_id::k_Count; ++window)
        EXPECT_TRUE(windows.contains(window) || *g_WindowNames[window] == '\0')
            << g_WindowNames[window] << " has no row";
}
