// A new control for the chosen action: the next key, button or movement, or one from the list of all of them.
#include "bindings/bindings_manager.h"
#include "controls/switch.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "media/input/input.h"
#include "media/input/mouse.h"
#include "platform/keys.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"
#include "ui/ui.h"

#include <algorithm>

using namespace control_id;

// How often each axis of the mouse has moved. Only a hand that goes on moving means it.
static std::array<i32, 3> g_MouseAxisCounts {};
// BindMouse compares with "greater than", so the first four movements on an axis are merely
// counted and the fifth is taken.
static constexpr i32 k_MeantMovements = 3;
static const RunReset k_Reset { [] { g_MouseAxisCounts = {}; } };

// Each modifier pairs an action, whose record supplies the name used as the link, with the scan
// codes of its two keys. Order matters when several are held: with Ctrl and Shift both down,
// GetHeldModifier meets Ctrl first and returns that name alone.
static constexpr struct
{
    i32 action;
    u8 left, right;
} k_Modifiers[] = {
    { action::k_Ctrl, plat::k_ScanLeftCtrl, plat::k_ScanRightCtrl },
    { action::k_Alt, plat::k_ScanLeftAlt, plat::k_ScanRightAlt },
    { action::k_Shift, plat::k_ScanLeftShift, plat::k_ScanRightShift },
};

// As devices count the directions of a hat.
static constexpr HatDirection k_HatObjects[]
    = { HatDirection::Up, HatDirection::Down, HatDirection::Left, HatDirection::Right };

// The two actions that have to follow an axis. Keys, hats and mouse buttons are refused for them.
static bool IsReticle(i32 action)
{
    return action == action::k_TargetReticleX || action == action::k_TargetReticleY;
}

// ---- waiting --------------------------------------------------------------------------------------------------------

static void ShowWaiting(ShellApp& app, bool waiting)
{
    // Setting the switch can look like a click on it. The guard lasts to the end of the function
    // and makes Action_bindings_config_bind_switch ignore such a report; without it the program
    // could start a capture itself.
    const ArrangingBindings arranging;
    TurnSwitch(app, k_BindingsConfigWindow_BkgndBindSwitchBind, waiting);
    // The pointer is still there when the player presses the mouse button that he wants.
    if (ozu_Control* lamp = app.GetWindows().GetControl(k_BindingsConfigWindow_BkgndBindSwitchBind))
        lamp->SetFrozen(waiting);
}

// Starts the capture, or takes it up again after input that did not settle anything. The list is
// not checked for null: callers come here with a selected action, and GetSelectedBinding gives one
// only when the list exists.
static void Wait(ShellApp& app)
{
    GetBindingsList(app)->StartCapturing();
    ShowWaiting(app, true);
}

// Unlike Wait, this may be called before the page has its list. Clearing the counts makes the next
// capture start from zero, so movements of an abandoned one do not add up with later ones.
void StopCapture(ShellApp& app)
{
    if (DoubleClickListBox* list = GetBindingsList(app))
        list->StopCapturing();
    g_MouseAxisCounts = {};
    ShowWaiting(app, false);
}

void Action_bindings_config_bind_switch(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOn && !ArrangingBindings::IsGoingOn() && GetSelectedBinding(app) >= 0)
        Wait(app);
}

// ---- what came ------------------------------------------------------------------------------------------------------

static void Refuse(ShellApp& app)
{
    // The capture ends before the error window opens, so the list no longer waits for input while
    // the player answers it.
    StopCapture(app);
    OpenShellWindow(app, window_id::k_DlgBindingsError);
}

// The common end of a successful choice, whether caught or picked from the list. The link is the
// display name of the held modifier, or empty for none.
static void Bind(ShellApp& app, i32 action, const std::string& control, const std::string& link = "")
{
    BindingsManager& bindings = GetBindings(app);
    // Has to come before AssignBinding, or undo would keep the new control instead of the one it
    // replaces.
    bindings.SaveBindingForUndo(action);
    bindings.AssignBinding(action, control, link);
    StopCapture(app);
    ShowUndoButton(app);
    RefillBindingsList(app);
}

static std::string GetHeldModifier(ShellApp& app)
{
    // Indexed by scan code. The codes in k_Modifiers are u8, so they cannot reach past the 256
    // entries.
    u8 keys[256] {};
    g_pUI->GetKeyboard()->GetState(keys);
    for (const auto& modifier : k_Modifiers) {
        if (keys[modifier.left] != 0 || keys[modifier.right] != 0)
            return GetBindings(app).GetRecord(modifier.action).displayName;
    }
    return {};
}

// A modifier alone is never bound here. Pressing Ctrl leads back to Wait; if K follows while Ctrl
// is still down, K is bound with Ctrl's display name as its link. If Ctrl was let go before, the
// link is empty.
static void BindKey(ShellApp& app, i32 action, const ozu_KeyEvent& key)
{
    const auto isThis
        = [&](const auto& modifier) { return key.scanCode == modifier.left || key.scanCode == modifier.right; };
    if (std::ranges::any_of(k_Modifiers, isThis)) {
        Wait(app); // for the key that it is held with
        return;
    }
    const std::string link = GetHeldModifier(app);
    // The reserved check takes the device's own key name together with the link, while Bind gets
    // the translated name.
    if (IsReticle(action) || BindingsManager::IsReservedBinding(key.name, link))
        Refuse(app);
    else
        Bind(app, action, GetBindings(app).GetNames().TranslateBindingName(key.name), link);
}

static void BindStick(ShellApp& app, i32 action, const ozu_JoystickEvent& stick)
{
    const ControlNames& names = GetBindings(app).GetNames();
    const auto number = static_cast<i32>(stick.joystick);

    // Object numbers run from axes through hats to buttons. The offset from the first hat object
    // indexes k_HatObjects, so the hat range must not be wider than its four entries.
    if (stick.object >= stick.k_FirstHatObject && stick.object < stick.k_FirstButtonObject) {
        if (IsReticle(action))
            Refuse(app);
        else
            Bind(app, action, names.GetHatControl(number, k_HatObjects[stick.object - stick.k_FirstHatObject]));
        return;
    }
    const bool isAxis = stick.object < stick.k_FirstHatObject;
    // An axis that moves while the action takes none is passed over and the wait goes on, so
    // touching the stick on the way to a button does not end the capture. The vertical reticle
    // accepts object 1 and nothing else.
    if (isAxis && !GetBindings(app).GetRecord(action).axisCapable)
        Wait(app);
    else if (action == action::k_TargetReticleY && stick.object != 1)
        Refuse(app);
    else
        Bind(app, action, names.TranslateBindingName(GetStickControl(number, stick.name)));
}

static void BindMouse(ShellApp& app, i32 action, const ozu_MouseEvent& mouse)
{
    constexpr i32 k_VerticalAxis = 1;
    const i32 object = mouse.lastInput;
    const bool isAxis = object < static_cast<i32>(g_MouseAxisCounts.size());
    // Decided before anything is counted: a reticle takes no mouse button, and the vertical one
    // takes axis 1 alone.
    if ((IsReticle(action) && !isAxis) || (action == action::k_TargetReticleY && object != k_VerticalAxis)) {
        Refuse(app);
        return;
    }
    // With counts at zero, movements one to four along one axis raise its count to 4 and wait
    // again; the fifth finds 4 > 3 and goes on below. Buttons skip the counting.
    const bool isMeant = std::ranges::any_of(g_MouseAxisCounts, [](i32 count) { return count > k_MeantMovements; });
    if (isAxis && !isMeant) {
        ++g_MouseAxisCounts[static_cast<std::size_t>(object)];
        Wait(app);
        return;
    }
    // From here the input is settled, so the counts start afresh. An action that takes no axis
    // goes on waiting, one that takes axes but is no reticle refuses the mouse axis, and buttons
    // are bound.
    g_MouseAxisCounts = {};
    if (isAxis && !GetBindings(app).GetRecord(action).axisCapable)
        Wait(app);
    else if (isAxis && !IsReticle(action))
        Refuse(app);
    else
        Bind(app, action, GetBindings(app).GetNames().TranslateBindingName(std::string(k_Mouse) + " " + mouse.name));
}

void Action_bindings_config_bindingslb(ShellApp& app, const Use& use)
{
    // This is an action number, not a row, so it stays right when Bind refills the list.
    const i32 selected = GetSelectedBinding(app);
    if (ArrangingBindings::IsGoingOn() || selected < 0)
        return;
    switch (use.event) {
    case DoubleClickListBox::k_Chosen: RefreshBindingsControls(app); break;
    case DoubleClickListBox::k_CatchBegins: ShowWaiting(app, true); break;
    case DoubleClickListBox::k_CatchEnds: StopCapture(app); break;
    // For the three caught events the data is a pointer to the event, and its type depends on the
    // event code. Each cast must match its case.
    case DoubleClickListBox::k_KeyCaught:
        BindKey(app, selected, *reinterpret_cast<const ozu_KeyEvent*>(use.data));
        break;
    case DoubleClickListBox::k_JoystickCaught:
        BindStick(app, selected, *reinterpret_cast<const ozu_JoystickEvent*>(use.data));
        break;
    case DoubleClickListBox::k_MouseCaught:
        BindMouse(app, selected, *reinterpret_cast<const ozu_MouseEvent*>(use.data));
        break;
    default: break;
    }
}

// ---- the list of all controls ---------------------------------------------------------------------------------------

static bool IsReservedName(ShellApp& app, const std::string& name)
{
    // The ids of the reserved texts must be consecutive, as both ends and all between them are
    // compared.
    for (i32 text = text_id::k_FirstReservedKey; text <= text_id::k_LastReservedKey; ++text) {
        if (EqualsNoCase(app.GetData().GetString(text), name))
            return true;
    }
    return false;
}

static void AddKey(ShellApp& app, const std::string& name)
{
    app.GetWindows().AddListItem(k_DlgBindingsKeys_PaneListbox, list_item_id::k_BindingsKeys, name);
}

// The sticks' objects come behind "PLACEHOLDER" and the number of each stick.
static void AddStickObjects(ShellApp& app, const std::vector<std::string>& objects)
{
    constexpr std::string_view k_NextStick = "PLACEHOLDER", k_Hat = "KX3_POV";
    const ControlNames& names = GetBindings(app).GetNames();
    // Objects before the first marker belong to stick 1. A marker ending in 2 sets the number to
    // 2, and a hat that follows adds four rows for stick 2, one for each direction.
    i32 stick = 1;
    for (const std::string& object : objects) {
        if (object.starts_with(k_NextStick)) {
            stick = ParseInt(std::string_view(object).substr(k_NextStick.size()));
        } else if (object == k_Hat) {
            for (const HatDirection direction : k_HatObjects)
                AddKey(app, names.GetHatControl(stick, direction));
        } else {
            AddKey(app, names.TranslateBindingName(GetStickControl(stick, object)));
        }
    }
}

void FillBindingsKeys(ShellApp& app, i32)
{
    // A device that is missing counts as one without objects, so its part of the list stays empty.
    const auto getObjects = [](const ozu_Input* device) {
        return device != nullptr ? device->GetObjectNames() : std::vector<std::string>();
    };
    const ControlNames& names = GetBindings(app).GetNames();
    for (const std::string& key : getObjects(g_pUI->GetKeyboard())) {
        if (const std::string name = names.TranslateBindingName(key); !IsReservedName(app, name))
            AddKey(app, name);
    }
    // The name is built as in BindMouse, so a control picked from the list is stored like one that
    // was caught.
    for (const std::string& object : getObjects(g_pUI->GetMouse()))
        AddKey(app, names.TranslateBindingName(std::string(k_Mouse) + " " + object));
    AddStickObjects(app, getObjects(g_pUI->GetJoystick()));

    // From now on a click on the row that was chosen last time chooses it again.
    RequireSelection(app, k_DlgBindingsKeys_PaneListbox, true);
}

void Action_bindings_config_bindings_keys(ShellApp& app)
{
    OpenShellWindow(app, window_id::k_DlgBindingsKeys);
}

// A reticle follows the axis that leads its way.
static bool MayPick(ShellApp& app, i32 action, const std::string& control)
{
    // The control's name alone is put in capitals; the texts it is searched for must already be in
    // capitals to be found. A name that holds both axis texts passes for the vertical reticle and
    // not for the horizontal one.
    const std::string name = ToUpper(control);
    const auto holds = [&](i32 text) { return name.find(app.GetData().GetString(text)) != name.npos; };
    if (action == action::k_TargetReticleY)
        return holds(text_id::k_AxisY);
    return action != action::k_TargetReticleX || (holds(text_id::k_AxisX) && !holds(text_id::k_AxisY));
}

void Action_dlg_bindings_keys_ok(ShellApp& app)
{
    // Read before Action_back closes the window. The selection asked for afterwards is that of the
    // page's own list, which names the action to bind. A picked control gets no modifier.
    const std::string control = ReadSelectedRow(app, k_DlgBindingsKeys_PaneListbox);
    Action_back(app);

    const i32 selected = GetSelectedBinding(app);
    if (control.empty() || selected < 0)
        return;
    if (MayPick(app, selected, control))
        Bind(app, selected, control);
    else
        Refuse(app);
}

void Action_dlg_bindings_keys_listbox(ShellApp& app, const Use& use)
{
    if (use.event == ShellListBox::k_Chosen)
        Action_dlg_bindings_keys_ok(app);
}
