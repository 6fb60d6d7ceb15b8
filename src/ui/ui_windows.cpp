// The windows of the UI root: their order from the front to the back, and what of them must be shown again.
#include "core/base/rect.h"
#include "ui/control.h"
#include "ui/layout_editor.h"
#include "ui/ui.h"
#include "ui/window.h"

// The cast is unchecked, so whatever is put into m_children must be an ozu_Window. Null comes
// through as null, which RemoveWindow relies on after a failed FindChild.
static ozu_Window* AsWindow(ozu_Region* region)
{
    return static_cast<ozu_Window*>(region);
}

i32 ozu_UI::AddChild(ozu_Region* window)
{
    return AddWindow(AsWindow(window));
}

void ozu_UI::RemoveChild(i32 id)
{
    RemoveWindow(id);
}

i32 ozu_UI::AddWindow(ozu_Window* window)
{
    if (window == nullptr)
        return result::k_Missing;

    // The list runs from front to back with falling layers. The walk passes the larger layers and
    // stops at the first equal or smaller one, so a newcomer lands in front of its peers: with
    // layers 6, 2, 0 a new window of layer 2 goes between 6 and the old 2. An id already in the
    // list is not inserted again.
    if (FindChild(window->GetId()) == nullptr) {
        auto position = m_children.GetHeadPosition();
        while (position != nullptr && AsWindow(position->value)->GetLayer() > window->GetLayer())
            m_children.GetNext(position);
        if (position != nullptr)
            m_children.InsertBefore(position, window);
        else
            m_children.AddTail(window);
    }
    MarkChanged(*window);
    window->SetParent(this);
    window->IgnorePress();
    window->DrawTree({});
    return result::k_Ok;
}

static void HideTips(const ozu_Region& region)
{
    for (ozu_Region* child : region.GetChildren()) {
        static_cast<ozu_Control*>(child)->HideTipWindow();
        HideTips(*child);
    }
}

void ozu_UI::RemoveWindow(i32 id)
{
    ozu_Window* window = AsWindow(FindChild(id));
    if (window == nullptr)
        return;

    window->ReleaseSurfaces();
    // A control that loses the mouse may take a window of its own off the screen.
    window->ResetMouseStateTree();
    if (m_tabPosition != nullptr && m_tabPosition->GetOwnerWindow() == window)
        m_tabPosition = nullptr;
    HideTips(*window);
    DropWindow(window);
    // With no parent left, the window's destructor does not ask the UI root to forget it a second
    // time.
    window->SetParent(nullptr);
}

// Ends the walk of the input that did it. A tip is none of its business.
void ozu_UI::MarkChanged(const ozu_Window& window)
{
    if (window.GetLayer() != ozu_Window::k_TipLayer)
        m_childrenChanged = true;
}

void ozu_UI::DropWindow(const ozu_Region* window)
{
    for (auto position = m_children.GetHeadPosition(); position != nullptr; m_children.GetNext(position)) {
        if (position->value == window) {
            // The loop steps on from position, so it must end at once when that entry is gone.
            m_children.RemoveAt(position);
            break;
        }
    }
    const RECT rect = window->GetRect();
    InvalidateScreenRect(&rect);
    // A region that is no window, or whose ozu_Window part is already destroyed, has no layer to
    // read, so its change is counted in any case.
    if (const auto* whole = dynamic_cast<const ozu_Window*>(window))
        MarkChanged(*whole);
    else
        m_childrenChanged = true;
}

// The walk finds the first window of the same layer, so the window does not pass a larger one.
// With A, B, C in one layer, raising C gives C, A, B and returns A, which was in front before. A
// window already there, or not in the list, is returned itself.
ozu_Window* ozu_UI::BringToFront(ozu_Window* window)
{
    auto front = m_children.GetHeadPosition();
    while (front != nullptr && AsWindow(front->value)->GetLayer() != window->GetLayer())
        m_children.GetNext(front);
    const auto old = m_children.Find(window);
    if (old == nullptr || front == old)
        return window;

    m_childrenChanged = true;
    m_children.InsertBefore(front, window);
    m_children.RemoveAt(old);
    const RECT rect = window->GetRect();
    InvalidateScreenRect(&rect);
    return AsWindow(front->value);
}

void ozu_UI::BringToFrontById(i32 id)
{
    if (ozu_Region* window = FindChild(id))
        BringToFront(AsWindow(window));
}

void ozu_UI::ShowWindowById(i32 id)
{
    if (ozu_Region* window = FindChild(id))
        window->ShowTree();
}

void ozu_UI::HideWindowById(i32 id)
{
    if (ozu_Region* window = FindChild(id))
        window->HideTree();
}

void ozu_UI::ForgetRegion(const ozu_Region* region)
{
    if (m_tabPosition == region)
        m_tabPosition = nullptr;
    ForgetEditUndo(region);
    if (m_layoutEditor != nullptr)
        m_layoutEditor->ForgetRegion(region);
    if (region->GetParent() == this)
        DropWindow(region);
}

// ---- what must be shown again -------------------------------------------------------------------------------------

void ozu_UI::InvalidateRect(i32 left, i32 top, i32 right, i32 bottom)
{
    RECT rect { left, top, right, bottom };
    const RECT screen { 0, 0, m_width, m_height };
    if (ozu_Rect::Clip(&rect, &screen))
        m_dirtyList->AddRect(&rect);
}

void ozu_UI::InvalidateScreenRect(const RECT* rect)
{
    if (rect != nullptr)
        InvalidateRect(rect->left, rect->top, rect->right, rect->bottom);
    else
        InvalidateRect(0, 0, m_width, m_height);
}

void ozu_UI::InvalidateAll(const RECT* rect)
{
    // Null drops what is pending for the screen and for the windows before one rectangle covers
    // the whole screen; a given rectangle is just added.
    if (rect == nullptr)
        ResetDirtyLists();
    InvalidateScreenRect(rect);
}

void ozu_UI::ResetDirtyLists()
{
    m_dirtyList->Clear();
    for (ozu_Region* window : m_children)
        AsWindow(window)->GetDirtyList().Clear();
}
