#include "controls/tab.h"

#include "controls/static.h"
#include "core/layout/layout.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

ozu_Tab::ozu_Tab(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_StepSwitch(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const std::string name = std::string(block) + ".pane";
    i32 paneResult = result::k_Ok; // a tab without a page is still a tab
    if (LdlBlockExists(name.c_str()))
        AdoptPane(Make<ozu_Static>(&paneResult, ozu_UniqueId(), name.c_str()));
}

ozu_Tab::ozu_Tab(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, i32 paneWidth, i32 paneHeight,
    ozu_ControlCallback callback, ozu_Action* action, i32 state, i32 states)
    : ozu_StepSwitch(result, id, x, y, width, height, std::move(callback), action, state, states)
{
    if (*result != result::k_Ok)
        return;
    i32 paneResult = result::k_Ok;
    AdoptPane(Make<ozu_Static>(
        &paneResult, ozu_UniqueId(), 0, 0, std::max(paneWidth, width), paneHeight, nullptr, k_DefaultMaxLength));
}

ozu_Tab::~ozu_Tab() = default;

// ---- the page ---------------------------------------------------------------------------------------------------

void ozu_Tab::AdoptPane(ozu_Static* pane)
{
    if (pane == nullptr)
        return;
    m_pane.reset(pane);
    m_pane->Move(0, GetHeight());
    AddChild(m_pane.get());
    TurnPage();
}

void ozu_Tab::TurnPage()
{
    const bool open = GetState() != 0 && !IsHidden();
    if (m_pane == nullptr || m_pane->IsHidden() != open)
        return;
    if (open)
        m_pane->ShowTree();
    else
        m_pane->HideTree();
    // The page does not lie on the tab: what is behind it must be drawn again, too.
    if (m_parent != nullptr)
        m_parent->SetDirty(dirty::k_Redraw);
}

i32 ozu_Tab::AddToPane(ozu_Control* control)
{
    if (m_pane == nullptr)
        return result::k_Missing;
    SetDirty(dirty::k_Redraw);
    return m_pane->AddChild(control);
}

i32 ozu_Tab::RemoveFromPane(i32 id)
{
    if (m_pane == nullptr)
        return result::k_Missing;
    SetDirty(dirty::k_Redraw);
    m_pane->RemoveChild(id);
    return result::k_Ok;
}

i32 ozu_Tab::SetState(i32 state)
{
    const i32 previous = StoreState(state);
    TurnPage();
    ReportState();
    return previous;
}

void ozu_Tab::ShowTree()
{
    ozu_StepSwitch::ShowTree();
    TurnPage();
}

// ---- the mouse --------------------------------------------------------------------------------------------------

void ozu_Tab::OnLeftDownInside(const ozu_MouseEvent&)
{
    SetMouseCapture(this, false);
    Play(ControlSound::Execute);
    HideTipWindow();
    Engage();
    Disengage();
    TakeFocus();
    RaiseInputResult(input::k_Taken);
    m_active = true;
    SetDirty(dirty::k_PressedByMouse);
    SetState(GetNextStep());
}

void ozu_Tab::OnLeftUpInside(const ozu_MouseEvent&)
{
    SetMouseCapture(this, false);
    if (g_pEngagedControl != nullptr)
        Activate();
}

void ozu_Tab::OnLeftUpOutside(const ozu_MouseEvent&) { }

void ozu_Tab::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    if (!IsCaptureFreeOrOwn()) {
        OnLeftDragOutside(event);
        return;
    }
    SetMouseCapture(this, false);
    if (g_pEngagedControl == nullptr)
        Activate();
}

void ozu_Tab::OnLeftDragLeave(const ozu_MouseEvent&)
{
    if (g_pEngagedControl != nullptr || !m_active)
        return;
    Play(ControlSound::Deactivate);
    RaiseInputResult(input::k_Handled);
    m_active = false;
    SetDirty(dirty::k_DragLeft);
    Notify(k_Activation, 0);
}
