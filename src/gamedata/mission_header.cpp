#include "gamedata/save_file_title.h"

#include "core/base/byte_reader.h"

#include <algorithm>

static constexpr std::size_t k_LengthOffset = 8;
static constexpr std::size_t k_LongestTitle = 63;

std::string ReadSaveFileTitle(std::span<const u8> file)
{
    ByteReader reader(file);
    reader.Seek(k_LengthOffset);
    reader.Skip(reader.ReadU32());
    while (reader.ReadU8() != 0) { }
    return reader.ReadText(std::min(reader.GetLeft(), k_LongestTitle));
}
