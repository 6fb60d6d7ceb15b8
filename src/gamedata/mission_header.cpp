/*
 * Finds the texts of an .ANN file behind a block whose length stands at byte 8. One function takes
 * the fields of a mission, the other the path that notes carry.
 */
#include "gamedata/mission_header.h"

#include "core/base/byte_reader.h"

#include <algorithm>

static constexpr std::size_t k_LengthOffset = 8; // of the length of a block that is skipped
static constexpr std::size_t k_LongestTitle = 63;

static std::string ReadTextToNul(ByteReader& reader)
{
    // The loop has no bound of its own: it relies on ReadU8 giving 0 once the data runs out.
    std::string text;
    while (const u8 c = reader.ReadU8())
        text.push_back(static_cast<char>(c));
    return text;
}

MissionHeader ReadMissionHeader(std::span<const u8> file)
{
    constexpr std::size_t k_RecordSize = 267;
    constexpr std::size_t k_Unused = 65;
    ByteReader reader(file);
    MissionHeader header;
    header.crc = reader.ReadU32();
    reader.Seek(k_LengthOffset);
    const u32 length = reader.ReadU32();
    // With a length of 20 the record begins at byte 28.
    reader.Seek(k_LengthOffset + length); // the length counts itself

    // A reader of its own keeps a title without a NUL from running past the record.
    ByteReader record(reader.ReadBytes(std::min(reader.GetLeft(), k_RecordSize)));
    header.title = ReadTextToNul(record);
    header.briefingFile = ReadTextToNul(record);
    record.Skip(k_Unused);
    header.flags = record.ReadU32();
    return header;
}

std::string ReadSaveFileTitle(std::span<const u8> file)
{
    ByteReader reader(file);
    reader.Seek(k_LengthOffset);
    reader.Skip(reader.ReadU32());
    ReadTextToNul(reader);
    return reader.ReadText(std::min(reader.GetLeft(), k_LongestTitle));
}
