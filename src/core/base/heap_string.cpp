/*
 * Keeps a NUL-terminated text in a buffer that grows when needed and does not shrink on
 * assignment. The constructors from text and the copy constructor start without a buffer and leave
 * the work to the assignments, which end in the one for string_view.
 */
#include "core/base/heap_string.h"

#include <cstring>
#include <new>
#include <utility>

HeapString::HeapString(u32 length)
{
    Reserve(length);
    // Reserve does nothing for 0, but this string must have a text, if an empty one.
    if (length == 0) {
        m_data = std::make_unique<char[]>(1);
        m_capacity = 1;
    }
}

HeapString::HeapString(const char* text)
{
    *this = text;
}

HeapString::HeapString(std::string_view text)
{
    *this = text;
}

HeapString::HeapString(const HeapString& other)
{
    *this = other;
}

HeapString::HeapString(HeapString&& other) noexcept
    : m_data(std::move(other.m_data))
    , m_capacity(std::exchange(other.m_capacity, 0))
{ }

HeapString& HeapString::operator=(const HeapString& other)
{
    // Going through c_str means that a source without a text leaves this string unchanged.
    return *this = other.c_str();
}

HeapString& HeapString::operator=(const char* text)
{
    return text != nullptr ? *this = std::string_view(text) : *this;
}

HeapString& HeapString::operator=(std::string_view text)
{
    // The capacity counts the NUL: 6 holds 5 characters. At capacity 0 even an empty text gets a
    // buffer, which the final NUL needs.
    if (text.size() >= m_capacity) {
        m_data = std::make_unique<char[]>(text.size() + 1);
        m_capacity = static_cast<u32>(text.size() + 1);
    }
    // The text may be a part of this string.
    if (!text.empty())
        std::memmove(m_data.get(), text.data(), text.size());
    m_data[text.size()] = '\0';
    return *this;
}

std::string_view HeapString::View() const
{
    return m_data != nullptr ? std::string_view(m_data.get()) : std::string_view();
}

u32 HeapString::Reserve(u32 length)
{
    // For UINT32_MAX, length + 1 would wrap to 0 in the capacity.
    if (length == 0 || length == UINT32_MAX)
        return 0;
    if (length >= m_capacity) {
        std::unique_ptr<char[]> data(new (std::nothrow) char[std::size_t { length } + 1]());
        // The old buffer is still in place, so a failed allocation loses no text.
        if (data == nullptr)
            return 0;
        m_data = std::move(data);
        m_capacity = length + 1;
    }
    m_data[0] = '\0';
    m_data[length] = '\0';
    return length;
}
