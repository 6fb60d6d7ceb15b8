/*
 * Picks the class that reads a file by comparing the path's extension with a fixed table, and
 * makes a new object of it for the caller to own. The sound base class at the end gives its file
 * buffer back to the loader in g_Devices.
 */
#include "media/resources/file_formats.h"

#include "core/base/text.h"
#include "media/devices.h"

// One function for each class, so that the table can hold plain pointers of one type.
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
    // A null path counts as one without extension: it matches no entry and gives null.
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
    // The loader in g_Devices must still be there if a buffer is held.
    Free();
}
