/*
 * Copies a whole file into a new array that the caller gives back through Free.
 */
#include "core/base/file_loader.h"

#include "platform/platform.h"

#include <algorithm>
#include <utility>

u8* ldl_DefaultLoader::Load(const char* path, u32* size)
{
    const auto bytes = path != nullptr ? plat::Current().GetFiles().Read(path) : std::nullopt;
    if (size != nullptr)
        *size = bytes ? static_cast<u32>(bytes->size()) : 0;
    if (!bytes)
        return nullptr;

    // The extra byte holds the NUL, so an empty file still gives a valid pointer, unlike one that
    // cannot be read.
    u8* data = new u8[bytes->size() + 1];
    *std::ranges::copy(*bytes, data).out = 0;
    return data;
}

void ldl_DefaultLoader::Free(u8** data)
{
    if (data != nullptr)
        delete[] std::exchange(*data, nullptr);
}
