// Enlarges a picture to any size, as if to a whole multiple first and then smoothly down: a pixel of the result that
// lies within one of the picture has its colour, one that lies across an edge has both, each by its share. Whole
// multiples stay as sharp as the picture is.
#pragma once

#include "platform/platform.h"

namespace plat {

class Scaler
{
public:
    Scaler(i32 width, i32 height, i32 scaledWidth, i32 scaledHeight);

    // What of the result changes with a part of the picture.
    Rect Scale(const Rect& part) const;

    // Draws that part of the result. Pixels are 8-8-8 in 32 bits, pitches bytes from row to row; both begin at the top
    // left corner of the whole picture.
    void Draw(const Rect& scaledPart, const u8* picture, i32 pitch, u8* scaled, i32 scaledPitch);

private:
    // Where a column or row of the result gets its colours.
    struct Source
    {
        i32 pixel;     // of the picture
        u32 nextShare; // how much of 256 it has from the one after that
    };
    static std::vector<Source> Divide(i32 size, i32 scaledSize);

    const u32* GetRow(i32 y, const Rect& scaledPart, const u8* picture, i32 pitch);

    const i32 m_width, m_height;
    const std::vector<Source> m_columns, m_rows;

    struct Row
    {
        i32 y = -1; // of the picture
        std::vector<u32> pixels;
    };
    Row m_wide[2]; // the last two, already as wide as the result
};

} // namespace plat
