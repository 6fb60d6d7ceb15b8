/*
 * Hides one screen and shows the next, while the keys record the way back.
 */
#include "ui/screen_stack.h"

#include "ui/screen.h"

#include <utility>

ozu_ScreenStack::ozu_ScreenStack(i32* result)
{
    *result = result::k_Ok;
}

i32 ozu_ScreenStack::Push(u32 key)
{
    // Looked up first: a key without a screen leaves the shown one and the keys untouched.
    ozu_Screen* screen = Resolve(key);
    if (screen == nullptr)
        return result::k_Failed;

    if (m_current != nullptr)
        m_current->Hide();
    m_current = screen;
    m_keys.push_back(key);
    screen->Show();
    return result::k_Ok;
}

ozu_Screen* ozu_ScreenStack::Pop()
{
    ozu_Screen* previous = m_current;
    if (m_keys.size() < 2)
        return previous;
    const u32 below = m_keys[m_keys.size() - 2];
    if (Resolve(below) == nullptr)
        return previous;

    // Push adds the lower key again, so both go: 1, 2, 3 becomes 1, then 1, 2.
    m_keys.resize(m_keys.size() - 2);
    Push(below);
    return previous;
}

ozu_Screen* ozu_ScreenStack::HideTop()
{
    if (m_current != nullptr)
        m_current->Hide();
    return std::exchange(m_current, nullptr);
}
