// A group of windows that come and go together. The windows belong to others.
#pragma once

#include "core/base/object.h"

#include <vector>

class ozu_Window;

class ozu_Screen : public ozu_Base
{
public:
    ozu_Screen(i32* result, u32 id);
    ~ozu_Screen() override;

    u32 GetId() const { return m_id; }
    bool IsShown() const { return m_shown; }

    // A transient window is forgotten when the screen hides.
    i32 AddWindow(ozu_Window* window, bool transient);
    void RemoveWindow(i32 id);
    ozu_Window* FindWindow(i32 id) const;

    virtual void Show();
    virtual void Hide();

private:
    // The id stays known when the window is gone before its screen.
    struct Entry
    {
        i32 id;
        ozu_Window* window;
    };
    using Entries = std::vector<Entry>;

    static void Remove(Entries* entries, i32 id);

    u32 m_id;
    bool m_shown = false;
    Entries m_mainWindows;
    Entries m_transientWindows;
};
