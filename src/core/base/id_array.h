// The elements of a data table, reached by number. A number that the table does not have gives a fresh default element,
// so that nobody needs to test what a file or a packet asked for.
#pragma once

#include "core/base/types.h"

#include <optional>
#include <vector>

template <class T> class IdArray
{
public:
    // Replaces all elements by count new ones.
    void SetSize(u32 count) { m_elements = std::vector<T>(count); }

    u32 GetCount() const { return static_cast<u32>(m_elements.size()); }
    bool Has(i32 index) const { return index >= 0 && static_cast<u32>(index) < GetCount(); }

    T& At(i32 index) { return Has(index) ? m_elements[static_cast<u32>(index)] : GetDefault(); }
    const T& At(i32 index) const { return Has(index) ? m_elements[static_cast<u32>(index)] : GetDefault(); }

    auto begin() { return m_elements.begin(); }
    auto end() { return m_elements.end(); }
    auto begin() const { return m_elements.begin(); }
    auto end() const { return m_elements.end(); }

private:
    // Built anew each time: somebody may have written to the last one.
    static T& GetDefault()
    {
        static std::optional<T> s_default;
        return s_default.emplace();
    }

    std::vector<T> m_elements;
};
