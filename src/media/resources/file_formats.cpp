#include "media/resources/file_formats.h"

#include <cstring>

u8* ozu_FileFormats::Load(const char* path, u32* size)
{
    const auto bytes = path != nullptr ? plat::Current().GetFiles().Read(path) : std::nullopt;
    if (size != nullptr)
        *size = bytes ? static_cast<u32>(bytes->size()) : 0;
    if (!bytes)
        return nullptr;

    u8* data = new u8[bytes->size() + 1];
    std::memcpy(data, bytes->data(), bytes->size());
    data[bytes->size()] = 0;
    return data;
}

void ozu_FileFormats::Free(u8** data)
{
    if (data == nullptr)
        return;
    delete[] *data;
    *data = nullptr;
}

// No format is read yet.
std::unique_ptr<ozu_FileFormat> ozu_FileFormats::CreateFileFormat(const char*)
{
    return nullptr;
}
