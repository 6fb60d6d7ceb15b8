/*
 * Builds a row of column switches from the layout and passes a click on one up to the header's
 * parent. Each switch made here carries an action that knows its column; the action climbs from
 * switch to header to owner and calls OnHeaderClick. AddChild and RemoveChild both measure the
 * height again and then place the switches, so the row closes up after either.
 */
#include "controls/header.h"

#include "controls/switch.h"
#include "core/layout/layout.h"
#include "ui/ui.h"

#include <algorithm>

static constexpr std::intptr_t k_Descending = 2; // the state of a column switch after its second click

void ozu_HeaderAction::Execute(ozu_Control* control, i32 event, std::intptr_t data)
{
    if (event != ozu_Switch::k_SwitchedOn || control == nullptr || control->GetParent() == nullptr)
        return;
    // The cast gives null when the header has no parent or the parent is no ozu_HeaderOwner, and
    // the click is then dropped.
    if (auto* owner = dynamic_cast<ozu_HeaderOwner*>(control->GetParent()->GetParent()))
        owner->OnHeaderClick(m_column, data == k_Descending ? 0 : 1);
}

ozu_Header::ozu_Header(i32* result, i32 id, const char* block)
    : ozu_Header(result, id, block, [](i32* switchResult, const char* name) {
        return Make<ozu_Switch>(switchResult, ozu_UniqueId(), name, nullptr, nullptr);
    })
{ }

ozu_Header::ozu_Header(i32* result, i32 id, const char* block, SwitchMaker makeSwitch)
    : ozu_SwitchGroup(result, id, block)
{
    if (*result == result::k_Ok)
        *result = CreateSwitches(block, makeSwitch);
}

ozu_Header::ozu_Header(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height)
    : ozu_SwitchGroup(result, id, x, y, width, height)
{ }

ozu_Header::~ozu_Header()
{
    // GetNext moves position on before the child is deleted. The action goes first because it is
    // reached through its switch.
    for (auto position = m_children.GetHeadPosition(); position != nullptr;) {
        auto* child = static_cast<ozu_Switch*>(m_children.GetNext(position));
        delete child->GetAction();
        delete child;
    }
}

i32 ozu_Header::CreateSwitches(const char* name, SwitchMaker makeSwitch)
{
    // Numbers must run from 0 without a gap: with switch0, switch1 and switch3 in the layout, the
    // loop ends at the absent switch2 and makes two columns.
    for (i32 column = 0;; ++column) {
        const std::string block = std::string(name) + ".switch" + std::to_string(column);
        if (!LdlBlockExists(block.c_str()))
            return result::k_Ok;
        i32 result = result::k_Ok;
        ozu_Switch* child = makeSwitch(&result, block.c_str());
        if (child == nullptr)
            return result::k_NoMemory;
        child->SetAction(new ozu_HeaderAction(column));
        AddChild(child);
    }
}

// ---- places -----------------------------------------------------------------------------------------------------

i32 ozu_Header::AddChild(ozu_Region* child)
{
    const i32 result = ozu_SwitchGroup::AddChild(child);
    FitHeight();
    ArrangeSwitches();
    return result;
}

void ozu_Header::RemoveChild(i32 id)
{
    ozu_SwitchGroup::RemoveChild(id);
    FitHeight();
    ArrangeSwitches();
}

void ozu_Header::FitHeight()
{
    i32 height = 0;
    for (const ozu_Region* child : m_children)
        height = std::max(height, child->GetHeight());
    Resize(0, height);
}

// From left to right, all on the bottom edge.
void ozu_Header::ArrangeSwitches()
{
    // Places are measured from m_height, so FitHeight has to run first. In a header 20 high, a
    // switch 14 high lands at y 6.
    i32 x = 0;
    for (ozu_Region* child : m_children) {
        child->Move(x, m_height - child->GetHeight());
        x += child->GetWidth();
    }
}
