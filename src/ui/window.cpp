/*
 * Keeps a window's surfaces, its blending flags and its place on the screen in step. The colour
 * surface holds the picture; the alpha and composition surfaces take their size from it, so it is
 * made first and deleted last. Surfaces are made when needed, for instance by Show, DrawTree or a
 * blending switch, and the colour keys are remembered while there are none. Two kinds of dirty
 * area are kept apart: m_dirtyList in window coordinates for a changed picture, and the UI root's
 * list in screen coordinates for a window that moves, appears or goes.
 */
#include "ui/window.h"

#include "core/base/rect.h"
#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "ui/control.h"
#include "ui/ui.h"

ozu_Window::ozu_Window(i32* result, i32 id, const char* block, u32 depth, u32 layer)
    : ozu_Region(result, id, block)
{
    Init(depth, layer);
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

ozu_Window::ozu_Window(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, u32 depth, u32 layer)
    : ozu_Region(result, id, x, y, width, height)
{
    Init(depth, layer);
}

// Leaves the screen while it is still a window: the UI root asks for its layer.
ozu_Window::~ozu_Window()
{
    if (g_pUI == nullptr || m_parent != g_pUI)
        return;
    g_pUI->ForgetRegion(this);
    m_parent = nullptr;
}

void ozu_Window::Init(u32 depth, u32 layer)
{
    // A depth of 0 becomes that of the UI root, say 16; without a UI root it stays 0.
    m_depth = depth != 0 || g_pUI == nullptr ? depth : g_pUI->GetDepth();
    m_layer = layer;
    m_dragArea = { 0, 0, m_width, m_height };
    CountAsNew();
}

void ozu_Window::CountAsNew()
{
    m_shownTime = plat::NowMs();
}

i32 ozu_Window::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_NoBlock;

    const bool opaqueControls = block->GetBool("opaquecontrols");
    if (block->GetBool("alphachannel"))
        SetAlphaChannel(true, opaqueControls);
    if (block->GetBool("translucent"))
        SetTranslucent(true, opaqueControls);
    if (block->GetBool("transparent"))
        SetTransparent(true, opaqueControls);
    // m_transparent must be settled before this test. The key is set only when all three
    // components are given; a block with red and green alone keeps the old key.
    if (m_transparent && block->HasAttribute("chromared") && block->HasAttribute("chromagreen")
        && block->HasAttribute("chromablue"))
        SetChromaKey(static_cast<u8>(block->GetInt("chromared")), static_cast<u8>(block->GetInt("chromagreen")),
            static_cast<u8>(block->GetInt("chromablue")));
    SetBlind(block->GetBool("blindness"));
    SetDraggable(block->GetBool("draggable"));
    return result::k_Ok;
}

// ---- how it is blended and behaves --------------------------------------------------------------------------------

bool ozu_Window::SetBlending(bool* kind, bool on, bool opaqueControls)
{
    // The pointer names one of the three blending flags. It is changed first, because the tests of
    // m_alphaChannel and IsBlended below must see the new state: switching translucent off keeps
    // the composition surface while transparent is still on.
    const bool before = std::exchange(*kind, on);
    if (!m_alphaChannel)
        DeleteAlphaSurface();
    if (!IsBlended())
        DeleteCompositionSurface();
    // A hidden window that gives its surfaces up gets none here; Show makes them.
    if (on && !(m_releaseWhenHidden && m_hidden))
        CreateSurfaces();
    m_opaqueControls = opaqueControls;
    m_dirtyList.AddCoords(0, 0, m_width, m_height);
    SetDirty(dirty::k_Redraw); // what was behind it may be a part of its picture
    return before;
}

bool ozu_Window::SetTransparent(bool on, bool opaqueControls)
{
    return SetBlending(&m_transparent, on, opaqueControls);
}

bool ozu_Window::SetTranslucent(bool on, bool opaqueControls)
{
    return SetBlending(&m_translucent, on, opaqueControls);
}

bool ozu_Window::SetAlphaChannel(bool on, bool opaqueControls)
{
    return SetBlending(&m_alphaChannel, on, opaqueControls);
}

bool ozu_Window::SetModal(bool on)
{
    if (on)
        m_closeOnOutsideClick = false;
    return std::exchange(m_modal, on);
}

bool ozu_Window::SetCloseOnOutsideClick(bool on)
{
    if (on)
        m_modal = false;
    return std::exchange(m_closeOnOutsideClick, on);
}

bool ozu_Window::SetDraggable(bool on)
{
    return std::exchange(m_draggable, on);
}

bool ozu_Window::SetReleaseWhenHidden(bool on)
{
    const bool before = std::exchange(m_releaseWhenHidden, on);
    // Takes effect at once: a hidden window loses its surfaces now, and switching off makes the
    // missing ones even while it is hidden.
    if (!on)
        CreateSurfaces();
    else if (m_hidden)
        DeleteSurfaces();
    return before;
}

void ozu_Window::SetChromaKey(u8 red, u8 green, u8 blue)
{
    m_colourKey = m_compositionKey = RgbToScreenPixel(red, green, blue);
    if (m_colourSurface != nullptr)
        m_colourSurface->SetColourKey(m_colourKey);
    if (m_compositionSurface != nullptr)
        m_compositionSurface->SetColourKey(m_compositionKey);
}

// ---- surfaces -----------------------------------------------------------------------------------------------------

i32 ozu_Window::CreateSurfaces()
{
    // The colour surface comes first, since the other two return k_Missing without it. Surfaces
    // already there are kept, so the call can be repeated, and the first failure ends the chain.
    i32 result = CreateColourSurface();
    if (result == result::k_Ok && m_alphaChannel)
        result = CreateAlphaSurface();
    if (result == result::k_Ok && IsBlended())
        result = CreateCompositionSurface();
    return result;
}

i32 ozu_Window::CreateColourSurface()
{
    i32 result = result::k_Ok;
    if (m_colourSurface == nullptr) {
        m_colourSurface.reset(Make<ozu_DirectSurface>(&result, m_width, m_height, m_depth));
        if (m_colourSurface != nullptr)
            m_colourSurface->SetColourKey(m_colourKey);
    }
    return result;
}

i32 ozu_Window::CreateAlphaSurface()
{
    if (m_colourSurface == nullptr)
        return result::k_Missing;

    i32 result = result::k_Ok;
    // The size is the colour surface's, not the window's: after Resize has made the window smaller
    // the two differ.
    if (m_alphaSurface == nullptr)
        m_alphaSurface.reset(
            Make<ozu_DirectSurface>(&result, m_colourSurface->GetWidth(), m_colourSurface->GetHeight(), 8));
    m_colourSurface->SetAlphaSurface(m_alphaSurface.get());
    return result;
}

i32 ozu_Window::CreateCompositionSurface()
{
    if (m_colourSurface == nullptr)
        return result::k_Missing;

    i32 result = result::k_Ok;
    if (m_compositionSurface == nullptr) {
        m_compositionSurface.reset(Make<ozu_DirectSurface>(
            &result, m_colourSurface->GetWidth(), m_colourSurface->GetHeight(), m_colourSurface->GetBitsPerPixel()));
        if (m_compositionSurface != nullptr)
            m_compositionSurface->SetColourKey(m_compositionKey);
    }
    return result;
}

void ozu_Window::ReleaseSurfaces()
{
    if (m_releaseWhenHidden)
        DeleteSurfaces();
}

void ozu_Window::DeleteSurfaces()
{
    // Both go before the colour surface: DeleteAlphaSurface still has to unlink the alpha surface
    // from it.
    DeleteAlphaSurface();
    DeleteCompositionSurface();
    // Builders set the keys on the surfaces: those made later get them back.
    if (m_colourSurface != nullptr)
        m_colourKey = m_colourSurface->GetColourKey();
    m_colourSurface.reset();
}

void ozu_Window::DeleteAlphaSurface()
{
    if (m_colourSurface != nullptr)
        m_colourSurface->SetAlphaSurface(nullptr);
    m_alphaSurface.reset();
}

void ozu_Window::DeleteCompositionSurface()
{
    if (m_compositionSurface != nullptr)
        m_compositionKey = m_compositionSurface->GetColourKey();
    m_compositionSurface.reset();
}

// ---- what must be shown again -------------------------------------------------------------------------------------

void ozu_Window::Invalidate(const RECT* rect)
{
    if (rect != nullptr)
        InvalidateRect(rect->left, rect->top, rect->right, rect->bottom);
    else
        InvalidateRect(0, 0, m_width, m_height);
}

void ozu_Window::InvalidateRect(i32 left, i32 top, i32 right, i32 bottom)
{
    RECT rect { left, top, right, bottom };
    const RECT all { 0, 0, m_width, m_height };
    if (!ozu_Rect::Clip(&rect, &all))
        return;

    // Pairs of 16-bit pixels are copied faster than single ones.
    if (m_colourSurface != nullptr && m_colourSurface->GetBytesPerPixel() == 2) {
        // After the clipping an odd left is at least 1, so the step back stays inside the window.
        if (rect.left % 2 != 0)
            --rect.left;
        // An area from 3 to 7 becomes 2 to 8. The limit keeps right within the width: in a window
        // 101 wide, 99 grows to 100 and 101 stays.
        if (rect.right % 2 != 0 && rect.right < m_width - 1)
            ++rect.right;
    }
    m_dirtyList.AddRect(&rect);
}

void ozu_Window::Redraw(const RECT* rect)
{
    if (m_hidden)
        return;

    if (rect != nullptr) {
        m_dirtyList.AddRect(rect);
    } else {
        m_dirtyList.Clear();
        m_dirtyList.AddCoords(0, 0, m_width, m_height);
    }
}

// Must run after the change, with the rectangle from before it: GetRect gives the new place. When
// Merge cannot join both into one, each is added by itself.
void ozu_Window::InvalidateScreen(const RECT& before)
{
    const RECT now = GetRect();
    RECT both;
    if (ozu_Rect::Merge(&both, &before, &now)) {
        g_pUI->InvalidateScreenRect(&both);
    } else {
        g_pUI->InvalidateScreenRect(&before);
        g_pUI->InvalidateScreenRect(&now);
    }
}

// ---- place and visibility -----------------------------------------------------------------------------------------

void ozu_Window::Move(i32 x, i32 y)
{
    const RECT before = GetRect();
    ozu_Region::Move(x, y);
    InvalidateScreen(before);
}

void ozu_Window::Offset(i32 dx, i32 dy)
{
    const RECT before = GetRect();
    ozu_Region::Offset(dx, dy);
    InvalidateScreen(before);
}

void ozu_Window::Resize(i32 width, i32 height)
{
    const auto fits = [&](const ozu_Surface& surface) {
        return static_cast<i32>(surface.GetWidth()) >= width && static_cast<i32>(surface.GetHeight()) >= height;
    };
    const RECT before = GetRect();
    // Only growth in width or height costs the surfaces. From 200 by 100, a change to 150 by 80
    // keeps them, while 150 by 120 deletes them, and DrawTree makes new ones after
    // ozu_Region::Resize.
    const bool outgrown = m_colourSurface != nullptr && !fits(*m_colourSurface);
    if (outgrown)
        DeleteSurfaces();

    ozu_Region::Resize(width, height);
    InvalidateScreen(before);
    m_dirtyList.Clear();
    DrawTree({});
}

void ozu_Window::Show()
{
    CreateSurfaces();
    m_dirtyList.Clear();
    g_pUI->InvalidateRect(m_x, m_y, m_x + m_width, m_y + m_height);
    // Read before the base class runs, so that showing a window already visible does not restart
    // its time.
    if (m_hidden)
        CountAsNew();
    ozu_Region::Show();
}

void ozu_Window::Hide()
{
    ReleaseSurfaces();
    m_dirtyList.Clear();
    if (m_parent == g_pUI)
        g_pUI->InvalidateRect(m_x, m_y, m_x + m_width, m_y + m_height);
    ozu_Region::Hide();
}

// ---- children -----------------------------------------------------------------------------------------------------

i32 ozu_Window::AddChild(ozu_Region* child)
{
    const i32 result = ozu_Region::AddChild(child);
    // The child must be an ozu_Control, for the cast is unchecked. A refused child gets no owner.
    if (result == result::k_Ok)
        static_cast<ozu_Control*>(child)->SetOwnerWindow(this);
    return result;
}

void ozu_Window::RemoveChild(i32 id)
{
    if (FindChild(id) == nullptr)
        return;

    ozu_Region::RemoveChild(id);
    // The picture of the removed child is still in the colour surface until the window is drawn
    // anew.
    DrawTree({});
}
