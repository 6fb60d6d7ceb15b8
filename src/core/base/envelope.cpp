/*
 * Takes the header off a data file and puts it on: four bytes of checksum, one letter, then the
 * body.
 */
#include "core/base/envelope.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/crc32.h"

std::optional<Envelope> OpenEnvelope(std::span<const u8> image)
{
    ByteReader reader(image);
    reader.Skip(sizeof(u32));
    const auto format = static_cast<BodyFormat>(reader.ReadU8());
    // An image too short for the letter reads as 0, which is neither format, so it ends here too.
    if (format != BodyFormat::Text && format != BodyFormat::Binary)
        return std::nullopt;
    // The body is a view into image, which must outlive the envelope.
    return Envelope { format, reader.ReadBytes(reader.GetLeft()) };
}

std::vector<u8> WrapBody(BodyFormat format, std::span<const u8> body)
{
    ByteWriter writer;
    writer.WriteU32(0);
    writer.WriteU8(static_cast<u8>(format));
    writer.WriteBytes(body);
    // The checksum covers the letter and the body, so it can be filled in only after both are
    // written.
    writer.PatchU32(0, Crc32(writer.GetBytes().subspan(sizeof(u32))));
    return writer.Take();
}

std::vector<u8> WrapPlainText(std::string_view body)
{
    ByteWriter writer;
    writer.WriteText("cccca\n");
    writer.WriteText(body);
    return writer.Take();
}
