/*
 * Shows one row of a list box and lets the player choose another in a popup window. A press on the
 * control or on its button ends in ShowPopup, which adds the popup to the UI root or takes it
 * away; whether it is open is asked of the root and not stored. A choice comes back through the
 * list box's callback to TakeListSelection, which updates the shown row, closes the popup and only
 * then tells the action. The shown row is not copied: drawing borrows it from the list box, and
 * Tick watches whether another row has taken its index.
 */
#include "controls/drop_down.h"

#include "controls/button.h"
#include "controls/list_box.h"
#include "controls/parts.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "core/base/run_reset.h"
#include "ui/registry.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

// The layer of the list's window, without and with a layout block of its own.
static constexpr u32 k_PlainLayer = 4;
static constexpr u32 k_LayoutLayer = 5;

static ozu_DropDown* g_pLastOpened = nullptr; // a press elsewhere closes it: no other one is open
static const RunReset k_Reset { [] { g_pLastOpened = nullptr; } };

ozu_DropDown::ozu_DropDown(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    // Each step runs only if the one before left k_Ok, so after a failure some parts may be null.
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
    if (*result == result::k_Ok)
        *result = CreateChildren(block);
}

// Defined here because deleting the parts needs their full types, which the header only declares.
ozu_DropDown::~ozu_DropDown() = default;

i32 ozu_DropDown::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;
    // A size of 0 keeps the default. The button's own width, if it has one, replaces either in
    // CreateChildren.
    if (const i32 size = block->GetInt("buttonsize"))
        m_buttonSize = size;
    const i32 height = block->GetInt("windowsize");
    // Without a height of its own, the list is as tall as the control is wide. A window block in
    // the layout overrides this later.
    m_popupHeight = height != 0 ? height : GetWidth();
    m_alwaysPopup = block->GetBool("alwayspopup");
    return result::k_Ok;
}

// ---- the parts ----------------------------------------------------------------------------------------------------

i32 ozu_DropDown::CreateChildren(const char* block)
{
    i32 result = result::k_Ok;
    const std::string pane = std::string(block) + ".staticpane";
    if (LdlBlockExists(pane.c_str())) {
        m_staticPane.reset(Make<ozu_Static>(&result, ozu_UniqueId(), pane.c_str()));
        if (m_staticPane == nullptr)
            return result;
        // Its name alone would make it a child for good.
        ozu_Ldl::Unregister(m_staticPane.get());
    }

    // Only the press itself toggles. The repeats of a held button carry 1, 2 and so on, and would
    // open and close the list over and over.
    m_button = MakePart<ozu_Button>(&result, block, "button", [this](ozu_Control*, i32 event, std::intptr_t repeats) {
        if (event == ozu_Button::k_Pressed && repeats == 0)
            TogglePopup();
    });
    if (m_button == nullptr)
        return result::k_NoMemory;
    if (m_button->GetWidth() != 0)
        m_buttonSize = m_button->GetWidth();
    AddChild(m_button.get());
    ArrangeButton();

    // Comes after the button, whose size goes into the popup's width, and before SetShownIndex,
    // which asks the list box for a row.
    if (CreatePopup(block) != result::k_Ok)
        return result::k_NoMemory;
    SetShownIndex(-1);
    return result::k_Ok;
}

i32 ozu_DropDown::CreatePopup(const char* block)
{
    i32 result = result::k_Ok;
    const std::string name = std::string(block) + ".window";
    if (LdlBlockExists(name.c_str())) {
        m_popup.reset(Make<ozu_Window>(&result, ozu_UniqueId(), name.c_str(), 0u, k_LayoutLayer));
        if (m_popup == nullptr)
            return result;
        ozu_Ldl::Unregister(m_popup.get());
        m_popupHeight = m_popup->GetHeight();
        // The height is the layout's, but the width is that of the control and its button
        // together: 120 and 10 give 130.
        m_popup->Resize(m_width + m_buttonSize, m_popupHeight);
    } else {
        m_popup.reset(
            Make<ozu_Window>(&result, ozu_UniqueId(), 0, 0, m_width + m_buttonSize, m_popupHeight, 0u, k_PlainLayer));
        if (m_popup == nullptr)
            return result;
    }

    m_listBox = MakePart<ozu_ListBox>(&result, name.c_str(), "listbox", [this](ozu_Control*, i32 event, std::intptr_t) {
        if (event == ozu_ListBox::k_Chosen)
            TakeListSelection();
    });
    if (m_listBox == nullptr)
        return result;
    m_listBox->SetSelectionRequired(true);
    m_popup->AddChild(m_listBox.get());
    PositionPopup();
    return result::k_Ok;
}

// The button stands just right of the control's own width, in coordinates relative to the control.
void ozu_DropDown::ArrangeButton()
{
    m_button->Resize(m_buttonSize, m_height);
    m_button->Move(m_width, 0);
}

void ozu_DropDown::PositionPopup()
{
    // Without an owner window there is no place on the screen yet, so only the list is laid out.
    // ShowPopup calls this again before it opens.
    if (m_ownerWindow != nullptr) {
        POINT corner = { m_x, m_y + m_height };
        ToScreenPoint(&corner);
        m_popup->Move(corner.x, corner.y);
    }
    // The list gets its full size first, because only then does its ranger tell whether there is
    // anything to scroll. If there is, the list gives up the width of the scroll bar: 130 less 16
    // leaves 114.
    m_listBox->Resize(m_popup->GetWidth(), m_popupHeight);
    if (m_listBox->GetVerticalRanger().GetMaxValue().y != 0)
        m_listBox->Resize(m_popup->GetWidth() - m_listBox->GetRangerThickness(), m_popupHeight);
    m_listBox->Move(0, 0);
}

void ozu_DropDown::Resize(i32 width, i32 height)
{
    ozu_Control::Resize(width, height);
    ArrangeButton();
    PositionPopup();
}

// ---- rows ---------------------------------------------------------------------------------------------------------

void ozu_DropDown::AddItem(ozu_Control* row)
{
    m_listBox->AddItem(row);
    if (IsLive(this)) // the first row is selected at once, and the action hears of it
        SetShownIndex(m_listBox->GetSelectedIndex());
}

i32 ozu_DropDown::SetShownIndex(i32 index)
{
    if (m_staticPane != nullptr) {
        // The static pane is a child just while the index has no row. The list's own selection is
        // not touched.
        if (m_listBox->GetItem(index) == nullptr)
            AddChild(m_staticPane.get());
        else
            RemoveChild(m_staticPane->GetId());
    }
    SetDirty(dirty::k_Redraw);
    return std::exchange(m_shownIndex, index);
}

void ozu_DropDown::TakeListSelection()
{
    SetShownIndex(m_listBox->GetSelectedIndex());
    ShowPopup(false);
    // Comes last, since the action may do anything with this control, even delete it.
    Notify(k_Chosen, 0);
}

// Rows come and go in the list box, which is not there to be seen.
void ozu_DropDown::Tick()
{
    // Compares rows, not indices: when rows are removed, a different one can stand at the same
    // index.
    if (m_listBox->GetItem(m_shownIndex) != m_drawnRow)
        SetDirty(dirty::k_Redraw);
    ozu_Control::Tick();
}

// ---- the popup ----------------------------------------------------------------------------------------------------

bool ozu_DropDown::IsPopupOpen() const
{
    return m_popup != nullptr && g_pUI->FindChild(m_popup->GetId()) != nullptr;
}

void ozu_DropDown::ShowPopup(bool show)
{
    if (show == IsPopupOpen())
        return;
    if (!show) {
        // The window only leaves the UI root; m_popup still owns it for the next opening.
        g_pUI->RemoveWindow(m_popup->GetId());
        if (g_pFocusControl == this || g_pFocusControl == m_button.get()) // Enter is for what is typed now
            g_pFocusControl->DropFocus();
    } else if (m_alwaysPopup || m_listBox->GetRowCount() > 1) {
        // Placed anew at each opening, as the control or its window may have moved since.
        PositionPopup();
        RaisePopup();
        g_pUI->AddWindow(m_popup.get());
        g_pLastOpened = this;
    }
}

// Above the window that it belongs to: the press that opens it brings that one to the front of its layer.
void ozu_DropDown::RaisePopup()
{
    const u32 above = m_ownerWindow != nullptr ? m_ownerWindow->GetLayer() + 1 : 0;
    // The popup is raised but not lowered: with its own layer 4 and an owner on layer 2 it stays
    // on 4. If the layer above the owner is the one for tips, it takes the next.
    m_popup->SetLayer(std::max(m_popup->GetLayer(), above == ozu_Window::k_TipLayer ? above + 1 : above));
}

void ozu_DropDown::TogglePopup()
{
    ShowPopup(!IsPopupOpen());
}

bool ozu_DropDown::CloseOpenOne()
{
    // The pointer is not cleared when its control is destroyed, so IsLive has to come before any
    // use of it.
    if (!IsLive(g_pLastOpened) || !g_pLastOpened->IsPopupOpen())
        return false;
    g_pLastOpened->ShowPopup(false);
    return true;
}

// Also when the control is hidden, or leaves the screen with its window.
void ozu_DropDown::ResetMouseState()
{
    ShowPopup(false);
    ozu_Control::ResetMouseState();
}

// ---- the mouse ----------------------------------------------------------------------------------------------------

void ozu_DropDown::OnLeftDownInside(const ozu_MouseEvent&)
{
    m_choosing = false;
    BeginPress();
    TogglePopup();
}

bool ozu_DropDown::IsOnRows(const ozu_MouseEvent& event) const
{
    // From the window to the screen and from there into the popup, which is a window of its own.
    // The scroll bar lies outside the list box's width and does not count as rows.
    POINT point = { event.x, event.y };
    ToScreenPoint(&point);
    return m_listBox->HitTest(point.x - m_popup->GetX(), point.y - m_popup->GetY());
}

// The button sees to its presses itself, and has opened or closed the list by now.
bool ozu_DropDown::IsOnButton(const ozu_MouseEvent& event) const
{
    return m_button->HitTest(event.x - m_x, event.y - m_y);
}

void ozu_DropDown::OnLeftDownOutside(const ozu_MouseEvent& event)
{
    m_choosing = false;
    // Closing the list here for a press on the button would undo or repeat what the button's own
    // callback does.
    if (!IsPopupOpen() || IsOnButton(event))
        return;
    // Kept for the release, which closes the list only if the press began on the rows, too.
    // Dragging from the scroll bar onto a row leaves it open.
    m_choosing = IsOnRows(event);
    POINT point = { event.x, event.y };
    ToScreenPoint(&point);
    if (!m_popup->HitTestPoint(&point))
        ShowPopup(false);
    RaiseInputResult(input::k_Handled);
}

void ozu_DropDown::OnLeftUpInside(const ozu_MouseEvent& event)
{
    Disengage();
    ozu_Control::OnLeftUpInside(event);
}

void ozu_DropDown::OnLeftUpOutside(const ozu_MouseEvent& event)
{
    Disengage();
    if (!IsPopupOpen() || IsOnButton(event))
        return;
    // Choosing another row closes the list through TakeListSelection; this covers the row that was
    // already selected.
    if (m_choosing && IsOnRows(event)) // the row that was chosen before reports nothing
        ShowPopup(false);
    RaiseInputResult(input::k_Handled);
}

// ---- drawing ------------------------------------------------------------------------------------------------------

void ozu_DropDown::Draw(const PaintRequest& paint)
{
    ozu_Control::Draw(paint);
    DrawShownRow(paint);
}

// The row itself, which stays where it is in the list.
void ozu_DropDown::DrawShownRow(const PaintRequest& paint)
{
    ozu_Control* row = m_listBox->GetItem(m_shownIndex);
    // Noted even when there is no row, else Tick would ask for a redraw each time.
    m_drawnRow = row;
    if (row == nullptr)
        return;

    const RECT face = GetSurfaceRect(paint.dx, paint.dy);
    POINT origin = { row->GetX(), row->GetY() };
    row->ToWindowPoint(&origin);
    // The list hides what is not on view there.
    const bool wasHidden = row->IsHidden();
    if (wasHidden)
        row->ShowTree();
    // The offset moves the row from its place in the list's window to the face of the control:
    // with the face at 300 and the row at 12, it is drawn 288 further right.
    row->DrawTree({ paint.surface, face.left - origin.x, face.top - origin.y });
    // A row that was on view in the open list must stay so; only one shown for this drawing is
    // hidden again.
    if (wasHidden)
        row->HideTree();
    // Marks the size of the row, which may differ from that of the control.
    MarkDrawn(paint, { face.left, face.top, face.left + row->GetWidth(), face.top + row->GetHeight() });
}
