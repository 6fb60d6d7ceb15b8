/*
 * Keeps a list of rectangles that may overlap. Adding appends, Subtract cuts a hole into what is
 * listed, and Merge joins pairs until none is left to join. Adding does not merge, so the caller
 * chooses when to do so.
 */
#include "ui/dirty_list.h"

#include "core/base/rect.h"
#include "ui/codes.h"

namespace {

// Lets the first rectangle that can take in a later one do so.
bool JoinOnePair(ozu_List<RECT>& rects)
{
    for (auto first = rects.GetHeadPosition(); first != nullptr; first = first->next) {
        for (auto second = first->next; second != nullptr; second = second->next) {
            RECT joined;
            if (ozu_Rect::Merge(&joined, &first->value, &second->value) != 0) {
                first->value = joined;
                rects.RemoveAt(second);
                // Stops after one join, as the grown rectangle may now fit one that was passed
                // over before. Merge searches again from the head.
                return true;
            }
        }
    }
    return false;
}

} // namespace

void ozu_DirtyList::AddCoords(i32 left, i32 top, i32 right, i32 bottom)
{
    if (left < right && top < bottom)
        m_rects.AddTail({ left, top, right, bottom });
}

i32 ozu_DirtyList::AddRect(const RECT* rect)
{
    if (rect == nullptr)
        return result::k_Missing;
    AddCoords(rect->left, rect->top, rect->right, rect->bottom);
    return result::k_Ok;
}

i32 ozu_DirtyList::Subtract(const RECT* rect)
{
    if (rect == nullptr || ozu_Rect::IsEmpty(*rect))
        return input::k_Unhandled;

    i32 answer = input::k_Unhandled;
    for (auto next = m_rects.GetHeadPosition(); next != nullptr;) {
        // next moves on before the node changes, so pieces inserted behind the node are not cut
        // again.
        auto node = next;
        const RECT whole = m_rects.GetNext(next);
        RECT pieces[4];
        const i32 count = ozu_Rect::Subtract(&whole, rect, pieces);
        if (count == 1 && pieces[0] == whole)
            continue;

        answer = input::k_Handled;
        if (count == 0) {
            m_rects.RemoveAt(node);
            continue;
        }
        // The first piece takes the node's place and the others follow it: A, B, C with B cut in
        // two becomes A, B1, B2, C.
        node->value = pieces[0];
        for (i32 i = 1; i < count; ++i)
            node = m_rects.InsertAfter(node, pieces[i]);
    }
    return answer;
}

i32 ozu_DirtyList::SubtractCoords(i32 left, i32 top, i32 right, i32 bottom)
{
    const RECT rect = { left, top, right, bottom };
    return Subtract(&rect);
}

void ozu_DirtyList::Merge()
{
    while (JoinOnePair(m_rects)) { }
}

void ozu_DirtyList::Clear()
{
    m_rects.RemoveAll();
}
