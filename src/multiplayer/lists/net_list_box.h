// A list of network records: one of the session layer's lists (net/record_listener.h), which messages keep current,
// with a row on the screen for each of its records.
#pragma once

#include "multiplayer/lists/columns.h"
#include "multiplayer/lists/net_row_list.h"
#include "net/record_listener.h"

template <class Listener, const NetColumns<typename Listener::Record>& columns>
class NetListBox : public NetRowList, public Listener
{
public:
    using Record = typename Listener::Record;

    NetListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
        : NetRowList(result, id, block, std::move(callback), action)
    { }

    Record* GetRecordOfRow(i32 row) const // null: there is none
    {
        const NetKeyData* key = GetKeyOfRow(row);
        return key != nullptr ? this->FindByKey(*key) : nullptr;
    }
    Record* GetSelectedRecord() const { return GetRecordOfRow(GetSelectedIndex()); }
    void SelectRecord(const NetKeyData& key) { SelectItemControl(FindListRow(key)); }
    bool HasRow(const NetKeyData& key) const { return FindListRow(key) != nullptr; }

    void AddRow(const Record& record) override { AddListRow(columns.MakeRow(record)); }
    void RemoveRow(const Record& record) override { RemoveListRow(record.GetKeyData()); }
    void UpdateRow(const Record& record) override { UpdateListRow(columns.MakeRow(record)); }
    void RemoveAllRows() override { RemoveListRows(); }
};

// For lists that no message changes.
template <class R> class NetStillList : public NetRecordListener<R>
{
public:
    bool OnNetMessage(const NetMessage&) override { return false; }
};
