/*
 * Keeps pixels in memory or on the visible screen and hands out locks on rectangles of them. A
 * lock fills one of the surface's slots; a mutex guards the slots of all surfaces, and a thread
 * that finds its rectangle taken sleeps until something is unlocked. On the visible screen a
 * thread's first lock also locks the screen, and its last unlock passes on the rectangles written
 * meanwhile. A successful Lock therefore needs an Unlock with the same pointer on the same thread.
 */
#include "media/pixels/surface.h"

#include "core/base/rect.h"

#include <algorithm>
#include <condition_variable>
#include <limits>
#include <mutex>
#include <utility>

// Guards the locks of all surfaces, never while pixels are touched.
static std::mutex g_SurfaceLock;
// Shared by all surfaces too, so a thread may wake for a lock that was freed elsewhere and has to
// look again.
static std::condition_variable g_SurfaceFreed;

ozu_Surface::ozu_Surface(i32* result, u32 width, u32 height, u32 bitsPerPixel, i32 pitch, void* buffer)
    : m_nWidth(width)
    , m_nHeight(height)
    , m_nBitsPerPixel(bitsPerPixel)
    , m_nFormat(bitsPerPixel == 16 ? PixelFormat::Rgb555 : PixelFormat::None)
    , m_pBits(static_cast<u8*>(buffer))
{
    *result = result::k_NoMemory;

    constexpr u64 k_MaxSize = std::numeric_limits<i32>::max();
    const u64 rowBytes = u64 { width } * GetBytesPerPixel();
    // The pitch may be negative, so its absolute value counts for the size. Without one, 3 pixels
    // of 16 bits take 6 bytes and get 8.
    const u64 rowPitch = pitch != 0 ? static_cast<u64>(std::abs(i64 { pitch })) : (rowBytes + 3) / 4 * 4;
    if (width > k_MaxSize || height > k_MaxSize || rowPitch > k_MaxSize || rowPitch * height > k_MaxSize) {
        // Drops a caller's buffer as well, so that a later Lock fails instead of reaching pixels
        // with no valid pitch.
        m_pBits = nullptr;
        return;
    }
    m_nPitch = pitch != 0 ? pitch : static_cast<i32>(rowPitch);

    if (m_pBits == nullptr) {
        m_own.reset(new (k_Alignment, std::nothrow) u8[rowPitch * height] {});
        m_pBits = m_own.get();
    }
    if (m_pBits != nullptr)
        *result = result::k_Ok;
}

ozu_Surface::~ozu_Surface() = default;

u8* ozu_Surface::GetLockedBits() const
{
    const std::scoped_lock lock(g_SurfaceLock);
    for (const SurfaceLockEntry& entry : m_locks) {
        if (entry.pixels != nullptr && entry.thread == std::this_thread::get_id())
            return m_pBits;
    }
    return nullptr;
}

u32 ozu_Surface::SetColourKey(u32 packed)
{
    return std::exchange(m_nColourKey, packed);
}

i32 ozu_Surface::SetChromaKey(u8 red, u8 green, u8 blue)
{
    const std::optional<u32> key = PackColour(red, green, blue);
    return key ? static_cast<i32>(SetColourKey(*key)) : result::k_Failed;
}

ozu_Surface* ozu_Surface::SetAlphaSurface(ozu_Surface* alpha)
{
    return std::exchange(m_pAlphaSurface, alpha);
}

std::optional<u32> ozu_Surface::PackColour(u32 red, u32 green, u32 blue) const
{
    switch (GetBytesPerPixel()) {
    case 1: return m_nFormat == PixelFormat::Rgb332 ? PackPixel(m_nFormat, red, green, blue) : red & 0xFF;
    case 2:
        if (m_nFormat != PixelFormat::Rgb555 && m_nFormat != PixelFormat::Rgb565)
            return std::nullopt;
        return PackPixel(m_nFormat, red, green, blue);
    case 3: return (red & 0xFF) | (green & 0xFF) << 8 | (blue & 0xFF) << 16;
    default: return std::nullopt;
    }
}

i32 ozu_Surface::Lock(const RECT* rect, u8** pixels)
{
    if (pixels == nullptr)
        return result::k_Failed;
    *pixels = nullptr;
    // From here on a failure leaves null in the caller's pointer. SurfaceRows relies on that: its
    // destructor unlocks whatever is not null.
    if (m_pBits == nullptr)
        return k_LockFailed;

    const RECT whole { 0, 0, static_cast<i32>(m_nWidth), static_cast<i32>(m_nHeight) };
    const RECT area = rect != nullptr ? *rect : whole;
    if (area.left < 0 || area.top < 0 || area.right > whole.right || area.bottom > whole.bottom
        || area.left > area.right || area.top > area.bottom)
        return result::k_OutOfRange;

    std::unique_lock lock(g_SurfaceLock);
    for (;;) {
        SurfaceLockEntry* free = nullptr;
        std::size_t own = 0;
        bool overlaps = false;
        for (SurfaceLockEntry& entry : m_locks) {
            if (entry.pixels == nullptr) {
                free = &entry;
                continue;
            }
            const bool mine = entry.thread == std::this_thread::get_id();
            own += mine;
            if (ozu_Rect::Overlap(area, entry.rect)) {
                // Waiting would never end, as this thread would be waiting for itself. The same
                // holds below when it has all the slots.
                if (mine)
                    return k_Busy;
                overlaps = true;
            }
        }
        if (free != nullptr && !overlaps) {
            *pixels
                = m_pBits + std::ptrdiff_t { area.top } * m_nPitch + area.left * static_cast<i32>(GetBytesPerPixel());
            *free = { *pixels, area, std::this_thread::get_id() };
            return result::k_Ok;
        }
        if (own == m_locks.size())
            return k_NoLockLeft;
        g_SurfaceFreed.wait(lock);
    }
}

void ozu_Surface::MarkWritten(const RECT& rect)
{
    const std::scoped_lock lock(g_SurfaceLock); // two threads may write on one surface
    ozu_Rect::Union(&m_writtenArea, &m_writtenArea, &rect);
}

i32 ozu_Surface::Unlock(u8* pixels, const RECT*)
{
    if (pixels == nullptr)
        return result::k_Missing;

    {
        const std::scoped_lock lock(g_SurfaceLock);
        const auto entry = std::ranges::find(m_locks, pixels, &SurfaceLockEntry::pixels);
        if (entry == m_locks.end())
            return result::k_Ok;
        *entry = {};
    }
    // Wakes all, since the sleepers want different rectangles and surfaces: a single one woken
    // might have to go on waiting while another could proceed.
    g_SurfaceFreed.notify_all();
    return result::k_Ok;
}

ozu_DirectSurface::ozu_DirectSurface(i32* result, u32 width, u32 height, u32 bitsPerPixel)
    : ozu_Surface(result, width, height, bitsPerPixel)
{
    // Replaces the 5-5-5 that the base constructor chose. The screen's layout is read once, here.
    if (bitsPerPixel == 16)
        m_nFormat = GetScreenFormat();
}

// The address and the layout of the screen's pixels stay the same while it lives.
static plat::Pixels Describe(plat::Screen* screen)
{
    if (screen == nullptr)
        return {};
    const plat::Pixels pixels = screen->Lock();
    screen->Unlock({});
    return pixels;
}

// The private constructor takes a reference, so std::move does not empty the pointer yet and
// Describe can read the screen whichever argument is evaluated first. Ownership passes when
// m_screen is initialised.
ozu_DirectSurface::ozu_DirectSurface(i32* result, std::unique_ptr<plat::Screen> screen)
    : ozu_DirectSurface(result, std::move(screen), Describe(screen.get()))
{ }

ozu_DirectSurface::ozu_DirectSurface(i32* result, std::unique_ptr<plat::Screen>&& screen, const plat::Pixels& pixels)
    : ozu_Surface(result, pixels.width, pixels.height, 16, pixels.pitch, pixels.bits)
    , m_screen(std::move(screen))
{
    m_nFormat = pixels.green6 ? PixelFormat::Rgb565 : PixelFormat::Rgb555;
    // Given no buffer, the base constructor allocates one and may report success, but that memory
    // is not the screen.
    if (pixels.bits == nullptr)
        *result = k_LockFailed;
}

ozu_DirectSurface::~ozu_DirectSurface() = default;

i32 ozu_DirectSurface::Lock(const RECT* rect, u8** pixels)
{
    if (m_screen == nullptr) {
        if (rect != nullptr)
            ozu_Surface::MarkWritten(*rect);
        return ozu_Surface::Lock(rect, pixels);
    }

    const bool outermost = GetLockedBits() == nullptr;
    // The screen comes before the slot. The other way round, a thread could hold a slot and wait
    // for the screen while the screen's holder waits for that slot.
    if (outermost)
        m_screen->Lock();
    const i32 result = ozu_Surface::Lock(rect, pixels);
    if (result == result::k_Ok && rect != nullptr)
        m_written.push_back(*rect);
    // A failed inner lock leaves the screen locked, as the thread's outer lock still needs it.
    if (result != result::k_Ok && outermost)
        m_screen->Unlock({});
    return result;
}

i32 ozu_DirectSurface::Unlock(u8* pixels, const RECT* rect)
{
    // Asked before the release, because afterwards a thread that gave up its last lock looks like
    // one that never had any. With two locks held, the first Unlock leaves the screen locked and
    // the second frees it.
    const bool held = m_screen != nullptr && GetLockedBits() != nullptr;
    const i32 result = ozu_Surface::Unlock(pixels, rect);
    if (held && GetLockedBits() == nullptr) {
        // Taken out first: the next thread writes its own as soon as the screen is free.
        const std::vector<RECT> written = std::exchange(m_written, {});
        m_screen->Unlock(written);
    }
    return result;
}

void ozu_DirectSurface::MarkWritten(const RECT& rect)
{
    // On the screen, a call from a thread without a lock has no effect: the list belongs to the
    // thread that has the screen locked.
    if (m_screen == nullptr)
        ozu_Surface::MarkWritten(rect);
    else if (GetLockedBits() != nullptr)
        m_written.push_back(rect);
}
