/*
 * Turns mouse events into changes of the layout while an editor exists. DispatchMouse takes each
 * region's events and sorts them into right clicks, which select, and left drags, which move or
 * resize the selection. A small state machine, reset when the right button goes up, keeps one
 * click from being used twice as it passes from child to parent. Regions change on the screen
 * during a drag, but their stored geometry follows only when the left button goes up. The undo
 * list is kept apart from the editor and holds plain pointers, so regions that go away must be
 * taken out of it.
 */
#include "ui/layout_editor.h"

#include "core/base/rect.h"
#include "core/base/run_reset.h"
#include "media/pixels/blitter.h"
#include "ui/control.h"
#include "ui/registry.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <cstdio>

static constexpr i32 k_Grip = 4; // how far inside an edge of the frame a press takes that edge
// In pixels, for width and height alike; a drag step that would go below it is dropped.
static constexpr i32 k_SmallestSize = 8;
static constexpr u32 k_ReadoutLayer = 3;

namespace drag {

// Bits, since a corner takes two edges at once: left and top give 2 + 4 = 6. Move is not combined
// with an edge.
static constexpr u32 k_Move = 1;
static constexpr u32 k_Left = 2;
static constexpr u32 k_Top = 4;
static constexpr u32 k_Right = 8;
static constexpr u32 k_Bottom = 16;

} // namespace drag

// The place is kept in screen coordinates, so UndoEdit can compare it with GetScreenRect. The
// region is not owned: ForgetEditUndo has to be called before the pointer goes bad.
struct EditUndoRecord
{
    ozu_Region* region;
    RECT rect; // on the screen
};

static std::vector<EditUndoRecord> g_LayoutEditUndo; // the newest is last

static const RunReset k_Reset { [] { g_LayoutEditUndo.clear(); } };

// ---- places on the screen -----------------------------------------------------------------------------------------

static bool IsWindow(const ozu_Region* region)
{
    return dynamic_cast<const ozu_Window*>(region) != nullptr; // on the screen or not
}

// A window's events are already in screen coordinates. Anything else is cast to ozu_Control
// without a check, so a region that is neither must not get here.
static POINT GetScreenPoint(const ozu_Region* region, const ozu_MouseEvent& event)
{
    POINT point { event.x, event.y };
    if (!IsWindow(region))
        static_cast<const ozu_Control*>(region)->ToScreenPoint(&point);
    return point;
}

static RECT GetScreenRect(const ozu_Region* region)
{
    RECT rect = region->GetRect();
    if (!IsWindow(region))
        static_cast<const ozu_Control*>(region)->ToScreenRect(&rect);
    return rect;
}

// Children may stick out of their parent, so the result can be larger than the region: {0, 0, 50,
// 20} with a child at {40, 10, 80, 30} gives {0, 0, 80, 30}. Hidden children count as well.
static RECT GetScreenRectOfTree(const ozu_Region* region)
{
    RECT all = GetScreenRect(region);
    for (const ozu_Region* child : region->GetChildren()) {
        const RECT below = GetScreenRectOfTree(child);
        RECT both;
        ozu_Rect::Union(&both, &all, &below);
        all = both;
    }
    return all;
}

static void RedrawParent(const ozu_Region* region)
{
    if (region->GetParent() != nullptr)
        region->GetParent()->SetDirty(dirty::k_Redraw);
}

static void SaveGeometry(ozu_Region* region)
{
    // A region without a name in the registry has no block to write to and is left out.
    if (const char* name = g_pUI->GetRegistry()->GetName(region))
        ozu_Ldl::SaveRegionGeometry(name, region->GetGeometry());
}

// ---- life ---------------------------------------------------------------------------------------------------------

ozu_LayoutEditor::ozu_LayoutEditor()
{
    // The readout comes first, so that the empty selection is written into its lines.
    ShowEditReadout();
    SetEditSelection(nullptr);
}

ozu_LayoutEditor::~ozu_LayoutEditor()
{
    SetEditSelection(nullptr);
    // The UI must drop the window before the member is destroyed. The text lines are declared
    // after the window and so go before it.
    if (m_readout != nullptr)
        g_pUI->RemoveWindow(m_readout->GetId());
}

i32 ozu_LayoutEditor::ShowEditReadout()
{
    i32 result = result::k_Ok;
    // A failure here or below leaves some members null; the editor still works, because
    // SetEditSelection tests each of them before writing.
    m_readout.reset(Make<ozu_Window>(&result, ozu_UniqueId(), 0, 0, 200, 82, g_pUI->GetDepth(), k_ReadoutLayer));
    if (m_readout == nullptr)
        return result;
    m_readout->SetDraggable(true);

    // Position and height of the three lines. The last is 40 high, for names that wrap.
    const struct
    {
        std::unique_ptr<ozu_Control>* text;
        i32 y, height;
    } k_Lines[] = { { &m_readoutLocal, 5, 17 }, { &m_readoutScreen, 21, 17 }, { &m_readoutName, 39, 40 } };
    for (const auto& line : k_Lines) {
        line.text->reset(Make<ozu_Control>(&result, ozu_UniqueId(), 5, line.y, 190, line.height, nullptr, nullptr));
        if (*line.text == nullptr)
            return result;
        (*line.text)->SetBlind(true);
        (*line.text)->SetTextFormat(text_format::k_Left | text_format::k_WordWrap);
        m_readout->AddChild(line.text->get());
    }
    return g_pUI->AddWindow(m_readout.get());
}

// ---- the selection ------------------------------------------------------------------------------------------------

static std::string Describe(const ozu_Region* region, const RECT& rect)
{
    if (region == nullptr)
        return "000, 000, 000, 000";
    char text[64];
    std::snprintf(text, sizeof text, "%d, %d, %d, %d", rect.left, rect.top, rect.right, rect.bottom);
    return text;
}

// Blanks let a long name wrap.
static std::string GetReadableName(const ozu_Region* region)
{
    const char* name = region != nullptr ? g_pUI->GetRegistry()->GetName(region) : nullptr;
    std::string text;
    for (; name != nullptr && *name != '\0'; ++name) {
        text += *name;
        if (*name == '.')
            text += ' ';
    }
    return text.empty() ? " " : text;
}

// The one place where the selection changes, also used to refresh frame and readout after the
// selected region has moved. The old rectangle must be invalidated before m_editRect is
// overwritten. A null region also ends the chain of clicks; any other leaves anchor and state
// alone, so a drag does not lose them.
void ozu_LayoutEditor::SetEditSelection(ozu_Region* region)
{
    g_pUI->InvalidateScreenRect(&m_editRect); // takes the old frame off the screen
    m_selection = region;
    m_editRect = region != nullptr ? GetScreenRectOfTree(region) : RECT {};
    if (region == nullptr)
        DropAnchor();

    const auto write = [](ozu_Control* line, const std::string& text) {
        if (line != nullptr)
            line->SetText(text.c_str());
    };
    // The first line shows the region's own rectangle in its own coordinates, the second the
    // screen area of the region with all its children. The two can differ in size.
    write(m_readoutLocal.get(), Describe(region, region != nullptr ? region->GetRect() : RECT {}));
    write(m_readoutScreen.get(), Describe(region, m_editRect));
    write(m_readoutName.get(), GetReadableName(region));
    if (m_readout != nullptr)
        m_readout->DrawTree({});
}

void ozu_LayoutEditor::DropAnchor()
{
    m_anchor = nullptr;
    m_state = State::Idle;
    m_depth = m_climb = 0;
}

// Both members are plain pointers, and clearing one without the other would leave a broken chain,
// so a match with either drops both. The region itself is not touched here.
void ozu_LayoutEditor::ForgetRegion(const ozu_Region* region)
{
    if (region == m_selection || region == m_anchor)
        SetEditSelection(nullptr);
}

// Black, white, black: seen on any ground.
void ozu_LayoutEditor::DrawEditFrame()
{
    ozu_Surface* screen = g_pUI->GetScreenSurface();
    ozu_Blitter* blitter = g_pUI->GetBlitter();
    if (m_selection == nullptr || screen == nullptr || blitter == nullptr)
        return;

    RECT ring = m_editRect;
    // Each ring is one pixel thick and lies inside the one before: {10, 10, 50, 40} is followed by
    // {11, 11, 49, 39} and {12, 12, 48, 38}.
    for (const u32 colour : { 0x000000u, 0xFFFFFFu, 0x000000u }) {
        const RECT bars[] = { { ring.left, ring.top, ring.left + 1, ring.bottom },
            { ring.left, ring.top, ring.right, ring.top + 1 }, { ring.right - 1, ring.top, ring.right, ring.bottom },
            { ring.left, ring.bottom - 1, ring.right, ring.bottom } };
        for (const RECT& bar : bars)
            blitter->Fill(screen, &bar, colour, 0);
        ring = { ring.left + 1, ring.top + 1, ring.right - 1, ring.bottom - 1 };
    }
}

// ---- the mouse ----------------------------------------------------------------------------------------------------

void ozu_LayoutEditor::DispatchMouse(ozu_Region* region, const ozu_MouseEvent& event, bool active)
{
    // The event is compared with the region's previous one, which is not updated here. A region
    // that has moved under a resting pointer counts as moved too, or m_inside would go stale. It
    // is refreshed even for an inactive region, which then gets nothing else.
    const ozu_MouseEvent& before = region->m_previousEvent;
    const bool moved = event.x != before.x || event.y != before.y || region->m_x != region->m_previousX
        || region->m_y != region->m_previousY;
    if (moved)
        region->m_inside = region->HitTest(event.x, event.y);
    if (!active)
        return;

    // The second press of a double click does nothing.
    const auto isSinglePress = [&](u32 now, u32 was, u32* lastPress) {
        // Only the change from up to down is a press. A dropped second press does not renew the
        // time: with a limit of 500, presses at 1000, 1300 and 1600 count as yes, no, yes, the
        // last being 600 after the first. Each button has its own time, but m_lastPressInside is
        // shared.
        if (now == 0 || was != 0)
            return false;
        if (region->m_lastPressInside == region->m_inside && event.time - *lastPress < region->m_doubleClickTime)
            return false;
        region->m_lastPressInside = region->m_inside;
        *lastPress = event.time;
        return true;
    };
    // Movement is handled before the release below, so that an event carrying both still moves the
    // region before its geometry is stored.
    if (moved && before.leftButton != 0)
        EditDrag(region, event);
    if (isSinglePress(event.leftButton, before.leftButton, &region->m_lastLeftPress))
        BeginEditDrag(region, event);
    if (isSinglePress(event.rightButton, before.rightButton, &region->m_lastRightPress)) {
        if (region->m_inside)
            EditSelectOnClick(region, event);
        else
            EditDeselect(region);
    }
    if (event.leftButton == 0 && before.leftButton != 0)
        EndEditDrag(region);
    if (event.rightButton == 0 && before.rightButton != 0)
        EditEndClick();
    if (!moved && event.leftButton == before.leftButton && event.rightButton == before.rightButton)
        region->OnMouseIdle(event);
}

// Children see the click before their parents: the deepest region under the pointer selects itself, and the others find
// the state changed. A click on the anchor, or within the selection, is carried from the anchor up to the next parent.
void ozu_LayoutEditor::EditSelectOnClick(ozu_Region* region, const ozu_MouseEvent& event)
{
    // Idle with an anchor means that this is a further click. The comparison is made on the
    // screen, where m_editRect lies; its right and bottom edges are outside.
    if (m_state == State::Idle && m_anchor != nullptr) {
        const POINT point = GetScreenPoint(region, event);
        const bool within = point.x >= m_editRect.left && point.x < m_editRect.right && point.y >= m_editRect.top
            && point.y < m_editRect.bottom;
        if (region == m_anchor) {
            m_state = State::Climbing;
        } else if (within) {
            // The state is still Idle, so the call finds the anchor itself and starts to climb
            // from there.
            EditSelectOnClick(m_anchor, event);
            return;
        } else {
            m_anchor = nullptr;
        }
    }
    if (m_anchor == nullptr) {
        m_anchor = region;
        m_state = State::Selecting;
        m_depth = m_climb = 0;
    }
    if (m_state == State::Climbing) {
        // m_depth is how far the last click got, m_climb how far this one has come. With A in B in
        // a window, the first click selects A and sets the depth to 1. The second starts at A,
        // takes one step and selects B, depth 2. The third takes two steps and selects the window,
        // depth 3. A fourth would have to climb past the window, so it clears the selection.
        if (m_climb < m_depth) {
            ++m_climb;
            if (IsWindow(region))
                SetEditSelection(nullptr);
            else
                EditSelectOnClick(region->GetParent(), event);
            return;
        }
        m_state = State::Selecting;
    }
    if (m_state == State::Selecting) {
        // Selected stops the parents that see the same click after this.
        m_climb = ++m_depth;
        m_state = State::Selected;
        m_drag = 0;
        // Forced, so that a blind region can be selected too.
        SetMouseCapture(region, true);
        region->RaiseInputResult(input::k_Taken);
        SetEditSelection(region);
    }
}

void ozu_LayoutEditor::EditDeselect(ozu_Region* region)
{
    // A press outside other regions means nothing. The anchor answers for the selection, which may
    // be one of its parents.
    if (region == m_anchor)
        SetEditSelection(nullptr);
}

void ozu_LayoutEditor::EditEndClick()
{
    // The next click may begin. m_depth stays, since it tells that click how far to climb.
    m_state = State::Idle;
    m_climb = 0;
}

void ozu_LayoutEditor::BeginEditDrag(ozu_Region* region, const ozu_MouseEvent& event)
{
    if (region != m_selection)
        return;

    // Saved before the drag moves anything, so that UndoEdit returns to the place at the press.
    g_LayoutEditUndo.push_back({ region, GetScreenRect(region) });
    m_grab = GetScreenPoint(region, event);
    m_state = State::Selected;
    m_drag = 0;

    // Distances from the frame, which may be larger than the region. Those of 1 to 3 grip: with
    // the frame's left edge at 100, a press at 102 takes that edge and one at 104 does not. Left
    // goes before right and top before bottom, so a narrow frame cannot give both. Outside the
    // frame m_drag stays 0, and the drag changes nothing.
    const i32 left = m_grab.x - m_editRect.left;
    const i32 top = m_grab.y - m_editRect.top;
    const i32 right = m_editRect.right - m_grab.x;
    const i32 bottom = m_editRect.bottom - m_grab.y;
    const auto grips = [](i32 distance) { return distance > 0 && distance < k_Grip; };
    if (grips(left))
        m_drag |= drag::k_Left;
    else if (grips(right))
        m_drag |= drag::k_Right;
    if (grips(top))
        m_drag |= drag::k_Top;
    else if (grips(bottom))
        m_drag |= drag::k_Bottom;
    if (m_drag == 0 && left > 0 && top > 0 && right > 0 && bottom > 0)
        m_drag = drag::k_Move;
}

void ozu_LayoutEditor::EditDrag(ozu_Region* region, const ozu_MouseEvent& event)
{
    if (m_state != State::Selected || region != m_selection)
        return;

    const POINT point = GetScreenPoint(region, event);
    const i32 dx = point.x - m_grab.x;
    const i32 dy = point.y - m_grab.y;
    // Dragging the left or top edge outwards is negative movement but positive growth, hence the
    // sign. With x 100 and width 50, dx = -10 gives x 90 and width 60, and the right edge stays at
    // 150.
    const i32 wider = m_drag & drag::k_Left ? -dx : m_drag & drag::k_Right ? dx : 0;
    const i32 higher = m_drag & drag::k_Top ? -dy : m_drag & drag::k_Bottom ? dy : 0;
    // An edge that would come too close to its opposite stays, and is measured from the old grab point again.
    if ((wider != 0 && region->GetWidth() + wider < k_SmallestSize)
        || (higher != 0 && region->GetHeight() + higher < k_SmallestSize))
        return;

    region->Offset(m_drag & (drag::k_Move | drag::k_Left) ? dx : 0, m_drag & (drag::k_Move | drag::k_Top) ? dy : 0);
    if (wider != 0 || higher != 0)
        region->Resize(region->GetWidth() + wider, region->GetHeight() + higher);
    // The next step is measured from here, so dx and dy are the movement since the last step
    // taken, not since the press.
    m_grab = point;
    SetEditSelection(region);
    region->SetDirty(dirty::k_Redraw);
}

void ozu_LayoutEditor::EndEditDrag(ozu_Region* region)
{
    if (region != m_selection)
        return;

    RedrawParent(region);
    // The geometry setters turn pixels into the stored unit and anchor. Doing this once, at the
    // end, leaves the stored values alone while the drag goes on.
    ozu_Dimension* geometry = region->GetGeometry();
    if (m_drag & (drag::k_Move | drag::k_Left | drag::k_Top)) {
        geometry->SetX(region->GetX());
        geometry->SetY(region->GetY());
    }
    if (!(m_drag & drag::k_Move)) {
        geometry->SetWidth(region->GetWidth());
        geometry->SetHeight(region->GetHeight());
    }
    m_drag = 0;
    SaveGeometry(region);
}

// ---- changes by program code --------------------------------------------------------------------------------------

void ozu_LayoutEditor::MoveEditSelectionEdges(i32 left, i32 top, i32 right, i32 bottom)
{
    if (m_selection == nullptr)
        return;

    ozu_Dimension* geometry = m_selection->GetGeometry();
    // left and top shift the whole region, and the size takes the difference to right and bottom.
    // (1, 0, 1, 0) moves it by one pixel, (0, 0, 1, 0) widens it by one, and (1, 0, 0, 0) moves
    // the left edge alone.
    if (left != 0 || top != 0) {
        m_selection->Offset(left, top);
        geometry->SetX(m_selection->GetX());
        geometry->SetY(m_selection->GetY());
    }
    if (right != left || bottom != top) {
        m_selection->Resize(m_selection->GetWidth() + right - left, m_selection->GetHeight() + bottom - top);
        // Read back from the region, since Resize does not let a size fall below 0.
        geometry->SetWidth(m_selection->GetWidth());
        geometry->SetHeight(m_selection->GetHeight());
    }
    SetEditSelection(m_selection);
    RedrawParent(m_selection);
    SaveGeometry(m_selection);
}

void UndoEdit()
{
    if (g_LayoutEditUndo.empty())
        return;

    // A copy, because pop_back destroys the record.
    const auto [region, saved] = g_LayoutEditUndo.back();
    g_LayoutEditUndo.pop_back();
    const RECT now = GetScreenRect(region);
    const i32 width = saved.right - saved.left;
    const i32 height = saved.bottom - saved.top;
    ozu_Dimension* geometry = region->GetGeometry();
    // The values are compared one by one, so that geometry which did not change is not converted
    // again. A difference on the screen can be applied to the region's own position, as both
    // differ by a fixed offset.
    if (saved.left != now.left) {
        region->Offset(saved.left - now.left, 0);
        geometry->SetX(region->GetX());
    }
    if (saved.top != now.top) {
        region->Offset(0, saved.top - now.top);
        geometry->SetY(region->GetY());
    }
    if (width != region->GetWidth()) {
        region->Resize(width, region->GetHeight());
        geometry->SetWidth(width);
    }
    if (height != region->GetHeight()) {
        region->Resize(width, height);
        geometry->SetHeight(height);
    }
    // The editor may be gone by now; the undo works without it.
    if (g_pUI->GetLayoutEditor() != nullptr)
        g_pUI->GetLayoutEditor()->SetEditSelection(region);
    RedrawParent(region);
}

void ClearEditUndo()
{
    g_LayoutEditUndo.clear();
}

void ForgetEditUndo(const ozu_Region* region)
{
    // Takes out all records of the region, as several drags may have left one each.
    std::erase_if(g_LayoutEditUndo, [&](const EditUndoRecord& record) { return record.region == region; });
}
