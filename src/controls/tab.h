// A tab with its page: a pane beside it that shows while the tab is on. Unlike other switches it acts on the press.
#pragma once

#include "controls/step_switch.h"

#include <memory>

class ozu_Static;

class ozu_Tab : public ozu_StepSwitch
{
public:
    ozu_Tab(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_Tab(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, i32 paneWidth, i32 paneHeight,
        ozu_ControlCallback callback, ozu_Action* action, i32 state, i32 states);
    ~ozu_Tab() override;

    ozu_Static* GetPane() const { return m_pane.get(); } // null: the layout has no "pane" block for it
    i32 AddToPane(ozu_Control* control);
    i32 RemoveFromPane(i32 id);

    i32 SetState(i32 state) override;
    void ShowTree() override;
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

private:
    void AdoptPane(ozu_Static* pane);
    void TurnPage();

    std::unique_ptr<ozu_Static> m_pane;
};
