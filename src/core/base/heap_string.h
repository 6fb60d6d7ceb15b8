// The program's owned text. Its rules differ from std::string where callers rely on it: a string may never have been
// given a text at all (c_str is null), and assigning nothing changes nothing.
#pragma once

#include "core/base/types.h"

#include <memory>
#include <string_view>

class HeapString
{
public:
    HeapString() = default;
    explicit HeapString(u32 length); // room for length characters, empty
    HeapString(const char* text);
    HeapString(std::string_view text);
    HeapString(const HeapString& other);
    HeapString(HeapString&& other) noexcept;

    HeapString& operator=(const HeapString& other);
    HeapString& operator=(const char* text);
    HeapString& operator=(std::string_view text);

    const char* c_str() const { return m_data.get(); }
    std::string_view View() const; // empty when there is no text
    u32 GetLength() const { return static_cast<u32>(View().size()); }
    u32 GetCapacity() const { return m_capacity; }

    // Empties the string and makes room for length characters, which the caller then writes to Data(). 0 changes
    // nothing; a length that cannot be had gives 0.
    u32 Reserve(u32 length);
    char* Data() { return m_data.get(); }

private:
    std::unique_ptr<char[]> m_data;
    u32 m_capacity = 0;
};
