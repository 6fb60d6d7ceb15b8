// A button that asks to be pressed: while it runs, it goes through its groups of pictures, one each "period"
// milliseconds.
#pragma once

#include "controls/button.h"

class FrameCycleControl : public ozu_Button
{
public:
    FrameCycleControl(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    void SetRunning(bool running); // goes on with the picture that it stopped at

    void Tick() override;
    void Draw(const PaintRequest& paint) override;

protected:
    i32 GetImageGroup() const override { return m_bRunning ? m_nFrame : ozu_Button::GetImageGroup(); }

private:
    u32 m_nPeriod = 0;
    u32 m_dwLastStep = 0;
    i32 m_nFrame = 1;
    bool m_bRunning = false;
    bool m_bFramePending = false; // the next one waits until this one was drawn
};
