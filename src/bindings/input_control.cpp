/*
 * Counts the users of a shared object; the last release deletes it, so the count is copied first.
 */
#include "bindings/input_control.h"

RefObject* RefObject::AddRef()
{
    ++m_users;
    return this;
}

u32 RefObject::Release()
{
    const u32 left = --m_users;
    if (left == 0)
        delete this;
    return left;
}
