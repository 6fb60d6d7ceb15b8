/*
 * Hashes names in lower case, because names that SameName calls equal must hash alike to be found.
 */
#include "core/base/name_map.h"

#include "core/base/text.h"

std::size_t NameHash::operator()(std::string_view name) const
{
    return std::hash<std::string>()(ToLower(name));
}

bool SameName::operator()(std::string_view a, std::string_view b) const
{
    return EqualsNoCase(a, b);
}
