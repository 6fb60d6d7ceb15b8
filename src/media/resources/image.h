// A picture known by its file name: a colour surface in the screen's layout and, where it has one, an alpha surface.
#pragma once

#include "core/base/object.h"
#include "media/pixels/surface.h"

#include <memory>
#include <string>
#include <vector>

class ozu_FileFormat;
class ozu_Zfs;

// The converted pictures. Open while there is an image.
extern std::unique_ptr<ozu_Zfs> g_pImageArchive;

class ozu_Image : public ozu_Base
{
public:
    ozu_Image(i32* result, const char* path);
    ~ozu_Image() override;

    const char* GetPath() const { return m_path.c_str(); }
    i32 SetPath(const char* path);
    i32 Load(); // 0 when it is loaded already; a failed load leaves no surface
    i32 LoadResource() { return Load(); }
    void Release();

    ozu_Surface* GetSurface() const { return m_colour.get(); }
    ozu_Surface* GetAlphaSurface() const { return m_alpha.get(); }
    u32 GetWidth() const { return m_colour != nullptr ? m_colour->GetWidth() : 0; }
    u32 GetHeight() const { return m_colour != nullptr ? m_colour->GetHeight() : 0; }

    // For the file formats.
    virtual i32 Create(u32 width, u32 height, u32 bitsPerPixel);
    virtual i32 CreateAlphaSurface(u32 width, u32 height, u8* pixels);                    // null: memory of its own
    i32 CreateFromPixels(u32 width, u32 height, u32 bitsPerPixel, i32 pitch, u8* pixels); // no copy
    void KeepRecord(std::vector<u8> record) { m_records.push_back(std::move(record)); }   // has such pixels

private:
    void ReleaseSurfaces();

    std::string m_path;
    std::unique_ptr<ozu_FileFormat> m_format;
    std::vector<std::vector<u8>> m_records; // outlive the surfaces in them
    std::unique_ptr<ozu_Surface> m_colour;
    std::unique_ptr<ozu_Surface> m_alpha;
};

class ozu_CursorImage : public ozu_Image
{
public:
    using ozu_Image::ozu_Image;

    void GetHotSpot(i32* x, i32* y) const;
    void SetHotSpot(i32 x, i32 y);

private:
    i32 m_hotSpotX = 0, m_hotSpotY = 0;
};
