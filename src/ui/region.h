// The base of everything that takes up room on the screen: controls, windows and the UI root. Regions form a tree; none
// owns its children.
#pragma once

#include "core/base/list.h"
#include "core/base/object.h"
#include "media/input/input_events.h"
#include "ui/codes.h"
#include "ui/dimension.h"
#include "ui/paint_request.h"

class ozu_Control;
class ozu_Region;
class ozu_Surface;

extern ozu_Region* g_pMouseCapture; // who claimed the current mouse event

// Returns the holder before the call. A blind region gets the capture only by force.
ozu_Region* SetMouseCapture(ozu_Region* region, bool force);

class ozu_Region : public ozu_Base
{
public:
    ozu_Region(i32* result, i32 id, const char* block);
    ozu_Region(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height);
    ~ozu_Region() override;

    // ---- place and state
    i32 GetId() const { return m_id; }
    i32 GetX() const { return m_x; }
    i32 GetY() const { return m_y; }
    i32 GetWidth() const { return m_width; }
    i32 GetHeight() const { return m_height; }
    RECT GetRect() const { return { m_x, m_y, m_x + m_width, m_y + m_height }; } // in the parent's coordinates
    ozu_Dimension* GetGeometry() { return &m_geometry; }
    ozu_Region* GetParent() const { return m_parent; }
    bool IsHidden() const { return m_hidden; }
    bool IsDisabled() const { return m_disabled; }
    bool IsFrozen() const { return m_frozen; }
    bool IsBlind() const { return m_blind; }
    bool IsInside() const { return m_inside; }
    bool IsWindowBlend() const { return m_windowBlend; }
    u32 GetDirty() const { return m_dirty; }

    bool SetBlind(bool blind); // returns the old value, like the next three
    bool SetFrozen(bool frozen);
    u32 SetDirty(u32 bits);
    u32 SetDirtyMask(u32 mask);
    void Enable(bool on, bool recursive = false);

    virtual void Move(i32 x, i32 y);
    virtual void Offset(i32 dx, i32 dy);
    virtual void Resize(i32 width, i32 height);
    virtual void Relayout();
    virtual void SetParent(ozu_Region* parent);
    virtual void ShowTree();
    virtual void HideTree();
    void SetTreeShown(bool shown) { shown ? ShowTree() : HideTree(); }
    virtual void Show();
    virtual void Hide();
    virtual void ResetMouseState();
    void ResetMouseStateTree();
    void IgnorePress(); // of a region that appears while a button is down
    void ShowChildrenTrees();
    void HideChildrenTrees();

    // ---- the tree; the head of the list is the front
    const ozu_List<ozu_Region*>& GetChildren() const { return m_children; }
    ozu_Region* FindChild(i32 id) const;
    ozu_Region* GetChildAt(i32 index) const;
    u32 GetChildCount() const { return m_children.GetCount(); }
    bool ContainsRegion(const ozu_Region* region) const; // anywhere below, by id
    virtual i32 AddChild(ozu_Region* child);
    virtual i32 InsertChild(ozu_Region* child, i32 index);
    virtual void RemoveChild(i32 id);
    bool IsChildrenChanged() const;
    void ClearChildrenChanged();

    // ---- drawing
    virtual void DrawTree(const PaintRequest& paint); // with all that lies in it
    virtual void Draw(const PaintRequest&) { }        // itself; there is a surface
    virtual void DrawOver(const PaintRequest&) { }    // what lies over its children
    void DrawChildren(const PaintRequest& paint);
    const RECT& GetDrawn() const { return m_drawn; }
    RECT GetDrawnArea() const; // of its window's surface: what it covers there, with all that lies in it
    bool IsDrawingChildren() const { return m_drawingChildren; } // what lies under a child is fresh

    virtual void Tick(); // once a frame, hidden or not

    // ---- mouse; points are in the parent's coordinates
    bool HitTest(i32 x, i32 y) const;
    bool HitTestPoint(const POINT* point) const;
    i32 ProcessMouseEvent(const ozu_MouseEvent& event, bool active);

    virtual void BeginInput(const ozu_MouseEvent& event); // before the children see the event
    virtual void OnInput(const ozu_MouseEvent& event);    // after them
    virtual void OnMouseEnter(const ozu_MouseEvent& event);
    virtual void OnMouseLeave(const ozu_MouseEvent& event);
    virtual void OnMouseMoveInside(const ozu_MouseEvent& event);
    virtual void OnMouseMoveOutside(const ozu_MouseEvent& event);
    virtual void OnLeftDragEnter(const ozu_MouseEvent& event);
    virtual void OnLeftDragLeave(const ozu_MouseEvent& event);
    virtual void OnLeftDragInside(const ozu_MouseEvent& event);
    virtual void OnLeftDragOutside(const ozu_MouseEvent& event);
    virtual void OnRightDragEnter(const ozu_MouseEvent& event);
    virtual void OnRightDragLeave(const ozu_MouseEvent& event);
    virtual void OnRightDragInside(const ozu_MouseEvent& event);
    virtual void OnRightDragOutside(const ozu_MouseEvent& event);
    virtual void OnLeftDownInside(const ozu_MouseEvent& event);
    virtual void OnLeftDownOutside(const ozu_MouseEvent& event);
    virtual void OnLeftUpInside(const ozu_MouseEvent& event);
    virtual void OnLeftUpOutside(const ozu_MouseEvent& event);
    virtual void OnRightDownInside(const ozu_MouseEvent& event);
    virtual void OnRightDownOutside(const ozu_MouseEvent& event);
    virtual void OnRightUpInside(const ozu_MouseEvent& event);
    virtual void OnRightUpOutside(const ozu_MouseEvent& event);
    virtual void OnLeftDoubleInside(const ozu_MouseEvent& event);
    virtual void OnLeftDoubleOutside(const ozu_MouseEvent& event);
    virtual void OnRightDoubleInside(const ozu_MouseEvent& event);
    virtual void OnRightDoubleOutside(const ozu_MouseEvent& event);
    virtual void OnMouseIdle(const ozu_MouseEvent& event);

protected:
    // Raises the result of the current dispatch, never lowers it.
    void RaiseInputResult(i32 result);
    void TakeCaptureIfFree();
    // False: something in front of it covers this place. Presses and releases then count as outside.
    virtual bool HasPointer() const { return true; }
    bool IsCaptureFreeOrOwn() const { return g_pMouseCapture == nullptr || g_pMouseCapture == this; }

    i32 m_id = 0;
    i32 m_x = 0, m_y = 0;
    i32 m_width = 0, m_height = 0;
    ozu_Dimension m_geometry { nullptr };
    ozu_Region* m_parent = nullptr;
    ozu_List<ozu_Region*> m_children;
    bool m_hidden = false;
    bool m_disabled = false;
    bool m_childrenChanged = false; // ends the walk of the current input event
    bool m_blind = false;
    bool m_frozen = false;
    bool m_windowBlend = false;
    bool m_drawingChildren = false;
    i32 m_inputResult = input::k_Unhandled;
    u32 m_dirty = 0;
    u32 m_dirtyMask = 0xFFFFFFFF;

    // Where the region has written on its window's surface, which may be beside it, and what children left there that
    // are gone since: all that must be painted anew with it.
    RECT m_drawn;

    // What the region saw last; the handlers are chosen by the difference.
    bool m_inside = false;
    bool m_idle = false;
    bool m_lastPressInside = true;
    ozu_MouseEvent m_previousEvent;
    i32 m_previousX = 0, m_previousY = 0;
    u32 m_hoverStart = 0;
    u32 m_lastLeftPress = 0, m_lastRightPress = 0;
    u32 m_doubleClickTime = 200;

private:
    i32 InitFromLdl(const char* block);
    void ApplyGeometry();
    bool HasHiddenAncestor() const; // or is hidden itself
    bool IsNewId(i32 id);           // of a child that is about to be added
    void Adopt(ozu_Region* child, bool hide);
    void DrawNoted(const PaintRequest& paint, void (ozu_Region::*draw)(const PaintRequest&));
    void Uncover();                 // the parent draws again what lay under it
    void Unlink(ozu_Region* child); // no more than that: see RemoveChild
    static void LetGo(ozu_Region* child);

    i32 m_lowestChildId = 0; // there ever was

    bool IsDrawnByParent() const; // after the parent's handlers

    // Of the mouse walk. False: the event ends here, or the region is gone.
    using MouseHandler = void (ozu_Region::*)(const ozu_MouseEvent& event);
    struct MouseButton;
    bool Call(MouseHandler handler, const ozu_MouseEvent& event);
    bool PassToChildren(const ozu_MouseEvent& event, bool active);
    bool DispatchMouse(const ozu_MouseEvent& event, bool active);
    bool DispatchMovement(const ozu_MouseEvent& event, bool wasInside);
    bool DispatchPress(const MouseButton& button, const ozu_MouseEvent& event);
    bool DispatchRelease(const MouseButton& button, const ozu_MouseEvent& event);

    friend class ozu_LayoutEditor;
};
