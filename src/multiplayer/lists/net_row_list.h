// A list of rows that are found by the keys of their records. A click on the head of a column sorts it, and it stays
// sorted. The right mouse button chooses a row, too.
#pragma once

#include "controls/list_box.h"
#include "multiplayer/lists/net_list_item.h"

class NetRowList : public ozu_ListBox
{
public:
    // Beside those of a list box.
    static constexpr i32 k_RightClicked = 4;     // the right button came up again after a press on the list
    static constexpr i32 k_ClickedElsewhere = 5; // a button came up outside, and no control had the press

    ~NetRowList() override;

    void OnHeaderClick(i32 column, i32 direction) override; // sorts: 0 downwards, else upwards

    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightUpInside(const ozu_MouseEvent& event) override;
    void OnRightUpOutside(const ozu_MouseEvent& event) override;

protected:
    NetRowList(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    // Nothing where the layout has no block "item".
    void AddListRow(NetListRow row);
    void UpdateListRow(NetListRow row); // that with the same key
    void RemoveListRow(const NetKeyData& key);
    void RemoveListRows();

    NetListItem* FindListRow(const NetKeyData& key) const;
    const NetKeyData* GetKeyOfRow(i32 row) const; // null: there is none

private:
    NetListItem* MakeItem() const;
    void ReleaseOutsideWith(i32 reported);

    const std::string m_itemBlock;
};
