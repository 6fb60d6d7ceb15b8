#pragma once

#include "bindings/bindings_manager.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "support/machine_test.h"

// The bindings of the sample game, in a folder of their own.
class BindingsTest : public MachineTest
{
protected:
    BindingsTest();

    // A start of the program: sticks that are attached now have their axes and buttons known.
    void Start();

    u32 PlugInLever(); // "Lever ", with what the set STICK needs

    std::vector<std::string> GetControls() const;          // of all actions
    std::string GetControl(std::string_view action) const; // "Ctrl + N", as the pages show it
    const BindingRecord& Find(std::string_view action) const { return m_bindings->GetRecord(FindAction(action)); }
    void Assign(std::string_view action, std::string_view control, std::string_view link = "");
    std::string GetConflict(std::string_view action) const; // the other action; empty: none

    GameFiles m_files;
    std::optional<BindingsManager> m_bindings;
};
