// The base of everything the player uses: an action, an owner window, a tip, pictures, a text and sounds. It owns the
// rules for activation (the pointer is over it), engagement (a press began on it) and the keyboard focus.
#pragma once

#include "media/audio/control_sounds.h"
#include "media/resources/image_base.h"
#include "media/text/text_base.h"
#include "ui/action.h"
#include "ui/region.h"

#include <functional>
#include <optional>

class ozu_Control;
class ozu_Window;

extern ozu_Control* g_pEngagedControl; // where the current press began
extern ozu_Control* g_pFocusControl;   // who gets keys, sticks and the window's messages

// Called instead of the action; composites listen to their parts with it.
using ozu_ControlCallback = std::function<void(ozu_Control* control, i32 event, std::intptr_t data)>;

class ozu_Control : public ozu_Region, public ozu_ControlSounds, public ozu_ImageBase, public ozu_TextBase
{
public:
    // An event, which every control tells. Each class names those that it adds; the same number means something else
    // elsewhere.
    static constexpr i32 k_Activation = 0; // the pointer entered (IsActive) or left

    // Results.
    static constexpr i32 k_NothingToDraw = 40;
    static constexpr i32 k_NotHeld = 41;

    ozu_Control(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_Control(
        i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_Control() override;

    void SetCallback(ozu_ControlCallback callback, ozu_Action* action);
    ozu_Action* SetAction(ozu_Action* action); // clears the callback; returns the previous action
    ozu_Action* GetAction() const { return m_action; }
    void Notify(i32 event, std::intptr_t data); // to the callback, else to the action

    ozu_Window* GetOwnerWindow() const { return m_ownerWindow; }
    void SetOwnerWindow(ozu_Window* window);           // for the whole subtree
    virtual bool IsComposite() const { return false; } // its children are parts of it
    bool IsActive() const { return m_active; }
    bool IsPressed() const { return m_pressed; }

    // ---- tip
    ozu_Window* GetTipWindow() const { return m_tipWindow; }
    ozu_Window* SetTipWindow(ozu_Window* tip);
    bool ShowTipWindow(const ozu_MouseEvent& event); // false: there is none, or it shows already
    void HideTipWindow();

    // ---- places
    void GetTextRectInset(i32* dx, i32* dy) const;
    void SetTextRectInset(i32 dx, i32 dy);
    void ClipTexts() { m_clipsTexts = true; } // of all that is inside: elsewhere a text may be larger than its control
    void ToWindowRect(RECT* rect) const;      // from the parent's coordinates
    void ToWindowPoint(POINT* point) const;
    void ToScreenRect(RECT* rect) const;
    void ToScreenPoint(POINT* point) const;

    // ---- engagement and focus
    virtual ozu_Control* Engage(); // returns who held it before
    virtual i32 Disengage();
    virtual void CancelPress();       // by the mouse or a key; nothing is executed
    virtual ozu_Control* TakeFocus(); // not behind a modal window; returns who had it
    virtual i32 DropFocus();
    virtual i32 OnWindowMessage(
        const plat::Message& message); // the focus control sees the window's messages; 0: handled
    virtual i32 ProcessKeyboard(const ozu_KeyEvent& event);
    virtual i32 ProcessJoystick(const ozu_JoystickEvent& event);
    virtual void OnKeyboard(const ozu_KeyEvent& event); // m_previousKeyEvent still holds the last frame's record
    virtual void OnJoystick(const ozu_JoystickEvent& event);

    // ---- drawing; the picture of a group that fits the control's state, k_NothingToDraw when there is none
    i32 DrawImageGroup(i32 group, ozu_Surface* surface, const RECT* rect, const RECT* source);
    i32 DrawImageGroupAlpha(i32 group, ozu_Surface* alpha, const RECT* rect, const RECT* source);

    void SetParent(ozu_Region* parent) override;
    void Hide() override;
    void ResetMouseState() override;
    void DrawTree(const PaintRequest& paint) override;
    void Draw(const PaintRequest& paint) override;
    i32 AddChild(ozu_Region* child) override;
    i32 InsertChild(ozu_Region* child, i32 index) override;
    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;
    i32 AppendText(const char* text) override;

    void OnMouseEnter(const ozu_MouseEvent& event) override; // activation
    void OnMouseLeave(const ozu_MouseEvent& event) override; // deactivation
    void OnMouseMoveInside(const ozu_MouseEvent& event) override;
    void OnLeftDragInside(const ozu_MouseEvent& event) override;
    void OnRightDragEnter(const ozu_MouseEvent& event) override;
    void OnRightDragLeave(const ozu_MouseEvent& event) override;
    void OnRightDragInside(const ozu_MouseEvent& event) override;
    void OnMouseIdle(const ozu_MouseEvent& event) override; // shows the tip

protected:
    // Whether nothing but the control's own parts lies between it and the pointer.
    bool HasPointer() const override { return IsCaptureFreeOrOwn(); }
    void Activate(); // the pointer has come

    // A mouse button went down over the control, which then has the press and the focus. The others answer false when
    // that was elsewhere: the pointer leaves the control and comes back, the button comes up over it or outside.
    void BeginPress(bool audible = true);
    bool LeavePress();
    bool ReturnToPress();
    bool EndPress();
    bool EndPressOutside();

    // Where the control draws itself, in its parent's coordinates; the second is the same place on a surface on which
    // its window lies at (dx, dy).
    virtual RECT GetPictureRect() const { return GetRect(); }
    RECT GetSurfaceRect(i32 dx, i32 dy) const;
    virtual RECT GetTextRect(i32 dx, i32 dy) const;                // the part of it that the text has
    virtual std::optional<RECT> GetTextClip(i32 dx, i32 dy) const; // where it ends; nothing: it may run on
    virtual i32 GetImageGroup() const { return 0; }                // which pictures Draw shows
    ozu_Surface* GetWindowSurface() const;                         // null: there is nothing to draw on

    void MarkDrawn(const PaintRequest& paint, const RECT& rect); // so that the window shows it

    ozu_Action* m_action = nullptr;
    ozu_ControlCallback m_callback;
    ozu_Window* m_ownerWindow = nullptr;
    ozu_Window* m_tipWindow = nullptr;
    bool m_tipOwned = false;
    bool m_tipShown = false;
    bool m_pressed = false;
    bool m_active = false;

    // A held press repeats after m_repeatDelay, then every m_repeatInterval milliseconds. The tip waits as long.
    u32 m_pressTime = 0;
    u32 m_repeatDelay = 500;
    u32 m_repeatInterval = 50;
    u32 m_lastRepeat = 0;

    ozu_KeyEvent m_previousKeyEvent;
    ozu_JoystickEvent m_previousJoystickEvent;
    i32 m_textInsetX = 0, m_textInsetY = 0; // negative: the text gets less room than the control
    bool m_clipsTexts = false;

private:
    struct Picture
    {
        i32 group;
        ImageState state;
    };

    i32 InitCommon(const char* block);
    void IgnoreHeldKey();
    std::optional<Picture> FindPicture(i32 group) const;
    bool HasHoles() const;
    bool IsCovered(const RECT& rect) const; // by something in front of the control
    void PaintBehindTree(const ozu_Control& control, const RECT& fresh, RECT* painted);
};
