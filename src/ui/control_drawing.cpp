/*
 * Paints a control and its children, either alone in the window's colour surface or as one step of
 * a larger pass. DrawTree decides which it is: alone, it first restores the ground where something
 * shines through, then draws, and at last has the window show or repaint the area. Draw takes the
 * picture from FindPicture and lays the text over it. HasHoles asks FindPicture for the same
 * picture, so the ground is judged by what will really be drawn.
 */
#include "core/base/rect.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"
#include "ui/control.h"
#include "ui/window.h"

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
    // The insets are negative when the text gets less room: with -4, a control from 10 to 110
    // leaves the text 14 to 106.
    return { rect.left - m_textInsetX, rect.top - m_textInsetY, rect.right + m_textInsetX, rect.bottom + m_textInsetY };
}

ozu_Surface* ozu_Control::GetWindowSurface() const
{
    return m_ownerWindow != nullptr ? m_ownerWindow->GetColourSurface() : nullptr;
}

// Large letters reach over the rows beside them, but no text runs on into the next column or out of the list.
std::optional<RECT> ozu_Control::GetTextClip(i32 dx, i32 dy) const
{
    // The nearest outer control that clips decides, and those further out are not asked. It gives
    // top and bottom, while left and right are also held within this control. A cell from 50 to
    // 150 in a list of 0 to 300, with rows from 100 to 400, clips to 50 to 150 and 100 to 400.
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
    static constexpr ImageState k_ActiveFocus[] = { ActiveFocus, Focus, Active, Normal };
    static constexpr ImageState k_Active[] = { Active, Normal };
    static constexpr ImageState k_Disabled[] = { Disabled, Normal };
    static constexpr ImageState k_Focus[] = { Focus, Normal };
    static constexpr ImageState k_Normal[] = { Normal };

    const bool focused = g_pFocusControl == this;
    std::span<const ImageState> states = k_Normal;
    // Disabled wins over the pointer and the focus. Each list runs from the best picture to the
    // plainest, and the first that exists is taken: an active control without an Active picture
    // shows Normal.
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
    // The last resort is the normal picture of group 0, so a group without pictures of its own
    // still shows something.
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
    // A request without a surface, such as the one after a key, means the control's own window.
    if (mine.surface == nullptr) {
        mine.surface = own;
        mine.isWindow = mine.dx == 0 && mine.dy == 0;
    }
    if (mine.surface == nullptr)
        return;

    // Not while the whole window is drawn from the back to the front. A blended window is put together anew anyway.
    const bool inPlace = mine.surface == own && (m_parent == nullptr || !m_parent->IsDrawingChildren());
    // The order of the tests matters: m_ownerWindow is read only when the control draws in place,
    // and then it cannot be null, because the surface came from it.
    if (!inPlace || m_hidden || m_ownerWindow->IsBlended()) {
        ozu_Region::DrawTree(mine);
        return;
    }
    // The area is taken before drawing and joined with the one after it, so that a control that
    // moved or shrank also refreshes the place it left.
    RECT area = GetDrawnArea();
    PaintBehindTree(*this, {}, &area);
    ozu_Region::DrawTree(mine);

    const RECT drawn = GetDrawnArea();
    ozu_Rect::Union(&area, &area, &drawn);
    if (IsCovered(area))
        m_ownerWindow->Repaint(area);
    else
        m_ownerWindow->Invalidate(&area);
}

bool ozu_Control::IsCovered(const RECT& rect) const
{
    for (const ozu_Region* region = this; region != m_ownerWindow && region->GetParent() != nullptr;
         region = region->GetParent()) {
        // Children that come earlier in the list lie in front, so the search ends at the region
        // itself. It then goes on one level up, since something in front of the parent covers this
        // control too.
        for (const ozu_Region* sibling : region->GetParent()->GetChildren()) {
            if (sibling == region)
                break;
            if (ozu_Rect::Overlap(sibling->GetDrawnArea(), rect))
                return true;
        }
    }
    return false;
}

// The ground of all that shines through, and of what was left beside it. fresh is a part of the surface that needs
// nothing: a list paints over its rows, but its header and scroll bars lie outside. Adds what it has painted.
void ozu_Control::PaintBehindTree(const ozu_Control& control, const RECT& fresh, RECT* painted)
{
    const RECT rect = control.GetSurfaceRect(0, 0);
    RECT all = rect;
    ozu_Rect::Union(&all, &all, &control.m_drawn);
    // Inside fresh ground nothing is repainted, and the children get the same ground. Otherwise
    // this control's own rectangle is the fresh ground for its children: for a list from 0 to 300,
    // a row at 40 to 60 needs nothing, but a header at -20 to 0 is looked at by itself.
    const bool isFresh = ozu_Rect::Contains(fresh, all);
    if (!isFresh && (control.HasHoles() || !ozu_Rect::Contains(rect, all))) {
        // Through the whole recursion this stays the control that DrawTree was called on, while
        // control is the one being examined.
        m_ownerWindow->Repaint(all, this);
        ozu_Rect::Union(painted, painted, &all);
    }
    for (const ozu_Region* child : control.m_children) {
        if (!child->IsHidden())
            PaintBehindTree(static_cast<const ozu_Control&>(*child), isFresh ? fresh : rect, painted);
    }
}

void ozu_Control::Draw(const PaintRequest& paint)
{
    const RECT rect = GetSurfaceRect(paint.dx, paint.dy);
    if (paint.HasPictures()) {
        // Not every surface has an alpha part. Where there is one, it gets the same picture,
        // rectangle and clip as the colours.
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
    // On any other surface there is nothing for the window to show yet.
    if (m_ownerWindow != nullptr && paint.surface == m_ownerWindow->GetColourSurface())
        m_ownerWindow->Invalidate(&rect);
}

// ---- what shines through --------------------------------------------------------------------------------------

bool ozu_Control::HasHoles() const
{
    const auto picture = FindPicture(GetImageGroup());
    if (!picture || GetBltFlag() != ImageBltFlag::Copy)
        return true;
    const ozu_Image* image = GetImage(picture->group, picture->state);
    // Only a plain copy can leave a part bare: a picture 64 wide on a control 100 wide lets 36
    // columns shine through. The image exists, because FindPicture names only pictures it has
    // found.
    return GetBltType() == ImageBltType::Copy
        && (image->GetWidth() < static_cast<u32>(m_width) || image->GetHeight() < static_cast<u32>(m_height));
}
