// The samples in a RIFF file. What its format chunk says is not read: all sounds of the program have one format.
#include "core/base/byte_reader.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"

#include <algorithm>
#include <optional>

static std::span<const u8> ReadSamples(ByteReader& reader)
{
    const std::size_t size = reader.ReadU32(); // files written on the fly may claim more than they have
    return reader.ReadBytes(std::min(size, reader.GetLeft()));
}

static std::optional<std::span<const u8>> FindChunk(std::span<const u8> file)
{
    ByteReader reader(file);
    if (reader.ReadText(4) != "RIFF")
        return std::nullopt;
    reader.Skip(8);
    while (!reader.HasFailed()) {
        if (reader.ReadText(4) == "data")
            return ReadSamples(reader);
        const std::size_t size = reader.ReadU32();
        reader.Skip(size + size % 2);
    }
    return std::nullopt;
}

// For files whose chunks are damaged or missing.
static std::span<const u8> FindMark(std::span<const u8> file)
{
    constexpr std::string_view k_Mark = "data";
    const auto found = std::ranges::search(file, k_Mark);
    ByteReader reader(file.subspan(static_cast<std::size_t>(found.end() - file.begin())));
    return ReadSamples(reader);
}

i32 ozu_WavFormat::Load(const char* name, std::span<const u8>* samples)
{
    Free();
    u32 size = 0;
    m_file = g_Devices.fileFormats->Load(name, &size);
    if (m_file == nullptr)
        return result::k_NoMemory;

    const std::span<const u8> file(m_file, size);
    const auto chunk = FindChunk(file);
    *samples = chunk ? *chunk : FindMark(file);
    return result::k_Ok;
}
