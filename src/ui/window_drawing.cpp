// How a window is drawn: as a whole, from the back to the front, or a part of it in the same way.
#include "core/base/rect.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "ui/ui.h"
#include "ui/window.h"

void ozu_Window::DrawTree(const PaintRequest& paint)
{
    CreateSurfaces();
    PaintRequest own = paint;
    if (own.surface == nullptr) {
        own.surface = m_colourSurface.get();
        own.isWindow = true;
    }
    if (own.surface != nullptr)
        ozu_Region::DrawTree(own);
}

// The texts of a blended window are drawn over its finished picture: its ground must not cover that again.
void ozu_Window::Draw(const PaintRequest& paint)
{
    if (m_hidden || !paint.HasPictures() || g_pUI->GetBlitter() == nullptr)
        return;

    const RECT all { 0, 0, m_width, m_height };
    g_pUI->GetBlitter()->Fill(paint.surface, &all, 0, 0);
    if (paint.surface == m_colourSurface.get())
        Invalidate(&all);
}

// ---- a part of it -------------------------------------------------------------------------------------------------

namespace {

// A part of a surface with its own corner as the origin: whoever draws there cannot touch the rest.
class SurfacePart : public ozu_Surface
{
public:
    SurfacePart(i32* result, const ozu_Surface& whole, const RECT& part)
        : ozu_Surface(result, static_cast<u32>(part.right - part.left), static_cast<u32>(part.bottom - part.top),
            whole.GetBitsPerPixel(), whole.GetPitch(),
            whole.GetBits() + part.top * whole.GetPitch() + part.left * static_cast<i32>(whole.GetBytesPerPixel()))
        , m_textArea(ozu_Rect::Offset(whole.GetTextArea(), -part.left, -part.top))
    {
        m_nFormat = whole.GetFormat();
    }

    RECT GetTextArea() const override { return m_textArea; }

private:
    const RECT m_textArea;
};

} // namespace

// Paints the region and all below it from the back; false when it came to the one that ends it. What lies elsewhere is
// left out; what has never been drawn is dirty and will come by itself.
static bool PaintUpTo(const ozu_Region* last, ozu_Region& region, const PaintRequest& paint, const RECT& part)
{
    if (&region == last)
        return false;
    const bool shows = !region.IsHidden() && ozu_Rect::Overlap(region.GetDrawn(), part);
    if (shows)
        region.Draw(paint);
    const ozu_List<ozu_Region*>& children = region.GetChildren();
    for (auto position = children.GetTailPosition(); position != nullptr;) {
        if (!PaintUpTo(last, *children.GetPrev(position), paint, part))
            return false;
    }
    if (shows)
        region.DrawOver(paint);
    return true;
}

void ozu_Window::Repaint(const RECT& rect, const ozu_Region* upTo)
{
    if (m_colourSurface == nullptr || m_colourSurface->GetBits() == nullptr)
        return;
    const RECT whole
        = { 0, 0, static_cast<i32>(m_colourSurface->GetWidth()), static_cast<i32>(m_colourSurface->GetHeight()) };
    RECT part = rect;
    if (ozu_Rect::Clip(&part, &whole) == 0 || ozu_Rect::IsEmpty(part))
        return;

    i32 result = result::k_Ok;
    SurfacePart view(&result, *m_colourSurface, part);
    if (result != result::k_Ok)
        return;

    const PaintRequest paint { &view, -part.left, -part.top };
    PaintRequest ground = paint;
    ground.clip = &part;
    Draw(ground);
    for (auto position = m_children.GetTailPosition(); position != nullptr;) {
        if (!PaintUpTo(upTo, *m_children.GetPrev(position), paint, part))
            break;
    }
    Invalidate(&part);
}
