// How controls that are made of others make them.
#pragma once

#include "core/layout/layout.h"
#include "ui/control.h"
#include "ui/ui.h"

#include <memory>
#include <string>

// The part of that name from its own block below the control's, or without a size and pictures where the layout has
// none or the control itself has no block. Null when it reported an error.
template <class T>
std::unique_ptr<T> MakePart(i32* result, const char* block, const char* name, ozu_ControlCallback callback)
{
    const std::string part = std::string(block != nullptr ? block : "") + '.' + name;
    T* made = LdlBlockExists(part.c_str()) ? Make<T>(result, ozu_UniqueId(), part.c_str(), std::move(callback), nullptr)
                                           : Make<T>(result, ozu_UniqueId(), 0, 0, 0, 0, std::move(callback), nullptr);
    return std::unique_ptr<T>(made);
}
