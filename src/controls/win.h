// A control around a box with a life of its own, such as an edit box. The box paints itself, and from a press on it
// until the release, wherever that is, it hears what the mouse does.
#pragma once

#include "ui/control.h"

class ozu_Win : public ozu_Control
{
public:
    using ozu_Control::ozu_Control;

    void Draw(const PaintRequest& paint) override;

    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDragInside(const ozu_MouseEvent& event) override;
    void OnLeftDragOutside(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftDownOutside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;

protected:
    virtual void DrawBox(ozu_Surface& surface, const RECT& rect) = 0;

    // Points count from the control's top left corner.
    virtual void PressBox(POINT point) = 0;
    virtual void DoublePressBox(POINT point) = 0;
    virtual void DragBox(POINT point) = 0;

private:
    POINT ToBoxPoint(const ozu_MouseEvent& event) const { return { event.x - m_x, event.y - m_y }; }
    void Press();
};
