// A rectangle of pixels that the blitter reads and writes.
#pragma once

#include "core/base/object.h"
#include "media/pixels/pixel_format.h"

#include <array>
#include <memory>
#include <new>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

class ozu_Surface : public ozu_Base
{
public:
    static constexpr i32 k_Busy = 17; // the rectangle overlaps a lock that this thread holds
    static constexpr i32 k_LockFailed = 18;
    static constexpr i32 k_UnlockFailed = 19;
    static constexpr i32 k_NoLockLeft = 20;

    // Pitch 0: rows rounded up to 4 bytes. A buffer given stays the caller's.
    ozu_Surface(i32* result, u32 width, u32 height, u32 bitsPerPixel, i32 pitch = 0, void* buffer = nullptr);
    ~ozu_Surface() override;

    u32 GetWidth() const { return m_nWidth; }
    u32 GetHeight() const { return m_nHeight; }
    u32 GetBitsPerPixel() const { return m_nBitsPerPixel; }
    u32 GetBytesPerPixel() const { return m_nBitsPerPixel / 8; }
    i32 GetPitch() const { return m_nPitch; }
    PixelFormat GetFormat() const { return m_nFormat; }
    u8* GetBits() const { return m_pBits; }
    // The first pixel while this thread holds a lock, else null: then a blit takes its own.
    u8* GetLockedBits() const;

    u32 GetColourKey() const { return m_nColourKey; }
    u32 SetColourKey(u32 packed); // returns the previous key
    i32 SetChromaKey(u8 red, u8 green, u8 blue);
    ozu_Surface* GetAlphaSurface() const { return m_pAlphaSurface; }
    ozu_Surface* SetAlphaSurface(ozu_Surface* alpha); // 8 bits, not owned; returns the previous one

    // Where texts are laid out: larger than a surface that shows only a part of something.
    virtual RECT GetTextArea() const { return { 0, 0, static_cast<i32>(m_nWidth), static_cast<i32>(m_nHeight) }; }

    // The colour as a pixel of this surface; red alone where pixels are indices.
    std::optional<u32> PackColour(u32 red, u32 green, u32 blue) const;

    // At most four locks at a time, on rectangles that do not overlap; null is the whole surface. Waits for other
    // threads. The pixels are those of the rectangle's top left corner.
    virtual i32 Lock(const RECT* rect, u8** pixels);
    virtual i32 Unlock(u8* pixels, const RECT* rect);
    virtual bool HasPixels() const { return m_pBits != nullptr; }

    // Whoever wrote pixels under a lock of the whole surface says where. The visible screen shows them when the outer
    // lock ends. A lock of a rectangle counts as written without it.
    virtual void MarkWritten(const RECT& rect);

    // The smallest rectangle around all that was written since the last call. The visible screen keeps no such account.
    RECT TakeWritten() { return std::exchange(m_writtenArea, {}); }

protected:
    struct SurfaceLockEntry
    {
        u8* pixels = nullptr; // null: free
        RECT rect;
        std::thread::id thread;
    };

    // Vector code is a tenth faster on rows that begin with a cache line.
    static constexpr std::align_val_t k_Alignment { 64 };
    struct FreePixels
    {
        void operator()(u8* pixels) const { ::operator delete[](pixels, k_Alignment); }
    };

    u32 m_nWidth = 0, m_nHeight = 0;
    u32 m_nBitsPerPixel = 0;
    i32 m_nPitch = 0;
    PixelFormat m_nFormat = PixelFormat::None;
    u32 m_nColourKey = 0;
    u8* m_pBits = nullptr;
    ozu_Surface* m_pAlphaSurface = nullptr;
    RECT m_writtenArea;
    std::array<SurfaceLockEntry, 4> m_locks;
    std::unique_ptr<u8[], FreePixels> m_own;
};

// A surface in the screen's own pixel layout, or the visible screen itself: what is written there is seen as soon as it
// is unlocked. One lock of the whole screen spans a whole act (moving the pointer, presenting a frame); meanwhile other
// threads wait.
class ozu_DirectSurface : public ozu_Surface
{
public:
    ozu_DirectSurface(i32* result, u32 width, u32 height, u32 bitsPerPixel);
    ozu_DirectSurface(i32* result, std::unique_ptr<plat::Screen> screen); // takes size, pitch and layout from it
    ~ozu_DirectSurface() override;

    i32 Lock(const RECT* rect, u8** pixels) override;
    i32 Unlock(u8* pixels, const RECT* rect) override;
    void MarkWritten(const RECT& rect) override;

private:
    ozu_DirectSurface(i32* result, std::unique_ptr<plat::Screen>&& screen, const plat::Pixels& pixels);

    std::unique_ptr<plat::Screen> m_screen;
    std::vector<RECT> m_written; // since the outermost lock of the screen
};
