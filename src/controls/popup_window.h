// A row that was picked up: a see-through window that shows a control of another window and follows the pointer.
#pragma once

#include "ui/window.h"

class ozu_Control;

class ozu_PopupWindow : public ozu_Window
{
public:
    static constexpr u32 k_Layer = 3;

    // source is the region that the control was dragged out of. Both belong to others.
    ozu_PopupWindow(i32* result, ozu_Control* dragged, ozu_Region* source, i32 x, i32 y, i32 width, i32 height);

    ozu_Control* GetDragged() const { return m_dragged; }
    ozu_Region* GetSource() const { return m_source; }

    // The point of the popup under the pointer; the next release of the left button ends the drag.
    void StartDrag(i32 x, i32 y);

    void Draw(const PaintRequest& paint) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

private:
    ozu_Control* m_dragged;
    ozu_Region* m_source;
};
