/*
 * Draws a control and its tree: picks a picture for the current state, blits it, writes the text
 * over it and reports the changed rectangle to the window. DrawTree is the entry. When it works
 * straight on the window's surface, outside a full back-to-front pass, it first has PaintBehind
 * lay the ground under pictures with holes and only then lets the base class draw. All rectangles
 * come from GetSurfaceRect, whose dx and dy shift them so that the same Draw also works on a small
 * part of a surface.
 */
#include "core/ui/control.h"
#include "core/ui/window.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"

#include <algorithm>
#include <span>

RECT ozu_Control::GetSurfaceRect(i32 dx, i32 dy) const
{
    RECT rect = ozu_Rect::Offset(GetPictureRect(), dx, dy);
    ToWindowRect(&rect);
    return rect;
}

RECT ozu_Control::GetTextRect(i32 dx, i32 dy) const
{
    const RECT rect = GetSurfaceRect(dx, dy);
    // The insets widen the rectangle: one from 10 to 50 with a horizontal inset of 3 gives text
    // from 7 to 53.
    return { rect.left - m_textInsetX, rect.top - m_textInsetY, rect.right + m_textInsetX, rect.bottom + m_textInsetY };
}

ozu_Surface* ozu_Control::GetWindowSurface() const
{
    return m_ownerWindow != nullptr ? m_ownerWindow->GetColourSurface() : nullptr;
}

// Large letters reach over the rows beside them, but no text runs on into the next column or out of the list.
std::optional<RECT> ozu_Control::GetTextClip(i32 dx, i32 dy) const
{
    // Climbs to the nearest ancestor below the window that clips texts; the control's own flag is
    // not asked. Top and bottom come from that ancestor, left and right from the overlap of both:
    // a control from 20 to 90 in a list from 0 to 80 is cut at 20 and 80.
    for (const ozu_Region* region = m_ownerWindow != nullptr ? m_parent : nullptr;
         region != nullptr && region != m_ownerWindow; region = region->GetParent()) {
        const auto& outer = static_cast<const ozu_Control&>(*region);
        if (!outer.m_clipsTexts)
            continue;
        RECT clip = outer.GetSurfaceRect(dx, dy);
        const RECT own = GetSurfaceRect(dx, dy);
        clip.left = std::max(clip.left, own.left);
        clip.right = std::min(clip.right, own.right);
        return clip;
    }
    return std::nullopt;
}

// ---- pictures -------------------------------------------------------------------------------------------------

std::optional<ozu_Control::Picture> ozu_Control::FindPicture(i32 group) const
{
    using enum ImageState;
    // Tried from left to right, so a focused active control whose group lacks ActiveFocus shows
    // Focus before Active.
    static constexpr ImageState k_ActiveFocus[] = { ActiveFocus, Focus, Active, Normal };
    static constexpr ImageState k_Active[] = { Active, Normal };
    static constexpr ImageState k_Disabled[] = { Disabled, Normal };
    static constexpr ImageState k_Focus[] = { Focus, Normal };
    static constexpr ImageState k_Normal[] = { Normal };

    const bool focused = g_pFocusControl == this;
    std::span<const ImageState> states = k_Normal;
    // Disabled outranks active, and active outranks focus alone. The explicit span gives both arms
    // of the choice one type, as the arrays differ in length.
    if (m_disabled)
        states = k_Disabled;
    else if (m_active)
        states = focused ? std::span<const ImageState>(k_ActiveFocus) : k_Active;
    else if (focused)
        states = k_Focus;

    for (const ImageState state : states) {
        if (GetImage(group, state) != nullptr)
            return Picture { group, state };
    }
    // Last resort for a group without a fitting picture. Even this may be missing, so callers have
    // to expect an empty result.
    if (GetImage(0, Normal) != nullptr)
        return Picture { 0, Normal };
    return std::nullopt;
}

i32 ozu_Control::DrawImageGroup(i32 group, ozu_Surface* surface, const RECT* rect, const RECT* source)
{
    const auto picture = FindPicture(group);
    return picture ? DrawImage(surface, rect, picture->group, picture->state, source) : k_NothingToDraw;
}

i32 ozu_Control::DrawImageGroupAlpha(i32 group, ozu_Surface* alpha, const RECT* rect, const RECT* source)
{
    const auto picture = FindPicture(group);
    return picture ? DrawAlpha(alpha, rect, picture->group, picture->state, source) : k_NothingToDraw;
}

// ---- the control ----------------------------------------------------------------------------------------------

void ozu_Control::DrawTree(const PaintRequest& paint)
{
    ozu_Surface* own = GetWindowSurface();
    PaintRequest mine = paint;
    if (mine.surface == nullptr)
        mine.surface = own;
    if (mine.surface == nullptr)
        return;

    // Not while the whole window is drawn from the back to the front. A blended window is put together anew anyway.
    const bool inPlace = mine.surface == own && (m_parent == nullptr || !m_parent->IsDrawingChildren());
    // The surface is not null here, so a match with own means there is an owner window. The ground
    // must be laid before the tree is drawn, or it would cover the new pictures.
    if (inPlace && !m_hidden && !m_ownerWindow->IsBlended())
        PaintBehindTree(*this, {});
    ozu_Region::DrawTree(mine);
}

// The ground of all that shines through. fresh is a part of the surface that needs nothing: a list paints over its
// rows, but its header and scroll bars lie outside.
void ozu_Control::PaintBehindTree(const ozu_Control& control, const RECT& fresh)
{
    const RECT rect = control.GetSurfaceRect(0, 0);
    // A child wholly inside its parent's rectangle needs no ground of its own. One from 90 to 120
    // under a parent that ends at 100 sticks out and is examined by itself.
    const bool isFresh
        = rect.left >= fresh.left && rect.top >= fresh.top && rect.right <= fresh.right && rect.bottom <= fresh.bottom;
    // Called on the root of the walk, not on control: the painting stops at that root, so nothing
    // of the tree becomes its own background.
    if (!isFresh && control.HasHoles())
        PaintBehind(rect);
    for (const ozu_Region* child : control.m_children) {
        if (!child->IsHidden())
            PaintBehindTree(static_cast<const ozu_Control&>(*child), isFresh ? fresh : rect);
    }
}

void ozu_Control::Draw(const PaintRequest& paint)
{
    const RECT rect = GetSurfaceRect(paint.dx, paint.dy);
    if (paint.HasPictures()) {
        if (ozu_Surface* alpha = paint.surface->GetAlphaSurface())
            DrawImageGroupAlpha(GetImageGroup(), alpha, &rect, paint.clip);
        DrawImageGroup(GetImageGroup(), paint.surface, &rect, paint.clip);
    }
    if (paint.HasTexts()) {
        const RECT textRect = GetTextRect(paint.dx, paint.dy);
        const std::optional<RECT> textClip = GetTextClip(paint.dx, paint.dy);
        DrawText(paint.surface, &textRect, textClip ? &*textClip : nullptr);
    }
    MarkDrawn(paint, rect);
}

void ozu_Control::MarkDrawn(const PaintRequest& paint, const RECT& rect)
{
    // Drawing into another surface, such as the view in PaintBehind, does not invalidate the
    // window.
    if (m_ownerWindow != nullptr && paint.surface == m_ownerWindow->GetColourSurface())
        m_ownerWindow->Invalidate(&rect);
}

// ---- what shines through --------------------------------------------------------------------------------------

bool ozu_Control::HasHoles() const
{
    const auto picture = FindPicture(GetImageGroup());
    // Without a picture, or with a flag other than Copy, the ground counts as visible whatever the
    // size.
    if (!picture || GetBltFlag() != ImageBltFlag::Copy)
        return true;
    const ozu_Image* image = GetImage(picture->group, picture->state);
    // Only the Copy type is measured: an 80 by 20 image in a 100 by 20 control leaves 20 columns
    // open.
    return GetBltType() == ImageBltType::Copy
        && (image->GetWidth() < static_cast<u32>(m_width) || image->GetHeight() < static_cast<u32>(m_height));
}

namespace {

// A part of a surface with its own corner as the origin: whoever draws there cannot touch the rest.
class SurfacePart : public ozu_Surface
{
public:
    // Keeps the pitch of the whole, so that stepping down a row still lands in the same column.
    // With a pitch of 1280 and 2 bytes per pixel, a part at left 10, top 5 starts 6420 bytes in.
    // It points into the bits of the whole and must not outlive them.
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

// Paints the region and all below it from the back; false when it came to the one to leave out.
static bool PaintUpTo(const ozu_Region* last, ozu_Region& region, ozu_Surface* surface, i32 dx, i32 dy)
{
    // Reaching last ends the entire walk, not just this branch: each caller passes the false on,
    // and whatever lies in front stays unpainted.
    if (&region == last)
        return false;
    if (!region.IsHidden())
        region.Draw({ surface, dx, dy });
    const ozu_List<ozu_Region*>& children = region.GetChildren();
    for (auto position = children.GetTailPosition(); position != nullptr;) {
        if (!PaintUpTo(last, *children.GetPrev(position), surface, dx, dy))
            return false;
    }
    return true;
}

void ozu_Control::PaintBehind(const RECT& rect)
{
    ozu_Surface* own = GetWindowSurface();
    if (own == nullptr || own->GetBits() == nullptr)
        return;
    const RECT whole = { 0, 0, static_cast<i32>(own->GetWidth()), static_cast<i32>(own->GetHeight()) };
    RECT part = rect;
    if (ozu_Rect::Clip(&part, &whole) == 0 || ozu_Rect::IsEmpty(part))
        return;

    i32 result = result::k_Ok;
    SurfacePart view(&result, *own, part);
    if (result != result::k_Ok)
        return;

    // The negative corner moves window coordinates to the origin of the view: with part.left at
    // 40, something at 50 is drawn at 10. The window comes first because it lies behind all its
    // children.
    m_ownerWindow->Draw({ &view, -part.left, -part.top, &part });
    const ozu_List<ozu_Region*>& children = m_ownerWindow->GetChildren();
    for (auto position = children.GetTailPosition(); position != nullptr;) {
        if (!PaintUpTo(this, *children.GetPrev(position), &view, -part.left, -part.top))
            break;
    }
}
