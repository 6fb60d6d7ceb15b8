/*
 * Loads a picture either from a loose file, which the subclass decodes, or from the converted
 * records in the picture archives. A colour record is required and an alpha record is optional.
 * Where the alignment allows it, the surfaces use the record's bytes directly, and the image then
 * keeps the record alive.
 */
#include "core/base/byte_reader.h"
#include "core/base/text.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/picture_rows.h"
#include "media/resources/record_archive.h"
#include "media/resources/zfs_format.h"

i32 ozu_ImageFormat::Load(const char* path, ozu_Image* image)
{
    if (!plat::Current().GetFiles().Exists(path))
        return LoadFromArchive(path, image);

    ozu_FileFormats* files = g_Devices.fileFormats;
    u32 size = 0;
    u8* file = files->Load(path, &size);
    if (file == nullptr)
        return result::k_Failed;
    // Decode sees the buffer only during this call, so it has to copy what it keeps.
    const i32 result = Decode({ file, size }, image);
    files->Free(&file);
    return result;
}

static std::vector<u8> ReadRecord(const std::string& name)
{
    auto record = g_pImageArchive != nullptr ? g_pImageArchive->GetRecord(name) : std::nullopt;
    // A missing record comes back empty, which makes the caller's header read fail; there is no
    // separate test.
    return record ? std::move(*record) : std::vector<u8>();
}

i32 ozu_ImageFormat::LoadFromArchive(const char* path, ozu_Image* image)
{
    std::string name(GetFileName(path));
    if (name.size() < 3)
        return k_Undecodable;
    // The last three letters are swapped: "logo.bmp" is looked up as "logo.rim" and "logo.alp".
    name.resize(name.size() - 3);

    std::vector<u8> colourRecord = ReadRecord(name + "rim");
    ByteReader colours(colourRecord);
    const auto rim = colours.Read<RimHeader>();
    // A pixel takes two bytes, so a row 5 wide needs a pitch of at least 10.
    if (colours.HasFailed() || rim.magic != k_RimMagic || rim.version != k_PictureVersion || rim.width <= 0
        || rim.height <= 0 || rim.pitch < rim.width * 2)
        return k_Undecodable;
    const auto pixels = colours.ReadBytes(static_cast<std::size_t>(rim.pitch) * rim.height);
    if (colours.HasFailed())
        return k_Undecodable;

    // Drawn in place, unless the 16-bit pixels lie at odd addresses.
    i32 result;
    // The lowest bit of the combined value is set if the address or the pitch is odd; either would
    // put some row at an odd address.
    if ((reinterpret_cast<std::uintptr_t>(pixels.data()) | rim.pitch) % 2 == 0) {
        result = image->CreateFromPixels(rim.width, rim.height, 16, rim.pitch, const_cast<u8*>(pixels.data()));
        // Moving a vector keeps its buffer, so the surface's pointer stays valid.
        image->KeepRecord(std::move(colourRecord));
    } else {
        result = image->Create(rim.width, rim.height, 16);
        if (result == result::k_Ok)
            result = CopyRows(image->GetSurface(), { pixels.data(), rim.pitch });
    }
    if (result != result::k_Ok)
        return k_Undecodable;

    std::vector<u8> alphaRecord = ReadRecord(name + "alp");
    ByteReader alpha(alphaRecord);
    const auto alp = alpha.Read<AlpHeader>();
    // The plane has the size of the colour picture, one byte for each pixel and no padding.
    const auto plane = alpha.ReadBytes(static_cast<std::size_t>(rim.width) * rim.height);
    // A missing or unsuitable alpha record is no failure: the picture is then loaded without one.
    if (!alpha.HasFailed() && alp.magic == k_AlpMagic && alp.version == k_PictureVersion) {
        image->CreateAlphaSurface(rim.width, rim.height, const_cast<u8*>(plane.data()));
        image->KeepRecord(std::move(alphaRecord));
    }
    return result::k_Ok;
}
