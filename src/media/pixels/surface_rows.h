// What the blitter's operations share: rectangles on surfaces, and the way to their pixels.
#pragma once

#include "media/pixels/surface.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace blt {

inline bool IsInverted(const RECT& rect)
{
    return rect.left > rect.right || rect.top > rect.bottom;
}

inline i32 Width(const RECT& rect)
{
    return rect.right - rect.left;
}

inline i32 Height(const RECT& rect)
{
    return rect.bottom - rect.top;
}

inline RECT Intersect(const RECT& a, const RECT& b)
{
    return { std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
        std::min(a.bottom, b.bottom) };
}

inline RECT WholeOf(const ozu_Surface& surface)
{
    return { 0, 0, static_cast<i32>(surface.GetWidth()), static_cast<i32>(surface.GetHeight()) };
}

// The rows of a rectangle while the blitter works on them. Takes a lock unless the caller holds one.
class SurfaceRows
{
public:
    SurfaceRows() = default;
    SurfaceRows(const SurfaceRows&) = delete;
    SurfaceRows& operator=(const SurfaceRows&) = delete;
    ~SurfaceRows() { Close(); }

    bool Open(ozu_Surface* surface, const RECT& rect)
    {
        m_surface = surface;
        m_rect = rect;
        m_pitch = surface->GetPitch();
        if (u8* bits = surface->GetLockedBits(); bits != nullptr) {
            m_pixels = bits + std::ptrdiff_t { rect.top } * m_pitch
                + rect.left * static_cast<i32>(surface->GetBytesPerPixel());
            return true;
        }
        if (surface->Lock(&rect, &m_locked) != result::k_Ok)
            return false;
        m_pixels = m_locked;
        return true;
    }

    bool Close()
    {
        u8* locked = std::exchange(m_locked, nullptr);
        return locked == nullptr || m_surface->Unlock(locked, &m_rect) == result::k_Ok;
    }

    // Work under the caller's lock has to be reported.
    void MarkWritten()
    {
        if (m_locked == nullptr)
            m_surface->MarkWritten(m_rect);
    }

    u8* operator[](i32 y) const { return m_pixels + std::ptrdiff_t { y } * m_pitch; }

    // Whether each row begins where the one above ends: then all are one long row.
    bool ArePacked() const { return m_surface == nullptr || m_pitch == GetRowBytes(); }

    bool Overlaps(const SurfaceRows& other) const
    {
        const auto [begin, end] = GetExtent();
        const auto [otherBegin, otherEnd] = other.GetExtent();
        return begin < otherEnd && otherBegin < end;
    }

    // Goes on with a copy of the pixels.
    void Detach()
    {
        const i32 rowBytes = GetRowBytes();
        m_copy.resize(static_cast<std::size_t>(rowBytes) * static_cast<std::size_t>(Height(m_rect)));
        for (i32 y = 0; y < Height(m_rect); ++y)
            std::memcpy(
                m_copy.data() + std::ptrdiff_t { y } * rowBytes, (*this)[y], static_cast<std::size_t>(rowBytes));
        m_pixels = m_copy.data();
        m_pitch = rowBytes;
    }

private:
    i32 GetRowBytes() const { return Width(m_rect) * static_cast<i32>(m_surface->GetBytesPerPixel()); }

    std::pair<const u8*, const u8*> GetExtent() const
    {
        const u8 *first = (*this)[0], *last = (*this)[Height(m_rect) - 1];
        return { std::min(first, last), std::max(first, last) + GetRowBytes() };
    }

    ozu_Surface* m_surface = nullptr;
    RECT m_rect;
    u8* m_pixels = nullptr;
    u8* m_locked = nullptr;
    i32 m_pitch = 0;
    std::vector<u8> m_copy;
};

// Opens one surface and lets work(target) draw.
template <class Work> i32 Paint(ozu_Surface* to, const RECT& rect, Work work)
{
    SurfaceRows target;
    if (!target.Open(to, rect))
        return ozu_Surface::k_LockFailed;
    work(target);
    target.MarkWritten();
    return target.Close() ? result::k_Ok : ozu_Surface::k_UnlockFailed;
}

} // namespace blt
