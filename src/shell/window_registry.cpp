/*
 * Builds windows and their controls from catalogue rows, keeps them by number, and takes them
 * apart again. The registry's arrays own the objects, while the UI and the parent regions work
 * with bare pointers, so each object is detached from its parent before its slot is reset. Showing
 * creates a window on first use and later only unhides it. Building goes through a window's
 * control rows forwards and destruction backwards, because a control's parent has to be there for
 * as long as the control is.
 */
#include "shell/window_registry.h"

#include "controls/button.h"
#include "core/base/debug_log.h"
#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"
#include "ui/window.h"

#include <ranges>

WindowRegistry::WindowRegistry(ShellApp& app)
    : m_shell(app)
{ }

WindowRegistry::~WindowRegistry() = default;

// Null for a number that the table does not have.
template <class Table> static auto* Look(const Table& table, i32 id)
{
    // A valid number whose slot is still empty gives null as well.
    return id >= 0 && id < static_cast<i32>(table.size()) ? table[id].get() : nullptr;
}

ozu_Window* WindowRegistry::GetWindow(i32 window) const
{
    return Look(m_ppWindows, window);
}

ozu_Control* WindowRegistry::GetControl(i32 control) const
{
    return Look(m_ppControls, control);
}

bool WindowRegistry::IsReady() const
{
    return g_pUI != nullptr && m_shell.GetApp() != nullptr;
}

// ---- shown and hidden -----------------------------------------------------------------------------------------------

void WindowRegistry::ShowWindowById(i32 id)
{
    ozu_Window* window = GetWindow(id);
    if (window == nullptr) {
        // Creation ends with TellShown itself, so the row's shown function runs once on this path
        // too. A window that is already visible is left alone and nothing is told.
        CreateWindowById(id);
    } else if (window->IsHidden()) {
        window->ShowTree();
        TellShown(*FindWindowRow(id));
    }
}

void WindowRegistry::TellShown(const WindowRow& row)
{
    if (row.shown != nullptr)
        row.shown(m_shell, row.window);
}

void WindowRegistry::HideWindowById(i32 id)
{
    if (IsWindowShown(id))
        GetWindow(id)->HideTree();
}

void WindowRegistry::RaiseWindowById(i32 id)
{
    if (ozu_Window* window = GetWindow(id))
        g_pUI->BringToFront(window);
}

bool WindowRegistry::IsWindowShown(i32 id) const
{
    const ozu_Window* window = GetWindow(id);
    return window != nullptr && !window->IsHidden();
}

// ---- put together ---------------------------------------------------------------------------------------------------

// What cannot be made is left out with all that lies in it, and everybody who asks for it gets null.
void WindowRegistry::LogMissing(const char* block, i32 result)
{
    DebugLog("The layout gives no usable \"%s\": result %d", block, result);
}

void WindowRegistry::CreateWindowById(i32 id)
{
    const WindowRow* row = FindWindowRow(id);
    // An existing window is kept; making it again would delete it while the UI still points to it.
    if (row == nullptr || !IsReady() || GetWindow(id) != nullptr)
        return;

    ozu_Window* window = MakeWindow(*row);
    if (window == nullptr)
        return;
    // Rows are taken in table order, so a parent control has to stand before the controls inside
    // it.
    for (const ControlRow& control : row->controls)
        AddControl(control, *window);
    // Runs when all controls are in place, and before the window is reported as shown.
    if (row->fill != nullptr)
        row->fill(m_shell, id);
    TellShown(*row);
}

ozu_Window* WindowRegistry::MakeWindow(const WindowRow& row)
{
    i32 result = result::k_Ok;
    ozu_Window* window = row.make(&result, g_WindowNames[row.window], m_shell.GetDepth(), row.layer, m_shell);
    if (window == nullptr) {
        LogMissing(g_WindowNames[row.window], result);
        return nullptr;
    }
    m_ppWindows[row.window].reset(window);
    g_pUI->AddWindow(window);

    // The treatments are bits and can be combined. Title alone brings the colour key, transparency
    // and blindness; the blind bit brings only the last.
    if (row.treatment & treatment::k_Modal)
        window->SetModal(true);
    if (row.treatment & treatment::k_CloseOnOutsideClick)
        window->SetCloseOnOutsideClick(true);
    if (row.treatment & treatment::k_Title) {
        window->SetChromaKey(255, 0, 255);
        window->SetTransparent(true, false);
    }
    if (row.treatment & (treatment::k_Title | treatment::k_Blind))
        window->SetBlind(true);
    return window;
}

void WindowRegistry::AddControl(const ControlRow& row, ozu_Window& window)
{
    ozu_Region* parent
        = row.parent == ControlRow::k_InWindow ? &window : static_cast<ozu_Region*>(GetControl(row.parent));
    // The parent could not be made or comes later in the table. The control is left out, and so is
    // whatever names it as parent.
    if (parent == nullptr)
        return;
    i32 result = result::k_Ok;
    ozu_Control* control = row.make(&result, g_ControlPaths[row.control]);
    if (control == nullptr) {
        LogMissing(g_ControlPaths[row.control], result);
        return;
    }
    m_ppControls[row.control].reset(control);
    parent->AddChild(control);

    // The row is captured by reference and has to outlive the callback. A use function gets every
    // event and takes precedence; a click function hears of clicks only, and only where there is
    // no use function.
    const auto answer = [this, &row](ozu_Control* region, i32 event, std::intptr_t data) {
        if (row.action.use != nullptr)
            row.action.use(m_shell, { row.control, region, event, data, row.serves });
        else if (row.action.click != nullptr && event == ozu_Button::k_Clicked)
            row.action.click(m_shell);
    };
    control->SetCallback(answer, nullptr);
}

// ---- taken apart ----------------------------------------------------------------------------------------------------

void WindowRegistry::DestroyWindowById(i32 id)
{
    ozu_Window* window = GetWindow(id);
    if (window == nullptr || !IsReady())
        return;
    // Backwards, so that inner controls go before the ones that hold them.
    for (const ControlRow& control : FindWindowRow(id)->controls | std::views::reverse)
        RemoveControl(control);
    // The UI has to let go first, as the reset deletes the window.
    g_pUI->RemoveChild(window->GetId());
    m_ppWindows[id].reset();
}

void WindowRegistry::RemoveControl(const ControlRow& row)
{
    ozu_Control* control = GetControl(row.control);
    if (control == nullptr)
        return;
    // From here on, nothing that the removal sets off can reach the row's action.
    control->SetCallback(nullptr, nullptr);
    // The control has to be alive for this, so its rows go before it is detached and deleted.
    DeleteRowsOf(control);
    control->GetParent()->RemoveChild(control->GetId());
    m_ppControls[row.control].reset();
}

void WindowRegistry::DestroyAllWindows()
{
    // Numbers without a window are passed over. It needs the UI and the application window to be
    // there still, since DestroyWindowById does nothing without them.
    for (i32 id = 0; id < window_id::k_Count; ++id)
        DestroyWindowById(id);
}
