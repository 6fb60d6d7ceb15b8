#pragma once

#include "core/base/byte_reader.h"
#include "net/delta.h"
#include "net/listener.h"

// A list of records that messages keep current, and the rows of the box that shows it. Rows are added and updated when
// the record is stored, and removed while it is still there.
template <class R> class NetRecordListener : public NetListener, public NetRecordList<R>
{
public:
    using Record = R;

    virtual void AddRow(const R& record) = 0;
    virtual void RemoveRow(const R& record) = 0; // that with the record's key
    virtual void UpdateRow(const R& record) = 0;
    virtual void RemoveAllRows() = 0;

protected:
    NetRecordListener() = default;
    explicit NetRecordListener(veln::ObjectClass objects)
        : m_listKey { 1, { objects } }
    { }

    void SetListKey(const NetKeyData& key) { m_listKey = key; }
    bool IsForList(const NetKeyData& key) const { return MatchesListKey(m_listKey, key); }
    // Of a message that begins with the key of a list.
    bool IsForList(const NetMessage& message) const
    {
        ByteReader reader(message.GetData());
        return IsForList(ReadNetKey(reader));
    }

    // The record that a k_RowChanged is about. Null: it is none of this list.
    R* FindChanged(const NetMessage& message) const
    {
        ByteReader reader(message.GetData());
        return IsForList(ReadNetKey(reader)) ? this->FindByKey(ReadNetKey(reader)) : nullptr;
    }

    void Clear()
    {
        RemoveAllRows();
        this->DeleteAll();
    }

    void Store(const R& record)
    {
        const bool isKnown = this->FindByKey(record.GetKeyData()) != nullptr;
        const R& stored = *this->ReplaceOrAdd(record);
        if (isKnown)
            UpdateRow(stored);
        else
            AddRow(stored);
    }

    void Remove(const R& record)
    {
        RemoveRow(record);
        this->RemoveByKey(record.GetKeyData());
    }

    // False: it says nothing that a list understands.
    bool Follow(veln::Change change, const R& record)
    {
        switch (change) {
        case veln::Change::Deleted: Remove(record); return true;
        case veln::Change::Created:
        case veln::Change::Changed: Store(record); return true;
        }
        return false;
    }

private:
    NetKeyData m_listKey;
};
