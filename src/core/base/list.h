// The program's doubly linked list. Nodes keep their address while they are in the list, so a position stays valid
// while others come and go; removed nodes are used again, so a list that has grown once allocates nothing.
#pragma once

#include "core/base/types.h"

#include <deque>
#include <type_traits>
#include <utility>

template <class T> class ozu_List
{
public:
    struct Node
    {
        Node* prev = nullptr;
        Node* next = nullptr;
        Node* nextFree = nullptr;
        T value {};
    };
    using Position = Node*;

    ozu_List() = default;
    ozu_List(const ozu_List&) = delete;
    ozu_List& operator=(const ozu_List&) = delete;
    virtual ~ozu_List() = default;

    u32 GetCount() const { return m_count; }
    bool IsEmpty() const { return m_count == 0; }
    Position GetHeadPosition() const { return m_head; }
    Position GetTailPosition() const { return m_tail; }

    T GetHead() const { return m_head != nullptr ? m_head->value : T {}; }

    // Walks: position = GetHeadPosition(); while (position) { T value = list.GetNext(position); ... }
    T& GetNext(Position& position) const { return std::exchange(position, position->next)->value; }
    T& GetPrev(Position& position) const { return std::exchange(position, position->prev)->value; }

    Position AddHead(T value) { return Link(nullptr, m_head, std::move(value)); }
    Position AddTail(T value) { return Link(m_tail, nullptr, std::move(value)); }
    Position InsertBefore(Position node, T value) { return Link(node->prev, node, std::move(value)); }
    Position InsertAfter(Position node, T value) { return Link(node, node->next, std::move(value)); }

    void AddTailList(const ozu_List& other)
    {
        for (const T& value : other)
            AddTail(value);
    }

    void RemoveAt(Position node)
    {
        (node->prev != nullptr ? node->prev->next : m_head) = node->next;
        (node->next != nullptr ? node->next->prev : m_tail) = node->prev;
        // A walk that stands on a removed node may still step on from it, so its links stay.
        (m_firstFree != nullptr ? m_lastFree->nextFree : m_firstFree) = node;
        m_lastFree = node;
        --m_count;
    }

    T RemoveHead()
    {
        T value = std::move(m_head->value);
        RemoveAt(m_head);
        return value;
    }

    void RemoveAll()
    {
        while (m_head != nullptr)
            RemoveAt(m_head);
    }

    void DeleteAll() requires std::is_pointer_v<T>
    {
        while (m_head != nullptr)
            delete RemoveHead();
    }

    Position Find(const T& value) const
    {
        Position node = m_head;
        while (node != nullptr && !(node->value == value))
            node = node->next;
        return node;
    }

    template <class Value> class Iterator
    {
    public:
        explicit Iterator(Node* node)
            : m_node(node)
        { }
        Value& operator*() const { return m_node->value; }
        Iterator& operator++()
        {
            m_node = m_node->next;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        Node* m_node;
    };

    Iterator<T> begin() { return Iterator<T>(m_head); }
    Iterator<T> end() { return Iterator<T>(nullptr); }
    Iterator<const T> begin() const { return Iterator<const T>(m_head); }
    Iterator<const T> end() const { return Iterator<const T>(nullptr); }

private:
    Position Link(Position prev, Position next, T value)
    {
        Position node = m_firstFree;
        if (node != nullptr)
            m_firstFree = std::exchange(node->nextFree, nullptr);
        else
            node = &m_nodes.emplace_back();
        node->prev = prev;
        node->next = next;
        node->value = std::move(value);
        (prev != nullptr ? prev->next : m_head) = node;
        (next != nullptr ? next->prev : m_tail) = node;
        ++m_count;
        return node;
    }

    std::deque<Node> m_nodes;
    Node* m_firstFree = nullptr; // the one that has been free for longest
    Node* m_lastFree = nullptr;
    Node* m_head = nullptr;
    Node* m_tail = nullptr;
    u32 m_count = 0;
};
