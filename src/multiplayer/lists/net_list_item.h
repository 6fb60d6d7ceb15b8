// A row of a network list, which is its own first cell, or one of the other cells in it.
#pragma once

#include "net/key.h"
#include "shell/controls/list_items.h"

#include <compare>
#include <string>
#include <variant>
#include <vector>

struct NetMark // a picture that says yes
{
    bool isSet = false;
    auto operator<=>(const NetMark&) const = default;
};
using NetCell = std::variant<i32, std::string, NetMark>;

// What a row shows of its record.
struct NetListRow
{
    NetKeyData key; // of the record
    std::vector<NetCell> cells;
    bool isBold = false; // the player's own row, or that of the session where he is
};

class NetListItem : public ListItemBase
{
public:
    NetListItem(i32* result, i32 id, const char* block);
    ~NetListItem() override; // with its cells

    const NetListRow& GetRow() const { return m_row; }
    void SetRow(NetListRow row); // of this one and its cells

private:
    void Show(const NetCell& value, bool isBold);
    RECT GetPictureRect() const override;

    NetListRow m_row;
    const std::string m_plainFont;
};
