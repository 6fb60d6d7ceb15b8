// What a region is to draw, and onto what.
#pragma once

#include "core/base/types.h"

class ozu_Surface;

struct PaintRequest
{
    static constexpr u32 k_Pictures = 1;
    static constexpr u32 k_Texts = 2; // over a blended window they are drawn last

    ozu_Surface* surface = nullptr; // null: the window's own
    i32 dx = 0, dy = 0;             // where the window lies on it
    const RECT* clip = nullptr;
    bool isWindow = false; // the surface is the window's own: regions note where they write
    u32 parts = k_Pictures | k_Texts;

    bool HasPictures() const { return (parts & k_Pictures) != 0; }
    bool HasTexts() const { return (parts & k_Texts) != 0; }
    PaintRequest Only(u32 which) const
    {
        PaintRequest part = *this;
        part.parts &= which;
        return part;
    }
};
