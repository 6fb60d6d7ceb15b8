/*
 * Keeps one picture with its path, the format object that reads it and the surfaces that come out.
 * SetPath only chooses the format; Load has it read the file, and the format calls back into
 * Create, CreateAlphaSurface or CreateFromPixels to hand over its result. All images share the
 * picture archives, which the first one opens and the last one closes.
 */
#include "media/resources/image.h"

#include "core/base/run_reset.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"
#include "media/resources/record_archive.h"

std::unique_ptr<ozu_Zfs> g_pImageArchive;
static i32 g_nImageArchiveUsers = 0;

static const RunReset k_Reset { [] {
    g_pImageArchive.reset();
    g_nImageArchiveUsers = 0;
} };

// Either may be missing.
static void OpenImageArchives()
{
    g_pImageArchive = std::make_unique<ozu_Zfs>();
    // The converted pictures exist once for each 16-bit layout, so the screen format must be
    // settled before the first image is made.
    g_pImageArchive->AddPath(GetScreenFormat() == PixelFormat::Rgb555 ? "rim555.zfs" : "rim565.zfs");
    g_pImageArchive->AddPath("alp.zfs");
}

ozu_Image::ozu_Image(i32* result, const char* path)
{
    // Counted before SetPath and whatever it returns, because the destructor counts down in any
    // case.
    if (g_nImageArchiveUsers++ == 0)
        OpenImageArchives();
    *result = SetPath(path);
}

ozu_Image::~ozu_Image()
{
    if (--g_nImageArchiveUsers == 0)
        g_pImageArchive.reset();
}

i32 ozu_Image::SetPath(const char* path)
{
    Release();
    m_path = path != nullptr ? path : "";
    if (path == nullptr)
        return result::k_Missing;
    m_format = g_Devices.fileFormats->CreateFileFormat(path);
    // An extension that nobody reads is reported as k_NoMemory too.
    return m_format != nullptr ? result::k_Ok : result::k_NoMemory;
}

i32 ozu_Image::Load()
{
    if (m_format == nullptr)
        return result::k_Missing;
    if (m_colour != nullptr || m_alpha != nullptr)
        return result::k_Ok;

    // A path to a sound or a film also gets a format object; the cast sorts it out here.
    auto* format = dynamic_cast<ozu_ImageFormat*>(m_format.get());
    const i32 result = format != nullptr ? format->Load(m_path.c_str(), this) : ozu_ImageFormat::k_Undecodable;
    // A format may fail after it has made a surface. If that stayed, the next Load would take the
    // image for loaded.
    if (result != result::k_Ok)
        ReleaseSurfaces();
    return result;
}

void ozu_Image::Release()
{
    m_format.reset();
    ReleaseSurfaces();
}

void ozu_Image::ReleaseSurfaces()
{
    // The surfaces go before the records, since their pixels may lie in them.
    m_colour.reset();
    m_alpha.reset();
    m_records.clear();
}

i32 ozu_Image::Create(u32 width, u32 height, u32 bitsPerPixel)
{
    i32 result;
    m_colour.reset(Make<ozu_DirectSurface>(&result, width, height, bitsPerPixel));
    return result;
}

i32 ozu_Image::CreateAlphaSurface(u32 width, u32 height, u8* pixels)
{
    i32 result;
    // Given pixels are one byte each in rows without padding, and must outlive the surface.
    if (pixels != nullptr)
        m_alpha.reset(Make<ozu_Surface>(&result, width, height, 8u, static_cast<i32>(width), pixels));
    else
        m_alpha.reset(Make<ozu_DirectSurface>(&result, width, height, 8u));
    // The link is made only if the colour surface exists, so a format creates that one first.
    if (m_colour != nullptr)
        m_colour->SetAlphaSurface(m_alpha.get());
    return result;
}

i32 ozu_Image::CreateFromPixels(u32 width, u32 height, u32 bitsPerPixel, i32 pitch, u8* pixels)
{
    i32 result;
    m_colour.reset(Make<ozu_Surface>(&result, width, height, bitsPerPixel, pitch, pixels));
    return result;
}

void ozu_CursorImage::GetHotSpot(i32* x, i32* y) const
{
    if (x != nullptr)
        *x = m_hotSpotX;
    if (y != nullptr)
        *y = m_hotSpotY;
}

void ozu_CursorImage::SetHotSpot(i32 x, i32 y)
{
    m_hotSpotX = x;
    m_hotSpotY = y;
}
