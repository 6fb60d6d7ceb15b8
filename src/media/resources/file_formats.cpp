#include "media/resources/file_formats.h"

#include "core/base/text.h"
#include "media/devices.h"

#include <algorithm>

// ---- whole files

u8* ozu_FileFormats::Load(const char* path, u32* size)
{
    const auto bytes = path != nullptr ? plat::Current().GetFiles().Read(path) : std::nullopt;
    if (size != nullptr)
        *size = bytes ? static_cast<u32>(bytes->size()) : 0;
    if (!bytes)
        return nullptr;

    u8* data = new u8[bytes->size() + 1];
    std::ranges::copy(*bytes, data);
    data[bytes->size()] = 0;
    return data;
}

void ozu_FileFormats::Free(u8** data)
{
    if (data == nullptr)
        return;
    delete[] * data;
    *data = nullptr;
}

// ---- who reads what

template <class T> static std::unique_ptr<ozu_FileFormat> MakeFormat()
{
    return std::unique_ptr<ozu_FileFormat>(new T);
}

// An extension may go on behind these letters.
static constexpr struct
{
    const char* extension;
    std::unique_ptr<ozu_FileFormat> (*make)();
} k_Formats[] = {
    { "bmp", MakeFormat<ozu_BmpFormat> },
    { "tga", MakeFormat<ozu_TgaFormat> },
    { "wav", MakeFormat<ozu_WavFormat> },
    { "avi", MakeFormat<ozu_AviFormat> },
};

std::unique_ptr<ozu_FileFormat> ozu_FileFormats::CreateFileFormat(const char* path)
{
    const std::string_view extension = path != nullptr ? GetFileExtension(path) : std::string_view();
    for (const auto& format : k_Formats) {
        if (StartsWithNoCase(extension, format.extension))
            return format.make();
    }
    return nullptr;
}

// ---- sounds

i32 ozu_SoundFormat::Load(const char*, std::span<const u8>*)
{
    return result::k_Ok;
}

void ozu_SoundFormat::Free()
{
    if (m_file != nullptr)
        g_Devices.fileFormats->Free(&m_file);
}

ozu_SoundFormat::~ozu_SoundFormat()
{
    Free();
}
