// Switches of which one at most is on. All children are switches, with ids other than 0; they belong to others.
#pragma once

#include "ui/control.h"

class ozu_Switch;

class ozu_SwitchGroup : public ozu_Control
{
public:
    ozu_SwitchGroup(i32* result, i32 id, const char* block);
    ozu_SwitchGroup(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height);

    // The switch that was turned on last; 0 when there was none or it has been removed.
    i32 GetCurrentId() const { return m_currentId; }

    i32 AddChild(ozu_Region* child) override; // sets all switches again: of those that are on, the first one wins
    void RemoveChild(i32 id) override;
    void BeginInput(const ozu_MouseEvent& event) override;
    void OnInput(const ozu_MouseEvent& event) override;

protected:
    bool SyncChildren(); // false: none is on

    i32 m_currentId = 0;

private:
    i32 m_previousId = 0; // what was current when the event began
};
