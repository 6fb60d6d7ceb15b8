// What the media classes share: the screen, and whoever reads and draws for it. The UI root keeps this up to date;
// without one it is as it stands here.
#pragma once

#include "media/forward.h"
#include "media/pixels/pixel_format.h"

struct Devices
{
    plat::WindowId window = 0;
    i32 width = 0, height = 0; // of the screen
    u32 depth = 0;             // like the format, of the last screen while there is none
    PixelFormat format = PixelFormat::Rgb565;
    ozu_Surface* screen = nullptr; // null while the display is lost
    ozu_Blitter* blitter = nullptr;
    ozu_FileFormats* fileFormats = nullptr;
    ozu_SoundManager* soundManager = nullptr; // null: no sound at all
    ozu_DirectMovieResource* movieManager = nullptr;
    ozu_ImageCache* images = nullptr;
    ozu_CursorImageCache* cursorImages = nullptr;
    ozu_FontCache* fonts = nullptr;
};

extern Devices g_Devices;
