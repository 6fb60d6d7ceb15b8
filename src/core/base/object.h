// The root of every library class, and the private heap that its objects come from.
#pragma once

#include "core/base/result.h"
#include "core/base/types.h"

#include <atomic>

// Lives as long as one call of ShellMain. Deleting an object runs its destructor and keeps its memory, so that whoever
// is still walking over it reads old values and not somebody else's.
bool CreateShellHeap();
bool DestroyShellHeap(); // false when there was none

void* ShellHeapAlloc(std::size_t size) noexcept; // zero-filled; null without a heap or memory
void ShellHeapFree(void* memory) noexcept;       // gives back what ShellHeapAlloc gave

extern std::atomic<i32> g_nLiveObjects;

// Two-phase construction: the first argument of every library constructor is an i32* for the result. A constructor
// whose base reported an error returns at once; whoever called new tests the pointer and the result.
class ozu_Base
{
public:
    ozu_Base() { ++g_nLiveObjects; }
    ozu_Base(const ozu_Base&) = delete;
    ozu_Base& operator=(const ozu_Base&) = delete;
    virtual ~ozu_Base() { --g_nLiveObjects; }

    static void* operator new(std::size_t size) noexcept;
    static void* operator new(std::size_t, void* place) noexcept { return place; }
    static void operator delete(void* object) noexcept; // marks the object dead; the memory stays
};

// Whether an object that was handed to a handler is still there. Ask before touching it again. Objects that are members
// or lie on the stack count as alive.
bool IsLive(const void* object) noexcept;

// Makes a library object and reports a missing one as k_NoMemory: auto* list = Make<ozu_ListBox>(&result, id, block);
// Null when the object reported an error; it is deleted then.
template <class T, class... Args> T* Make(i32* result, Args&&... args)
{
    *result = result::k_Ok;
    T* object = new T(result, static_cast<Args&&>(args)...);
    if (object == nullptr) {
        *result = result::k_NoMemory;
    } else if (*result != result::k_Ok) {
        delete object;
        object = nullptr;
    }
    return object;
}
