// Sets one or two whole numbers: a slider with a thumb on a track, a scroll bar with buttons at the ends of the track,
// or a spinner, which is the buttons alone. The ranger's rectangle is the track; the buttons lie outside it.
#pragma once

#include "ui/control.h"

#include <memory>

class ozu_Button;
class ozu_Thumb;

class ozu_Ranger : public ozu_Control
{
public:
    static constexpr i32 k_Changed = 1; // also after every call that could have changed something

    enum class Type { Slider, ScrollBar, Spinner };
    enum class Orientation { Vertical, Horizontal, Both };

    ozu_Ranger(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_Ranger(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, Type type, Orientation orientation,
        ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_Ranger() override;

    bool IsComposite() const override { return true; }
    Type GetType() const { return m_type; }
    Orientation GetOrientation() const { return m_orientation; }
    i32 GetButtonSize() const { return m_buttonSize; } // how far the buttons reach beyond each end of the track

    // ---- the numbers. k_OutOfRange: refused, nothing has changed. An increment is never larger than its page, so that
    // the order of these two calls matters.
    POINT GetValue() const { return m_value; }
    POINT GetMinValue() const { return m_min; }
    POINT GetMaxValue() const { return m_max; }
    POINT GetIncValue() const { return m_increment; } // a press on a button
    POINT GetPageValue() const { return m_page; }     // a press on the track; also the thumb's share of it
    i32 SetValue(i32 x, i32 y);
    i32 SetMinValue(i32 x, i32 y);
    i32 SetMaxValue(i32 x, i32 y);
    i32 SetIncValue(i32 x, i32 y);
    i32 SetPageValue(i32 x, i32 y);
    void IncrementX();
    void IncrementY();
    void DecrementX();
    void DecrementY();

    // For the control that the ranger scrolls and is a part of: the wheel turned over one of them.
    void FollowWheel(const ozu_Control& scrolled, const ozu_MouseEvent& event);

    void Resize(i32 width, i32 height) override;
    i32 Disengage() override;

    void OnInput(const ozu_MouseEvent& event) override; // repeats
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnRightDownInside(const ozu_MouseEvent& event) override;

protected:
    bool HasPointer() const override;

    // Puts the thumb where the value belongs.
    void UpdateThumb(bool notify);
    void ArrangeButtons();

    // Between values and places of the thumb. k_NotHeld without a thumb, k_OutOfRange for what lies beside the track;
    // the point keeps its value then.
    i32 ValueToPosition(POINT* point) const;
    i32 PositionToValue(POINT* point) const;
    i32 PointToValue(POINT* point) const; // the thumb's middle is to lie there

    Type m_type = Type::ScrollBar;
    Orientation m_orientation = Orientation::Both;
    bool m_quantizeDrag = false;   // the thumb jumps from value to value while it is dragged
    bool m_resizableThumb = false; // its length shows how much of the range one page is
    bool m_rigidThumb = false;     // unless there is anything to scroll: then it has k_ThumbLength
    i32 m_buttonSize = 10;

    std::unique_ptr<ozu_Button> m_incX, m_incY, m_decX, m_decY; // null when the type or orientation has none
    std::unique_ptr<ozu_Thumb> m_thumb;

    POINT m_value;
    POINT m_min;
    POINT m_max { 100, 100 };
    POINT m_increment { 1, 1 };
    POINT m_page { 10, 10 };

private:
    static constexpr i32 k_ThumbLength = 10; // also the least length of a resizable thumb

    i32 InitFromLdl(const char* block);
    i32 CreateChildren(const char* block);
    i32 CreateButtons(const char* block);
    i32 GetThumbLength(i32 track, i32 page, i64 range, bool scrolls) const;
    POINT GetThumbRoom() const; // how far the thumb can go

    void MoveBy(i64 dx, i64 dy);
    void OnThumbMoved(bool final);
    void TakeEnds();
    void Step();

    bool m_paging = false; // a press on the track is held
    POINT m_direction;     // and moves the value this way: -1, 0 or 1
};
