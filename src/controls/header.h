// The row of column switches above a list. It makes one for each of the blocks switch0, switch1, ... below its own and
// owns them with their actions. A click on a column goes to whoever the header is a child of.
#pragma once

#include "controls/switch_group.h"
#include "ui/action.h"

// The parent of a header derives from this: a list box, which orders its rows.
class ozu_HeaderOwner
{
public:
    virtual void OnHeaderClick(i32 column, i32 direction) = 0; // direction 0 when the switch came to state 2, else 1

protected:
    ~ozu_HeaderOwner() = default;
};

class ozu_HeaderAction : public ozu_Action
{
public:
    explicit ozu_HeaderAction(i32 column)
        : m_column(column)
    { }
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;

private:
    i32 m_column;
};

class ozu_Header : public ozu_SwitchGroup
{
public:
    ozu_Header(i32* result, i32 id, const char* block);
    ozu_Header(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height); // without columns
    ~ozu_Header() override;

    // As high as the highest switch. The width is left to the owner.
    i32 AddChild(ozu_Region* child) override;
    void RemoveChild(i32 id) override;
    void Draw(const PaintRequest&) override { } // only its switches are seen

protected:
    // For headers with switches of another kind. Null, with the reason in result, when there is none.
    using SwitchMaker = ozu_Switch* (*)(i32* result, const char* block);
    ozu_Header(i32* result, i32 id, const char* block, SwitchMaker makeSwitch);

private:
    i32 CreateSwitches(const char* name, SwitchMaker makeSwitch);
    void FitHeight();
    void ArrangeSwitches();
};
