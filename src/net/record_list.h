// An owning list of network records, in the order in which they came. A record stays where it is while it is in the
// list; a copy of the list has copies of the records.
#pragma once

#include "net/key.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <utility>

template <class T> class NetRecordList
{
public:
    NetRecordList() = default;
    NetRecordList(const NetRecordList& other) { *this = other; }
    NetRecordList& operator=(const NetRecordList& other)
    {
        if (this != &other) {
            DeleteAll();
            for (const auto& record : other)
                ReplaceOrAdd(*record);
        }
        return *this;
    }

    std::size_t GetCount() const { return m_records.size(); }
    bool IsEmpty() const { return m_records.empty(); }

    // Walks: for (const auto& record : list) record->...
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }
    T* GetAt(std::size_t index) const { return index < m_records.size() ? m_records[index].get() : nullptr; }

    T* FindByKey(const NetKeyData& key) const // null: none
    {
        const auto it
            = std::ranges::find_if(m_records, [&](const auto& record) { return record->GetKeyData() == key; });
        return it != m_records.end() ? it->get() : nullptr;
    }

    // Over the record with its key, or behind the last one. Returns the stored record.
    T* ReplaceOrAdd(const T& record)
    {
        T* const stored = FindByKey(record.GetKeyData());
        if (stored == nullptr)
            return Append(std::make_unique<T>(record));
        *stored = record;
        return stored;
    }

    T* Append(std::unique_ptr<T> record) { return m_records.emplace_back(std::move(record)).get(); }

    bool RemoveByKey(const NetKeyData& key) // false: there was none
    {
        const auto it
            = std::ranges::find_if(m_records, [&](const auto& record) { return record->GetKeyData() == key; });
        if (it == m_records.end())
            return false;
        m_records.erase(it);
        return true;
    }

    template <class Predicate> void RemoveIf(Predicate predicate)
    {
        std::erase_if(m_records, [&](const auto& record) { return predicate(*record); });
    }

    std::unique_ptr<T> TakeFirst() // null: the list is empty
    {
        if (m_records.empty())
            return nullptr;
        std::unique_ptr<T> first = std::move(m_records.front());
        m_records.pop_front();
        return first;
    }

    void DeleteAll() { m_records.clear(); }

private:
    std::deque<std::unique_ptr<T>> m_records;
};

class NetKeyList : public NetRecordList<NetKey>
{
public:
    bool Contains(const NetKeyData& key) const { return FindByKey(key) != nullptr; }
    void Add(const NetKeyData& key) { ReplaceOrAdd(NetKey(key)); }
};
