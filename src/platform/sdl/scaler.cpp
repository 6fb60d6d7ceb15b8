/*
 * Works out once, when constructed, which one or two neighbouring pixels of the picture each
 * column and row of the result draws on, then paints rectangles from those tables. Draw goes down
 * the result and asks GetRow for picture rows already stretched sideways, which leaves it just the
 * mixing of two rows. Those rows are kept in m_wide, which each Draw changes, so one Scaler cannot
 * serve two threads at once.
 */
#include "platform/sdl/scaler.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace plat {

static constexpr u32 k_Whole = 256;

static u32 Mix(u32 first, u32 second, u32 secondShare)
{
    constexpr u32 k_RedAndBlue = 0xff00ff, k_Green = 0x00ff00;
    const u32 firstShare = k_Whole - secondShare;
    // Red and blue share one multiplication: the two shares add up to 256, so blue reaches at most
    // 255 * 256 = 65280 and stays below the bits of red.
    const u32 redAndBlue = (first & k_RedAndBlue) * firstShare + (second & k_RedAndBlue) * secondShare;
    const u32 green = (first & k_Green) * firstShare + (second & k_Green) * secondShare;
    return (redAndBlue >> 8 & k_RedAndBlue) | (green >> 8 & k_Green);
}

// Byte by byte, which the compiler turns into many at a time.
static void MixRows(const u32* first, const u32* second, u32 secondShare, u32* mixed, std::size_t width)
{
    const auto* a = reinterpret_cast<const u8*>(first);
    const auto* b = reinterpret_cast<const u8*>(second);
    auto* to = reinterpret_cast<u8*>(mixed);
    const auto shareOfB = static_cast<u16>(secondShare), shareOfA = static_cast<u16>(k_Whole - secondShare);
    for (std::size_t i = 0; i < width * sizeof(u32); ++i)
        to[i] = static_cast<u8>(static_cast<u16>(a[i] * shareOfA + b[i] * shareOfB) >> 8);
}

// In steps of which a pixel of the picture has scaledSize, and one of the result has size.
std::vector<Scaler::Source> Scaler::Divide(i32 size, i32 scaledSize)
{
    std::vector<Source> sources;
    for (i32 i = 0; i < scaledSize; ++i) {
        // From 2 to 3, the middle one covers steps 2 to 4 with an edge at 3: it has pixel 0 and
        // 256 * 1 / 2 = 128 of the next. The last one ends on the picture's own edge, so no share
        // points past the picture.
        const i32 begin = i * size, end = begin + size;
        const i32 pixel = begin / scaledSize, edge = (pixel + 1) * scaledSize;
        sources.push_back({ pixel, end > edge ? k_Whole * (end - edge) / size : 0 });
    }
    return sources;
}

Scaler::Scaler(i32 width, i32 height, i32 scaledWidth, i32 scaledHeight)
    : m_width(width)
    , m_height(height)
    , m_columns(Divide(width, scaledWidth))
    , m_rows(Divide(height, scaledHeight))
{
    for (Row& row : m_wide)
        row.pixels.resize(m_columns.size());
}

Rect Scaler::Scale(const Rect& part) const
{
    const auto scale = [](i32 begin, i32 end, i32 size, i32 scaledSize) {
        // Rounded outwards, to take in pixels mixed across the part's edges: from 2 to 3, the part
        // 1 to 2 becomes 1 to 3.
        return std::pair(begin * scaledSize / size, (end * scaledSize + size - 1) / size);
    };
    const auto [left, right] = scale(part.left, part.right, m_width, static_cast<i32>(m_columns.size()));
    const auto [top, bottom] = scale(part.top, part.bottom, m_height, static_cast<i32>(m_rows.size()));
    return { left, top, right, bottom };
}

// Rows come in order, and each is asked for several times.
const u32* Scaler::GetRow(i32 y, const Rect& scaledPart, const u8* picture, i32 pitch)
{
    // Neighbouring rows have different places, so fetching row + 1 leaves Draw's first pointer
    // intact.
    Row& row = m_wide[y % 2];
    if (std::exchange(row.y, y) != y) {
        const auto* from = reinterpret_cast<const u32*>(picture + std::ptrdiff_t { pitch } * y);
        for (i32 x = scaledPart.left; x < scaledPart.right; ++x) {
            const auto [pixel, nextShare] = m_columns[x];
            row.pixels[x] = nextShare == 0 ? from[pixel] : Mix(from[pixel], from[pixel + 1], nextShare);
        }
    }
    return row.pixels.data() + scaledPart.left;
}

void Scaler::Draw(const Rect& scaledPart, const u8* picture, i32 pitch, u8* scaled, i32 scaledPitch)
{
    // The kept rows hold just the columns of one part, and the picture may have changed since.
    m_wide[0].y = m_wide[1].y = -1;
    const std::size_t width = scaledPart.right - scaledPart.left;
    for (i32 y = scaledPart.top; y < scaledPart.bottom; ++y) {
        auto* to = reinterpret_cast<u32*>(scaled + std::ptrdiff_t { scaledPitch } * y) + scaledPart.left;
        const auto [row, nextShare] = m_rows[y];
        const u32* first = GetRow(row, scaledPart, picture, pitch);
        if (nextShare == 0)
            std::memcpy(to, first, width * sizeof(u32));
        else
            MixRows(first, GetRow(row + 1, scaledPart, picture, pitch), nextShare, to, width);
    }
}

} // namespace plat
