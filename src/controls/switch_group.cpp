#include "controls/switch_group.h"

#include "controls/switch.h"

ozu_SwitchGroup::ozu_SwitchGroup(i32* result, i32 id, const char* block)
    : ozu_Control(result, id, block, nullptr, nullptr)
{ }

ozu_SwitchGroup::ozu_SwitchGroup(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height)
    : ozu_Control(result, id, x, y, width, height, nullptr, nullptr)
{ }

i32 ozu_SwitchGroup::AddChild(ozu_Region* child)
{
    const i32 result = ozu_Control::AddChild(child);
    if (result == result::k_Ok)
        SyncChildren();
    return result;
}

void ozu_SwitchGroup::RemoveChild(i32 id)
{
    if (id == m_currentId)
        m_currentId = 0;
    ozu_Control::RemoveChild(id);
}

bool ozu_SwitchGroup::SyncChildren()
{
    bool found = false;
    for (auto position = m_children.GetHeadPosition(); position != nullptr;) {
        auto* child = static_cast<ozu_Switch*>(m_children.GetNext(position));
        if (!IsLive(child))
            continue;
        i32 state = 0;
        if (!found && child->GetState() != 0) {
            found = true;
            state = child->GetState();
            m_currentId = child->GetId();
        }
        child->SetState(state);
        if (!IsLive(this))
            break;
    }
    return found;
}

// ---- one at a time ----------------------------------------------------------------------------------------------

void ozu_SwitchGroup::BeginInput(const ozu_MouseEvent&)
{
    m_previousId = m_currentId;
}

void ozu_SwitchGroup::OnInput(const ozu_MouseEvent&)
{
    for (ozu_Region* child : m_children) {
        if (static_cast<ozu_Switch*>(child)->GetState() == 0 || child->GetId() == m_previousId)
            continue;

        m_currentId = child->GetId();
        SetDirty(dirty::k_Redraw);
        RaiseInputResult(input::k_Taken);
        if (auto* previous = static_cast<ozu_Switch*>(m_previousId != 0 ? FindChild(m_previousId) : nullptr))
            previous->SetState(0);
        return;
    }
}
