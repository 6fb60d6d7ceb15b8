/*
 * Tests how surfaces hand out their pixels under locks, how the visible one passes its changes on
 * to the screen, and how colours and pictures are packed into 16 bits. FakeScreen is a screen in
 * memory: a surface locks it, writes through the pixels it returns and unlocks it with the changed
 * rectangles, which the tests then read. Locks are judged by thread: an overlap within one thread
 * is refused, while one between threads waits. Two fixtures choose the width of green on the
 * screen, on which packed values depend.
 */
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "support/ui_test.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

namespace {

// The visible picture, and what it was told about.
struct FakeScreen : plat::Screen
{
    explicit FakeScreen(bool green6)
        : pixels { reinterpret_cast<u8*>(memory.data()), k_Width * 2, k_Width, k_Height, green6 }
    { }

    plat::Pixels Lock() override
    {
        // The mutex stays held until Unlock and is not recursive, so nested locks of the visible
        // surface must reach the screen only once.
        lock.lock();
        return pixels;
    }
    void Unlock(std::span<const plat::Rect> changed) override
    {
        // Replaces the previous list, so a test sees only what the latest unlock reported.
        shown.assign(changed.begin(), changed.end());
        ++unlocks;
        lock.unlock();
    }

    static constexpr u32 k_Width = 40, k_Height = 30;
    std::array<u16, k_Width * k_Height> memory {};
    plat::Pixels pixels;
    std::mutex lock;
    std::vector<plat::Rect> shown;
    i32 unlocks = 0;
};

class PixelsTest : public testing::Test
{
protected:
    // The surface below owns the screen; this pointer only lets tests look into it. The order of
    // the members matters, since the surface takes the screen and the address of result when it is
    // built.
    FakeScreen* screen = new FakeScreen(true);
    i32 result = -1;
    ozu_DirectSurface visible { &result, std::unique_ptr<plat::Screen>(screen) };
    ozu_Blitter blitter;
};

using PixelsThreadsTest = PixelsTest;

class NarrowScreenTest : public UiTest
{
protected:
    NarrowScreenTest()
        : UiTest({ .display = { .green6 = false } })
    { }
};

} // namespace

TEST_F(PixelsTest, AMemorySurfaceStartsBlackWithRowsOfFourBytes)
{
    // Three pixels take 6 bytes, rounded up to 8; five such rows make the 40 bytes checked below.
    ozu_Surface surface(&result, 3, 5, 16);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(surface.GetPitch(), 8);
    EXPECT_EQ(surface.GetFormat(), PixelFormat::Rgb555);
    EXPECT_THAT(std::vector<u8>(surface.GetBits(), surface.GetBits() + 40), testing::Each(0));

    // A row takes 2^20 bytes and there are 2^19 rows: 2^39 bytes in all, which would wrap to 0 in
    // 32 bits.
    ozu_Surface huge(&result, 0x80000, 0x80000, 16);
    EXPECT_EQ(result, result::k_NoMemory);
    EXPECT_FALSE(huge.HasPixels());
    u8* pixels = nullptr;
    EXPECT_EQ(huge.Lock(nullptr, &pixels), ozu_Surface::k_LockFailed);
}

TEST_F(PixelsTest, LocksOfOneThreadNeverOverlap)
{
    // Rows are 640 pixels apart but only 600 wide, so addresses must follow the pitch: row 3,
    // column 2 is byte 3 * 1280 + 4.
    std::array<u16, 640 * 20> buffer {};
    ozu_Surface surface(&result, 600, 20, 16, 1280, buffer.data());
    const auto lock = [&](RECT rect, u8** pixels) { return surface.Lock(&rect, pixels); };

    std::array<u8*, 5> pixels {};
    EXPECT_EQ(surface.GetLockedBits(), nullptr);
    EXPECT_EQ(lock({ 2, 3, 10, 10 }, &pixels[0]), 0);
    EXPECT_EQ(pixels[0], surface.GetBits() + 3 * 1280 + 4);
    EXPECT_EQ(surface.GetLockedBits(), surface.GetBits());
    EXPECT_EQ(lock({ 10, 3, 20, 10 }, &pixels[1]), 0) << "sharing an edge";
    EXPECT_EQ(lock({ 5, 5, 15, 15 }, &pixels[4]), ozu_Surface::k_Busy);
    EXPECT_EQ(pixels[4], nullptr);
    EXPECT_EQ(lock({ 590, 0, 601, 1 }, &pixels[4]), result::k_OutOfRange);
    EXPECT_EQ(lock({ 0, 10, 5, 15 }, &pixels[2]), 0);
    EXPECT_EQ(lock({ 0, 15, 5, 20 }, &pixels[3]), 0);
    // Overlaps nothing, but four locks are already held, which is the limit.
    EXPECT_EQ(lock({ 30, 0, 35, 5 }, &pixels[4]), ozu_Surface::k_NoLockLeft);

    EXPECT_EQ(surface.Unlock(nullptr, nullptr), result::k_Missing);
    // Given back out of order; the surface counts as locked until the last one is gone.
    for (const i32 i : { 1, 0, 3, 2 }) {
        EXPECT_NE(surface.GetLockedBits(), nullptr);
        EXPECT_EQ(surface.Unlock(pixels[static_cast<std::size_t>(i)], nullptr), 0);
    }
    EXPECT_EQ(surface.GetLockedBits(), nullptr);
}

TEST_F(PixelsTest, KeysArePackedLikePixels)
{
    ozu_Surface narrow(&result, 1, 1, 16);
    EXPECT_EQ(narrow.SetChromaKey(255, 0, 255), 0);
    EXPECT_EQ(narrow.GetColourKey(), 0x7C1Fu);
    EXPECT_EQ(visible.SetChromaKey(255, 0, 255), 0);
    // Setting a key returns the one before it, here full red and blue. The new key is white with
    // the lowest bit of green clear.
    EXPECT_EQ(visible.SetChromaKey(255, 255, 255), 0xF81F);
    EXPECT_EQ(visible.GetColourKey(), 0xFFDFu);

    ozu_Surface odd(&result, 1, 1, 32);
    EXPECT_EQ(odd.SetChromaKey(1, 2, 3), -1);
}

TEST_F(PixelsTest, TheScreenShowsWhatWasWrittenWhenTheOutermostLockEnds)
{
    EXPECT_EQ(result, 0);
    EXPECT_EQ(visible.GetFormat(), PixelFormat::Rgb565);
    EXPECT_EQ(visible.GetWidth(), FakeScreen::k_Width);

    const RECT one { 1, 2, 3, 4 }, two { 30, 20, 50, 50 };
    EXPECT_EQ(blitter.Fill(&visible, &one, 0xFFFFFF, 0), 0);
    EXPECT_EQ(screen->memory[2 * FakeScreen::k_Width + 1], 0xFFDF);
    EXPECT_THAT(screen->shown, testing::ElementsAre(one));

    // A lock of the whole screen spans an act of several steps.
    const i32 before = screen->unlocks;
    u8* pixels = nullptr;
    ASSERT_EQ(visible.Lock(nullptr, &pixels), 0);
    // The caller's own lock of the whole screen covers these fills, although a plain second lock
    // is refused as busy.
    blitter.Fill(&visible, &one, 0, 0);
    blitter.Fill(&visible, &two, 0, 0);
    EXPECT_EQ(visible.Lock(&one, &pixels), ozu_Surface::k_Busy);
    EXPECT_EQ(screen->unlocks, before);
    // The refused lock was given the same variable, so the address is taken from the screen
    // itself.
    visible.Unlock(screen->pixels.bits, nullptr);
    EXPECT_EQ(screen->unlocks, before + 1);
    // One unlock reports both rectangles, the second cut to the 40 by 30 screen.
    EXPECT_THAT(screen->shown, testing::ElementsAre(one, RECT { 30, 20, 40, 30 }));

    // A refused lock leaves the screen free, and an act without changes shows nothing.
    EXPECT_EQ(visible.Lock(&two, &pixels), result::k_OutOfRange);
    // This can only succeed if the refused lock has let go of the screen's mutex.
    ASSERT_EQ(visible.Lock(nullptr, &pixels), 0);
    visible.Unlock(pixels, nullptr);
    EXPECT_THAT(screen->shown, testing::IsEmpty());
}

TEST_F(PixelsTest, ANarrowScreenSaysSo)
{
    ozu_DirectSurface narrow(&result, std::make_unique<FakeScreen>(false));
    EXPECT_EQ(result, 0);
    EXPECT_EQ(narrow.GetFormat(), PixelFormat::Rgb555);

    ozu_DirectSurface none(&result, nullptr);
    EXPECT_NE(result, 0);
}

TEST_F(PixelsTest, PicturesBecomePixelsOfTheScreen)
{
    EXPECT_EQ(PackPixel(PixelFormat::Rgb555, 255, 255, 255), 0x7FFF);
    // 0xF8 gives 31, 0x20 gives 4 and 0x10 gives 2: 31 << 10 | 4 << 5 | 2 is 0x7C82.
    EXPECT_EQ(PackPixel(PixelFormat::Rgb555, 0xF8, 0x20, 0x10), 0x7C82);
    EXPECT_EQ(RgbToScreenPixel(255, 255, 255), 0xFFDF);
    EXPECT_EQ(RgbToScreenPixel(7, 7, 7), 0);

    // Two rows of two pixels with a gap, bottom row first.
    const u8 rgb[] = { 0, 0, 255, 0, 255, 0, 99, 255, 0, 0, 8, 8, 8, 99 };
    const u8 indices[] = { 1, 2, 99, 3, 4, 99 };
    std::array<u8, 1024> table {};
    std::copy_n(rgb, 3, &table[4]);
    std::copy_n(rgb + 3, 3, &table[8]);
    std::copy_n(rgb + 7, 3, &table[12]);
    std::copy_n(rgb + 10, 3, &table[16]);

    for (const bool indexed : { false, true }) {
        ozu_Surface surface(&result, 2, 2, 16);
        // Starts at the last stored row and steps back by a negative pitch, so blue and grey come
        // out first. The values follow the 565 layout of the screen, although a memory surface
        // reports Rgb555.
        EXPECT_EQ(indexed ? ConvertIndexed8ToSurface(&surface, indices + 3, 2, 2, -3, table)
                          : ConvertRgb24ToSurface(&surface, rgb + 7, 2, 2, -7),
            0);
        const auto* pixels = reinterpret_cast<const u16*>(surface.GetBits());
        EXPECT_THAT(std::vector(pixels, pixels + 4), testing::ElementsAre(0x001F, 0x0841, 0xF800, 0x07C0));
    }

    ozu_Surface eight(&result, 2, 2, 8);
    EXPECT_EQ(ConvertRgb24ToSurface(&eight, rgb, 2, 2, 7), 4);
    ozu_Surface small(&result, 1, 1, 16);
    EXPECT_EQ(ConvertRgb24ToSurface(&small, rgb, 2, 2, 7), 0) << "what does not fit is left out";

    const RECT part { 0, 0, 1, 1 };
    u8* pixels = nullptr;
    ASSERT_EQ(visible.Lock(&part, &pixels), 0);
    EXPECT_EQ(ConvertRgb24ToSurface(&visible, rgb, 2, 2, 7), 0) << "under the caller's lock";
    EXPECT_EQ(screen->memory[0], 0xF800);
    visible.Unlock(pixels, nullptr);
}

// Pictures are loaded while the shell is in the background, too.
TEST_F(NarrowScreenTest, ColoursFollowTheLastScreen)
{
    m_ui.SetFullScreen(true);
    for (const bool lost : { false, true }) {
        if (lost)
            m_ui.Deactivate();
        // Deactivating takes the screen surface away, but packing keeps the layout which that
        // screen had.
        EXPECT_EQ(m_ui.GetScreenSurface() == nullptr, lost);
        EXPECT_EQ(RgbToScreenPixel(255, 255, 255), 0x7FFF);

        i32 result = -1;
        ozu_DirectSurface surface(&result, 1, 1, 16);
        EXPECT_EQ(surface.GetFormat(), PixelFormat::Rgb555);
        const u8 red[] = { 0, 0, 255 };
        EXPECT_EQ(ConvertRgb24ToSurface(&surface, red, 1, 1, 3), 0);
        EXPECT_EQ(*reinterpret_cast<const u16*>(surface.GetBits()), 0x7C00);
    }
}

// Each thread reads a counter, waits a moment and writes it back, in the picture itself: a lost step shows.
TEST_F(PixelsThreadsTest, OverlappingLocksWaitForOneAnother)
{
    ozu_Surface memory(&result, 40, 30, 16);
    for (ozu_Surface* surface : { &memory, static_cast<ozu_Surface*>(&visible) }) {
        constexpr i32 k_Rounds = 2000;
        const auto count = [surface](RECT rect, i32 offset) {
            for (i32 i = 0; i < k_Rounds; ++i) {
                u8* pixels = nullptr;
                ASSERT_EQ(surface->Lock(&rect, &pixels), 0);
                auto* counter = reinterpret_cast<u16*>(pixels) + offset;
                const u16 old = *counter;
                std::this_thread::yield();
                *counter = static_cast<u16>(old + 1);
                ASSERT_EQ(surface->Unlock(pixels, &rect), 0);
            }
        };
        std::vector<std::thread> threads;
        // The rectangles begin at 5, 4 and 3, so offsets 0, 1 and 2 all mean column 5 and these
        // threads must take turns.
        for (i32 i = 0; i < 3; ++i)
            threads.emplace_back(count, RECT { 5 - i, 0, 10, 10 }, i); // each counts in column 5
        // These touch but never overlap. As only one of the first three can be locked at a time,
        // no more than four locks are held at once, which is the limit.
        for (i32 i = 0; i < 3; ++i)
            threads.emplace_back(count, RECT { 10 + 5 * i, 0, 15 + 5 * i, 10 }, 0);
        for (std::thread& thread : threads)
            thread.join();

        const auto* pixels = reinterpret_cast<const u16*>(surface->GetBits());
        EXPECT_EQ(pixels[5], 3 * k_Rounds);
        for (const i32 x : { 10, 15, 20 })
            EXPECT_EQ(pixels[x], k_Rounds);
    }
}

// What another thread has locked is not free for everybody.
TEST_F(PixelsThreadsTest, ALockBelongsToItsThread)
{
    u8* pixels = nullptr;
    ASSERT_EQ(visible.Lock(nullptr, &pixels), 0);
    std::atomic<bool> drawn = false;
    std::thread other([&] {
        EXPECT_EQ(visible.GetLockedBits(), nullptr);
        const RECT rect { 0, 0, 1, 1 };
        EXPECT_EQ(blitter.Fill(&visible, &rect, 0xFFFFFF, 0), 0);
        drawn = true;
    });
    // Gives the other thread time to draw, should the lock fail to hold it back.
    for (i32 i = 0; i < 1000; ++i)
        std::this_thread::yield();
    EXPECT_FALSE(drawn);
    EXPECT_EQ(screen->memory[0], 0);
    // Has to come before the join, since the other thread is waiting for this lock.
    visible.Unlock(pixels, nullptr);
    other.join();
    EXPECT_EQ(screen->memory[0], 0xFFDF);
}
