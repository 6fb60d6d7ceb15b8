/*
 * Stands in for a display by keeping in memory what a player would see. The program draws into the
 * memory of a HeadlessScreen between Lock and Unlock, and Unlock copies just the reported
 * rectangles into the Picture, noting a checksum of each in the journal. What was drawn but not
 * reported therefore never shows in the Picture. The Picture belongs to the display and has its
 * own mutex, so it can be read while a screen is open and after it has closed.
 */
#include "platform/headless/headless_display.h"

#include "platform/headless/png.h"

#include <zlib.h>

#include <algorithm>

namespace plat {

u32 Picture::GetWidth() const
{
    std::lock_guard lock(m_mutex);
    return m_width;
}

u32 Picture::GetHeight() const
{
    std::lock_guard lock(m_mutex);
    return m_height;
}

u16 Picture::GetPixel(i32 x, i32 y) const
{
    std::lock_guard lock(m_mutex);
    const bool inside = x >= 0 && y >= 0 && static_cast<u32>(x) < m_width && static_cast<u32>(y) < m_height;
    return inside ? m_pixels[static_cast<u32>(y) * m_width + static_cast<u32>(x)] : 0;
}

static u32 ToColor(u16 pixel, bool green6)
{
    // Shifts bind tighter than the mask, so each part is moved down first and then cut out. Every
    // part is stretched to 0..255: with green6, 0xF800 has red 31, which becomes 255, and the
    // colour is 0xFF0000.
    const u32 red = pixel >> (green6 ? 11 : 10) & 31, blue = pixel & 31;
    const u32 green = green6 ? pixel >> 5 & 63 : pixel >> 5 & 31;
    return red * 255 / 31 << 16 | green * 255 / (green6 ? 63 : 31) << 8 | blue * 255 / 31;
}

u32 Picture::GetColor(i32 x, i32 y) const
{
    return ToColor(GetPixel(x, y), m_green6);
}

bool Picture::Save(const std::string& hostPath) const
{
    std::lock_guard lock(m_mutex);
    std::vector<u8> rgb;
    rgb.reserve(m_pixels.size() * 3);
    for (const u16 pixel : m_pixels) {
        // GetColor would lock m_mutex a second time, which a plain std::mutex does not allow.
        const u32 color = ToColor(pixel, m_green6);
        for (int shift = 16; shift >= 0; shift -= 8)
            rgb.push_back(static_cast<u8>(color >> shift));
    }
    return SavePng(hostPath, m_width, m_height, rgb);
}

u64 Picture::GetUpdates() const
{
    std::lock_guard lock(m_mutex);
    return m_updates;
}

u64 Picture::GetCopied() const
{
    std::lock_guard lock(m_mutex);
    return m_copied;
}

void Picture::Begin(const Mode& mode, bool green6)
{
    std::lock_guard lock(m_mutex);
    m_width = mode.width;
    m_height = mode.height;
    m_green6 = green6;
    m_pixels.assign(std::size_t { m_width } * m_height, 0);
}

u32 Picture::Copy(const Pixels& source, Rect rect)
{
    // Clipped to the source, so rectangles that reach over the edge are fine. One that is empty or
    // turned around gives 0 and is not counted as an update.
    rect.left = std::max(rect.left, 0);
    rect.top = std::max(rect.top, 0);
    rect.right = std::min(rect.right, static_cast<i32>(source.width));
    rect.bottom = std::min(rect.bottom, static_cast<i32>(source.height));
    if (rect.left >= rect.right || rect.top >= rect.bottom)
        return 0;

    std::lock_guard lock(m_mutex);
    const u32 columns = static_cast<u32>(rect.right - rect.left);
    uLong sum = 0;
    for (i32 y = rect.top; y < rect.bottom; y++) {
        // The source steps by its pitch in bytes, the picture by its width in pixels. At 640 wide
        // the pitch is 1312, so x 5 in row 2 is byte 2634 of the source and pixel 1285 of the
        // picture.
        const u8* row = source.bits + std::ptrdiff_t { y } * source.pitch + rect.left * 2;
        u16* to = &m_pixels[static_cast<u32>(y) * m_width + static_cast<u32>(rect.left)];
        std::copy_n(row, columns * 2, reinterpret_cast<u8*>(to));
        // The sum runs on from row to row and leaves out the gap between rows.
        sum = adler32(sum, row, columns * 2);
    }
    m_updates++;
    m_copied += u64 { columns } * static_cast<u32>(rect.bottom - rect.top);
    return static_cast<u32>(sum);
}

class HeadlessScreen : public Screen
{
public:
    // The pitch in m_pixels gives the size of m_memory, so m_pixels must stay declared first. Its
    // bits can be set only once the memory exists.
    HeadlessScreen(Journal& journal, Picture& picture, const Mode& mode, bool green6)
        : m_journal(journal)
        , m_picture(picture)
        , m_pixels { nullptr, static_cast<i32>(mode.width * 2 + k_Gap), mode.width, mode.height, green6 }
        , m_memory(static_cast<std::size_t>(m_pixels.pitch) * mode.height)
    {
        m_pixels.bits = m_memory.data();
        m_picture.Begin(mode, green6);
    }

    Pixels Lock() override
    {
        // Stays locked until Unlock, which has to come from the same thread. Being recursive, it
        // lets that thread lock again in between.
        m_mutex.lock();
        m_journal.CountScreenLocks(1);
        return m_pixels;
    }

    void Unlock(std::span<const Rect> changed) override
    {
        for (const Rect& rect : changed) {
            // Copied while the screen is still locked, so no other thread that locks it can draw
            // into the rectangle meanwhile. The journal gets the rectangle as reported, not as
            // clipped.
            const u32 sum = m_picture.Copy(m_pixels, rect);
            m_journal.Note("picture %d,%d,%d,%d %08x", rect.left, rect.top, rect.right, rect.bottom, sum);
        }
        m_journal.CountScreenLocks(-1);
        m_mutex.unlock();
    }

private:
    // Rows do not follow each other closely on every machine; who forgets the pitch shall see it here.
    static constexpr u32 k_Gap = 32;

    Journal& m_journal;
    Picture& m_picture;
    std::recursive_mutex m_mutex;
    Pixels m_pixels;
    std::vector<u8> m_memory;
};

HeadlessDisplay::HeadlessDisplay(Journal& journal, Options options)
    : m_journal(journal)
    , m_options(std::move(options))
{ }

std::unique_ptr<Screen> HeadlessDisplay::Open(WindowId window, const Mode& mode, bool exclusive)
{
    // Only 16 bits are accepted, since the Picture stores its pixels as u16. A refusal leaves the
    // journal and the last picture as they were.
    if (m_options.refuses || window == 0 || mode.depth != 16 || mode.width == 0 || mode.height == 0)
        return nullptr;
    m_journal.Note("display %ux%u%s", mode.width, mode.height, exclusive ? " exclusive" : "");
    return std::make_unique<HeadlessScreen>(m_journal, m_picture, mode, m_options.green6);
}

} // namespace plat
