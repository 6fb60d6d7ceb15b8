// Remembers the way through a program's screens by their keys and shows the last one. A subclass knows which screen a
// key stands for.
#pragma once

#include "core/base/object.h"

#include <vector>

class ozu_Screen;

class ozu_ScreenStack : public ozu_Base
{
public:
    explicit ozu_ScreenStack(i32* result);

    ozu_Screen* GetCurrent() const { return m_current; }
    u32 GetKeyCount() const { return static_cast<u32>(m_keys.size()); }

    virtual ozu_Screen* HideTop(); // leaves nothing shown and the keys as they are; returns what was shown
    virtual i32 Push(u32 key);     // k_Failed for a key without a screen
    virtual ozu_Screen* Resolve(u32 key) = 0;
    virtual ozu_Screen* Pop(); // back to the screen before; the first one stays. Returns what was shown

protected:
    ozu_Screen* m_current = nullptr;
    std::vector<u32> m_keys; // the last is the top
};
