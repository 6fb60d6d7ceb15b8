// The pictures of the gallery: plates with an edge and, for what is on or off, a lamp.
#include "controls/gallery/gallery.h"

#include <cstdlib>

namespace {

// One picture, as data for GetColour: a one-pixel edge, a face that shades from top to bottom and
// perhaps a lamp. Entries that leave out the lamp get 0.
struct Plate
{
    const char* name;
    u32 width, height;
    u32 top, bottom, edge; // 0xRRGGBB; the face runs from top to bottom
    u32 lamp = 0;          // 0: none
};

constexpr u32 k_Panel = 0x262D34;
constexpr u32 k_Edge = 0x55626E;
constexpr u32 k_Glow = 0xE8A33D; // under the pointer, or with the focus
constexpr u32 k_Dark = 0x161B20;
constexpr u32 k_Green = 0x58D68D;
constexpr u32 k_Red = 0xE8603C;

// An unlit lamp has a dark colour of its own, as in switch0.tga, because 0 would leave out the
// lamp altogether.
constexpr Plate k_Plates[] = {
    { "backdrop.tga", 640, 480, 0x181C20, 0x181C20, 0x181C20 },
    { "panel.tga", 290, 176, k_Panel, k_Panel, 0x39434C },
    { "line.tga", 592, 28, k_Dark, k_Dark, 0x39434C },
    { "tip.tga", 180, 22, 0xF3E3BC, 0xE3CE9A, 0x7A6434 },
    { "page.tga", 592, 136, k_Panel, k_Panel, 0x39434C },

    { "button.tga", 124, 28, 0x4B5864, 0x35404A, k_Edge },
    { "button_active.tga", 124, 28, 0x5F6F7E, 0x44525F, k_Glow },
    { "button_focus.tga", 124, 28, 0x4B5864, 0x35404A, k_Glow },
    { "button_down.tga", 124, 28, 0x7A5522, 0x9A6C2C, k_Glow },
    { "button_off.tga", 124, 28, 0x2B3239, 0x2B3239, 0x39434C },

    { "switch0.tga", 124, 26, 0x323B44, 0x2B333B, 0x45505A, 0x151A1E },
    { "switch0_active.tga", 124, 26, 0x43505C, 0x38434D, k_Glow, 0x151A1E },
    { "switch1.tga", 124, 26, 0x323B44, 0x2B333B, 0x45505A, k_Green },
    { "switch1_active.tga", 124, 26, 0x43505C, 0x38434D, k_Glow, k_Green },
    { "switch2.tga", 124, 26, 0x323B44, 0x2B333B, 0x45505A, k_Red },
    { "switch2_active.tga", 124, 26, 0x43505C, 0x38434D, k_Glow, k_Red },

    { "tab0.tga", 178, 24, 0x1D2328, 0x1D2328, 0x39434C },
    { "tab0_active.tga", 178, 24, 0x38434D, 0x2B333B, k_Glow },
    { "tab1.tga", 178, 24, 0x4B5864, k_Panel, k_Edge },

    { "track.tga", 100, 16, k_Dark, k_Dark, k_Dark },
    { "field_focus.tga", 100, 16, 0x0C1013, 0x0C1013, 0x0C1013 },
    { "thumb.tga", 20, 16, 0x6F8091, 0x52616F, 0x8A9BAA },
    { "thumb_active.tga", 20, 16, 0x8497A8, 0x62727F, k_Glow },
    { "thumb_wide.tga", 80, 16, 0x6F8091, 0x52616F, 0x8A9BAA },
    { "thumb_wide_active.tga", 80, 16, 0x8497A8, 0x62727F, k_Glow },
    { "thumb_tall.tga", 16, 40, 0x6F8091, 0x52616F, 0x8A9BAA },
    { "thumb_tall_active.tga", 16, 40, 0x8497A8, 0x62727F, k_Glow },
    { "sheet.tga", 242, 120, 0x4F5D6B, 0x4F5D6B, k_Edge },
    { "selected.tga", 242, 20, 0x7A5522, 0x5C4019, k_Glow },
    { "column.tga", 60, 18, 0x4B5864, 0x35404A, k_Edge },
    { "column_active.tga", 60, 18, 0x5F6F7E, 0x44525F, k_Glow },
    { "column_sorted.tga", 60, 18, 0x35404A, 0x4B5864, k_Glow },
    { "face.tga", 180, 20, k_Dark, k_Dark, k_Edge },
    { "face_active.tga", 180, 20, 0x20272D, 0x20272D, k_Glow },
    { "bar.tga", 258, 16, k_Green, 0x1E7F4A, 0x8CE8B0 },
};

// The buttons of scroll bars: arrow_up.tga, arrow_up_active.tga, arrow_up_down.tga and so on.
constexpr u32 k_ArrowSize = 16;
// One of dx and dy is 0 and the other 1 or -1, which IsInArrow relies on. Rows count downwards, so
// up is -1.
constexpr struct
{
    const char* name;
    i32 dx, dy; // where it points
} k_Arrows[] = { { "up", 0, -1 }, { "down", 0, 1 }, { "left", -1, 0 }, { "right", 1, 0 } };
// The names here are only the endings for the states of a button. PaintPictures puts the direction
// before them.
constexpr Plate k_ArrowPlates[] = {
    { "", k_ArrowSize, k_ArrowSize, 0x4B5864, 0x35404A, k_Edge },
    { "_active", k_ArrowSize, k_ArrowSize, 0x5F6F7E, 0x44525F, k_Glow },
    { "_down", k_ArrowSize, k_ArrowSize, 0x7A5522, 0x9A6C2C, k_Glow },
};

// Blends each of the three colour bytes by itself, so that none carries into the next. Part must
// not be above whole, or the unsigned subtraction wraps, and whole must not be 0. Row 14 of 28
// between 0x4B5864 and 0x35404A gives 0x404C57; its lowest byte is (100 * 14 + 74 * 14) / 28 = 87.
u32 Mix(u32 from, u32 to, u32 part, u32 whole)
{
    u32 mixed = 0;
    for (u32 shift = 0; shift < 24; shift += 8)
        mixed |= ((from >> shift & 0xFF) * (whole - part) + (to >> shift & 0xFF) * part) / whole << shift;
    return mixed;
}

// The edge wins over the lamp and the lamp over the face. As the last row belongs to the edge, the
// face stops just short of the bottom colour.
u32 GetColour(const Plate& plate, i32 x, i32 y)
{
    const i32 right = static_cast<i32>(plate.width) - 1;
    const i32 bottom = static_cast<i32>(plate.height) - 1;
    if (x == 0 || y == 0 || x == right || y == bottom)
        return plate.edge;
    const i32 dx = x - 13;
    const i32 dy = y - bottom / 2;
    // A disc around column 13 in the middle of the height, reaching four pixels each way. On a
    // switch 26 pixels high it covers columns 9 to 17 and rows 8 to 16.
    if (plate.lamp != 0 && dx * dx + dy * dy <= 20)
        return plate.lamp;
    return Mix(plate.top, plate.bottom, static_cast<u32>(y), plate.height);
}

bool IsInArrow(i32 dx, i32 dy, i32 x, i32 y)
{
    // From the middle of the button, in half pixels: along the arrow and across it.
    const i32 fromX = 2 * x + 1 - static_cast<i32>(k_ArrowSize);
    // Half pixels make the offsets odd, from -15 to 15. The middle lies between pixels 7 and 8,
    // and so both halves of the arrow come out alike.
    const i32 fromY = 2 * y + 1 - static_cast<i32>(k_ArrowSize);
    const i32 along = dx * fromX + dy * fromY;
    // With one of dx and dy at 0, this picks the axis that the arrow does not point along. A
    // slanted direction would not work.
    const i32 across = std::abs(dy * fromX + dx * fromY);
    // For "up" this gives rows 6 to 9, which are 2, 4, 6 and 8 pixels wide, with the tip at
    // columns 7 and 8. The limits are fixed numbers that do not grow with k_ArrowSize.
    return along >= -3 && along + across <= 5;
}

} // namespace

void GalleryTest::PaintPictures()
{
    for (const Plate& plate : k_Plates) {
        WritePicture(plate.name, plate.width, plate.height,
            [&](u32 x, u32 y) { return 0xFF000000 | GetColour(plate, static_cast<i32>(x), static_cast<i32>(y)); });
    }
    for (const auto& [name, dx, dy] : k_Arrows) {
        for (const Plate& plate : k_ArrowPlates) {
            // Structured bindings can be captured by name only since C++20, so dx and dy are
            // copied into the lambda under their own names.
            WritePicture(std::string("arrow_") + name + plate.name + ".tga", plate.width, plate.height,
                [&, dx = dx, dy = dy](u32 column, u32 row) {
                    const i32 x = static_cast<i32>(column);
                    const i32 y = static_cast<i32>(row);
                    // The arrow is tested first because it lies on top of the plate. The colours
                    // of the tables have nothing in their highest byte, so it is filled in here.
                    return 0xFF000000 | (IsInArrow(dx, dy, x, y) ? 0xE6ECF0 : GetColour(plate, x, y));
                });
        }
    }
}
