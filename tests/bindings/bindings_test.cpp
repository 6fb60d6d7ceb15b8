/*
 * Fills the test's game folder with the sample's binding files and builds a new BindingsManager
 * over it at each start. Files and attached sticks outlast a start; records, names and undo steps
 * held by the manager do not.
 */
#include "bindings_test.h"

#include "support/source_folder.h"

#include <fstream>
#include <sstream>

static std::string ReadSample(const std::string& name)
{
    std::ostringstream text;
    // A sample that cannot be opened gives an empty text here, not an error.
    text << std::ifstream(GetSourceFolder() + "/sample/loose/data/" + name).rdbuf();
    return text.str();
}

BindingsTest::BindingsTest()
{
    for (const char* name : { "BINDINGS.TRA", "BINDINGS.DEF", "DEFAULTS.DFT", "STICK.DFF", "LEFTHAND.DFF" })
        WriteGameFile(name, ReadSample(name));
    Start();
}

void BindingsTest::Start()
{
    m_bindings.emplace(m_files);
    m_bindings->SetBindingWords({ .up = "Hat Up",
        .down = "Hat Down",
        .left = "Hat Left",
        .right = "Hat Right",
        .unbound = "- -",
        .modifierKeys
        = { { { "Left Ctrl", "Right Ctrl" }, { "Left Alt", "Right Alt" }, { "Left Shift", "Right Shift" } } },
        .abortKey = "Escape" });
    // Names come first, since the bindings loaded next are shown translated.
    EXPECT_EQ(m_bindings->LoadBindings(k_BindingsName, BindingsFile::Translation), 0);
    m_bindings->LoadCurrentBindings();
}

u32 BindingsTest::PlugInLever()
{
    // Bits 0, 1 and 6 are set.
    constexpr u32 k_Axes = 0b1000011; // X, Y and a slider
    return m_player.PlugInStick("Lever ", k_Axes);
}

std::vector<std::string> BindingsTest::GetControls() const
{
    std::vector<std::string> controls;
    for (const BindingAction& action : k_BindingActions)
        controls.push_back(GetControl(action.name));
    return controls;
}

std::string BindingsTest::GetControl(std::string_view action) const
{
    const BindingRecord& record = Find(action);
    return record.link.empty() ? record.control : record.link + " + " + record.control;
}

void BindingsTest::Assign(std::string_view action, std::string_view control, std::string_view link)
{
    // Must precede the assignment, or the old binding would be lost to undo.
    m_bindings->SaveBindingForUndo(FindAction(action));
    m_bindings->AssignBinding(FindAction(action), control, link);
}

std::string BindingsTest::GetConflict(std::string_view action) const
{
    // The conflict is an index into k_BindingActions, negative when there is none.
    const i32 other = Find(action).conflict;
    return other < 0 ? "" : std::string(k_BindingActions[static_cast<std::size_t>(other)].name);
}
