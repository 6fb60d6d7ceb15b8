// Adjusts screen layouts on the running screens. While the UI root holds an editor, the mouse selects, moves and
// resizes regions instead of using them: a right click selects the region under the pointer, each further one its
// parent; a left drag moves the selection or, from within its frame, one of its edges. What was changed goes into the
// layout block.
#pragma once

#include "ui/region.h"

#include <memory>

class ozu_Control;
class ozu_Window;

class ozu_LayoutEditor
{
public:
    ozu_LayoutEditor();
    ozu_LayoutEditor(const ozu_LayoutEditor&) = delete;
    ozu_LayoutEditor& operator=(const ozu_LayoutEditor&) = delete;
    ~ozu_LayoutEditor();

    // Takes the place of the region's own choice of handlers (ozu_Region::ProcessMouseEvent).
    void DispatchMouse(ozu_Region* region, const ozu_MouseEvent& event, bool active);

    ozu_Region* GetEditSelection() const { return m_selection; }
    const RECT& GetEditRect() const { return m_editRect; }
    void SetEditSelection(ozu_Region* region); // null: nothing is selected
    void MoveEditSelectionEdges(i32 left, i32 top, i32 right, i32 bottom);
    void DrawEditFrame(); // onto the screen
    void ForgetRegion(const ozu_Region* region);

private:
    enum class State { Idle, Climbing, Selecting, Selected };

    void EditSelectOnClick(ozu_Region* region, const ozu_MouseEvent& event);
    void EditDeselect(ozu_Region* region);
    void EditEndClick();
    void BeginEditDrag(ozu_Region* region, const ozu_MouseEvent& event);
    void EditDrag(ozu_Region* region, const ozu_MouseEvent& event);
    void EndEditDrag(ozu_Region* region);
    i32 ShowEditReadout();
    void DropAnchor();

    ozu_Region* m_selection = nullptr;
    RECT m_editRect;                // of the selection and all below it, on the screen
    ozu_Region* m_anchor = nullptr; // where the clicks that climb to the parents began
    State m_state = State::Idle;
    u32 m_depth = 0; // steps taken from the anchor
    u32 m_climb = 0; // steps taken in this click
    POINT m_grab;
    u32 m_drag = 0;

    // A small window that tells where the selection lies and what it is called.
    std::unique_ptr<ozu_Window> m_readout;
    std::unique_ptr<ozu_Control> m_readoutLocal, m_readoutScreen, m_readoutName;
};

// What was changed can be undone, newest first, also after the mode was left.
void UndoEdit();
void ClearEditUndo();
void ForgetEditUndo(const ozu_Region* region);
