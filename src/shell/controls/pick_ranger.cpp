/*
 * Sets the slider to the place pressed, unless the thumb took the press.
 */
#include "shell/controls/pick_ranger.h"

void PickRanger::OnLeftDownInside(const ozu_MouseEvent& event)
{
    if (m_inputResult == input::k_Taken) // by the thumb
        return;
    BeginPress();
    POINT place = { event.x - m_x, event.y - m_y };
    // A place without a value changes nothing.
    if (PointToValue(&place) == result::k_Ok)
        SetValue(place.x, place.y);
}
