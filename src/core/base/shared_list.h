// Lists that several programs in one game folder read at their start, keep, and write back whole into the same file.
#pragma once

#include <algorithm>
#include <vector>

// Before such a list is written, under the lock of the files: does to it what others have done to its file since this
// program read or wrote that last. What this program has added, changed or deleted itself stays so.
//
// For lists that hold all that there is of an entry; T::Follow takes it over from another one. "Now" is the whole file:
// who is missing in it has been deleted.
template <class T, class IsNamesake>
void FollowOthers(std::vector<T>* list, std::vector<T>* before, std::vector<T> now, IsNamesake isNamesake)
{
    const auto has = [](const std::vector<T>& all, const T& one) { return std::ranges::find(all, one) != all.end(); };
    for (const T& theirs : now) {
        if (has(*before, theirs) || has(*list, theirs))
            continue;
        // Several may have one name. Each that has gone from the file has become one of the new ones.
        const auto was
            = std::ranges::find_if(*before, [&](const T& one) { return isNamesake(one, theirs) && !has(now, one); });
        if (was == before->end()) {
            list->push_back(theirs);
            continue;
        }
        if (const auto own = std::ranges::find(*list, *was); own != list->end())
            own->Follow(theirs);
        before->erase(was);
    }
    std::erase_if(*list, [&](const T& own) { return has(*before, own) && !has(now, own); });
    *before = std::move(now);
}

// The same for lists of things that have a file each. Nobody is listed without his file, and nobody who has one gets
// lost: "now" may be damaged, or a list that came with the game.
template <class T, class HasFile, class IsNamesake>
void FollowFiles(std::vector<T>* list, const std::vector<T>& now, HasFile hasFile, IsNamesake isNamesake)
{
    std::erase_if(*list, [&](const T& own) { return !hasFile(own); });
    for (const T& theirs : now) {
        const bool isNew = std::ranges::none_of(*list, [&](const T& own) { return isNamesake(own, theirs); });
        if (isNew && hasFile(theirs))
            list->push_back(theirs);
    }
}
