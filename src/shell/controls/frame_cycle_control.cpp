/*
 * Steps a running button through its picture groups by time. Tick picks the next group and asks
 * for a redraw, and Draw clears the pending flag that holds back the next step.
 */
#include "shell/controls/frame_cycle_control.h"

#include "core/layout/layout.h"

#include <utility>

FrameCycleControl::FrameCycleControl(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Button(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        m_nPeriod = static_cast<u32>(FindBlock(block)->GetInt("period"));
}

void FrameCycleControl::SetRunning(bool running)
{
    m_bRunning = running;
    // Counted from 0, the period has normally long passed, so the next Tick steps at once.
    m_dwLastStep = 0;
    m_bFramePending = false;
    SetDirty(dirty::k_Redraw);
}

void FrameCycleControl::Tick()
{
    const u32 now = plat::NowMs();
    if (m_bRunning && !m_bFramePending && now - m_dwLastStep > m_nPeriod) {
        // With three groups the order is 1, 2, 0, 1.
        if (++m_nFrame >= GetGroupCount())
            m_nFrame = 0;
        m_dwLastStep = now;
        m_bFramePending = true;
        SetDirty(dirty::k_Redraw);
    }
    ozu_Button::Tick();
}

void FrameCycleControl::Draw(const PaintRequest& paint)
{
    m_bFramePending = false;
    ozu_Button::Draw(paint);
}
