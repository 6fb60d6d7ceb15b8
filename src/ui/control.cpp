/*
 * Builds a control from a layout block or from plain numbers, hangs it in the region tree and
 * tells its events to a callback or an action. The owner window travels down the tree when a child
 * is added, and the place methods climb the same tree back up to that window. The tip is a
 * separate window, placed in screen coordinates. Two global pointers name the controls that have
 * the press and the focus, and a control that is destroyed lets go of both.
 */
#include "ui/control.h"

#include "core/base/rect.h"
#include "core/base/run_reset.h"
#include "core/layout/layout.h"
#include "ui/registry.h"
#include "ui/tip_window.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

ozu_Control* g_pEngagedControl = nullptr;
ozu_Control* g_pFocusControl = nullptr;

static const RunReset k_Reset { [] {
    g_pEngagedControl = nullptr;
    g_pFocusControl = nullptr;
} };

ozu_Control::ozu_Control(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Region(result, id, block)
    , ozu_ControlSounds(block)
    , ozu_ImageBase(block)
    , ozu_TextBase(block)
    , m_action(action)
    , m_callback(std::move(callback))
{
    // A region that failed keeps its own error. The block is read only after success, and then the
    // answer of InitCommon becomes the result.
    if (*result == result::k_Ok)
        *result = InitCommon(block);
}

// There is no block to read, so InitCommon is not called: the text insets stay 0 and there is no
// tip until SetTipWindow gives one.
ozu_Control::ozu_Control(
    i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Region(result, id, x, y, width, height)
    , ozu_ControlSounds(nullptr)
    , ozu_ImageBase(1, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy)
    , ozu_TextBase(nullptr, k_DefaultMaxLength)
    , m_action(action)
    , m_callback(std::move(callback))
{ }

i32 ozu_Control::InitCommon(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_NoBlock;
    SetTextRectInset(block->GetInt("deflatetextrectx"), block->GetInt("deflatetextrecty"));

    const std::string tipName = std::string(name) + ".tipwindow";
    // No tip block is no error. When the block exists but no tip comes of it, the result that Make
    // filled in goes to the caller of the constructor.
    if (!LdlBlockExists(tipName.c_str()))
        return result::k_Ok;
    i32 result = result::k_Ok;
    m_tipWindow = Make<ozu_TipWindow>(&result, ozu_UniqueId(), tipName.c_str());
    if (m_tipWindow == nullptr)
        return result;
    // A child of the control by its name only: nobody may hang it under the control.
    g_pUI->GetRegistry()->Unregister(m_tipWindow);
    m_tipOwned = true;
    return result::k_Ok;
}

ozu_Control::~ozu_Control()
{
    if (g_pEngagedControl == this)
        g_pEngagedControl = nullptr;
    // In a destructor this virtual call reaches the DropFocus of this class, not an override. The
    // tip leaves the UI before the delete below.
    DropFocus();
    HideTipWindow();
    if (m_tipOwned)
        delete m_tipWindow;
}

// ---- who is told ----------------------------------------------------------------------------------------------

void ozu_Control::SetCallback(ozu_ControlCallback callback, ozu_Action* action)
{
    m_callback = std::move(callback);
    m_action = action;
}

ozu_Action* ozu_Control::SetAction(ozu_Action* action)
{
    // Notify asks the callback first, so the new action would not be reached while one is set.
    m_callback = nullptr;
    return std::exchange(m_action, action);
}

// The callback runs from a local copy, which keeps the function object alive if m_callback is
// replaced meanwhile. No member is read after the call.
void ozu_Control::Notify(i32 event, std::intptr_t data)
{
    // The one who is called may replace the callback or delete the control.
    if (const ozu_ControlCallback callback = m_callback)
        callback(this, event, data);
    else if (m_action != nullptr)
        m_action->Execute(this, event, data);
}

// ---- the tree -------------------------------------------------------------------------------------------------

void ozu_Control::SetOwnerWindow(ozu_Window* window)
{
    // Children are cast without a check, here and in AddChild and InsertChild, so only controls
    // may hang under a control.
    for (ozu_Region* child : m_children)
        static_cast<ozu_Control*>(child)->SetOwnerWindow(window);
    m_ownerWindow = window;
}

void ozu_Control::SetParent(ozu_Region* parent)
{
    // Detaching clears the window for the whole subtree. A new parent does not set it here:
    // AddChild and InsertChild hand it down once the region has accepted the child.
    if (parent == nullptr)
        SetOwnerWindow(nullptr);
    ozu_Region::SetParent(parent);
}

i32 ozu_Control::AddChild(ozu_Region* child)
{
    const i32 result = ozu_Region::AddChild(child);
    if (result == result::k_Ok)
        static_cast<ozu_Control*>(child)->SetOwnerWindow(m_ownerWindow);
    return result;
}

i32 ozu_Control::InsertChild(ozu_Region* child, i32 index)
{
    const i32 result = ozu_Region::InsertChild(child, index);
    if (result == result::k_Ok)
        static_cast<ozu_Control*>(child)->SetOwnerWindow(m_ownerWindow);
    return result;
}

void ozu_Control::Hide()
{
    HideTipWindow();
    ozu_Region::Hide();
}

i32 ozu_Control::SetText(const char* text, u32 count)
{
    SetDirty(dirty::k_Redraw);
    return ozu_TextBase::SetText(text, count);
}

i32 ozu_Control::AppendText(const char* text)
{
    SetDirty(dirty::k_Redraw);
    return ozu_TextBase::AppendText(text);
}

// ---- places ---------------------------------------------------------------------------------------------------

void ozu_Control::GetTextRectInset(i32* dx, i32* dy) const
{
    if (dx != nullptr)
        *dx = -m_textInsetX;
    if (dy != nullptr)
        *dy = -m_textInsetY;
}

void ozu_Control::SetTextRectInset(i32 dx, i32 dy)
{
    m_textInsetX = -dx;
    m_textInsetY = -dy;
}

void ozu_Control::ToWindowPoint(POINT* point) const
{
    // The point is in the parent's coordinates, so the sum starts at the parent and stops before
    // the window. In a panel at (20, 30) within a list at (100, 50), the point (5, 5) becomes
    // (125, 85).
    for (const ozu_Region* region = m_parent; region != nullptr && region != m_ownerWindow;
         region = region->GetParent()) {
        point->x += region->GetX();
        point->y += region->GetY();
    }
}

void ozu_Control::ToWindowRect(RECT* rect) const
{
    POINT origin;
    ToWindowPoint(&origin);
    *rect = ozu_Rect::Offset(*rect, origin.x, origin.y);
}

void ozu_Control::ToScreenPoint(POINT* point) const
{
    ToWindowPoint(point);
    if (m_ownerWindow != nullptr) {
        point->x += m_ownerWindow->GetX();
        point->y += m_ownerWindow->GetY();
    }
}

void ozu_Control::ToScreenRect(RECT* rect) const
{
    POINT origin;
    ToScreenPoint(&origin);
    *rect = ozu_Rect::Offset(*rect, origin.x, origin.y);
}

// ---- the tip --------------------------------------------------------------------------------------------------

ozu_Window* ozu_Control::SetTipWindow(ozu_Window* tip)
{
    return std::exchange(m_tipWindow, tip);
}

bool ozu_Control::ShowTipWindow(const ozu_MouseEvent& event)
{
    if (m_tipWindow == nullptr || m_tipShown)
        return false;
    Play(ControlSound::Tip);
    g_pUI->AddWindow(m_tipWindow);
    m_tipShown = true;

    // Its bottom on the control's top edge, its middle over the pointer, all of it on the screen.
    POINT place = { event.x, m_y };
    ToScreenPoint(&place);
    // A tip 200 wide with the pointer at 600 on a screen of 640 starts at 500 and is then pulled
    // back to 440. A top of -5 becomes 0.
    place.x = std::max(place.x - m_tipWindow->GetWidth() / 2, 0);
    place.y = std::max(place.y - m_tipWindow->GetHeight(), 0);
    place.x = std::min(place.x, g_pUI->GetWidth() - m_tipWindow->GetWidth());
    place.y = std::min(place.y, g_pUI->GetHeight() - m_tipWindow->GetHeight());
    m_tipWindow->Move(place.x, place.y);
    return true;
}

void ozu_Control::HideTipWindow()
{
    if (m_tipWindow == nullptr || !m_tipShown || g_pUI == nullptr)
        return;
    g_pUI->RemoveWindow(m_tipWindow->GetId());
    m_tipShown = false;
}
