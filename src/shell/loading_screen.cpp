/*
 * Draws a progress bar and a text straight onto the screen surface while a load keeps the usual
 * frames from running. A load starts by suspending the mouse and blackening the screen, then
 * reports its steps, and at its end hands mouse and screen back to the UI. Drawing is done either
 * by each step or by a ticker, and one lock keeps step, text and drawing apart.
 */
#include "shell/loading_screen.h"

#include "core/base/rect.h"
#include "core/layout/layout.h"
#include "media/input/mouse.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "ui/ui.h"

#include <utility>

void ProgressWindow::GetBarExtent(f64* start, f64* end) const
{
    *start = 0;
    *end = GetFraction();
}

LoadingScreen::LoadingScreen(i32* result, i32 id, const char* block)
    : ProgressWindow(result, id, block)
{
    if (*result == result::k_Ok)
        ReadBlock(block);
}

LoadingScreen::~LoadingScreen()
{
    // The UI may be gone before this object, and End needs it.
    if (g_pUI != nullptr)
        End();
}

void LoadingScreen::ReadBlock(const char* name)
{
    const ldl_DataBlock& block = *FindBlock(name);
    m_barRect.left = block.GetInt("baroffsetx");
    m_barRect.top = block.GetInt("baroffsety");
    m_barRect.right = m_barRect.left + block.GetInt("barwidth");
    m_barRect.bottom = m_barRect.top + block.GetInt("barheight");

    m_textRect = m_barRect;
    // Without keys of its own the text takes the bar's numbers. A left edge alone moves only that
    // edge: for a bar from 20 to 220 and abstextx 50, the width falls back to 220 - 50 = 170 and
    // the right edge stays at 220.
    m_textRect.left = block.GetInt("abstextx", m_textRect.left);
    m_textRect.top = block.GetInt("abstexty", m_textRect.top);
    m_textRect.right = m_textRect.left + block.GetInt("textareawidth", m_textRect.right - m_textRect.left);
    m_textRect.bottom = m_textRect.top + block.GetInt("textareaheight", m_textRect.bottom - m_textRect.top);
}

// ---- a load ---------------------------------------------------------------------------------------------------------

i32 LoadingScreen::Begin(i32 steps, bool threaded)
{
    constexpr u32 k_DrawPeriod = 10; // milliseconds
    if (m_active)
        End();
    if (steps < 0)
        return 0;

    m_step = 0;
    m_stepCount = steps;
    SetValue(0);
    SetMaxValue(steps);
    if (ozu_Mouse* mouse = g_pUI->GetMouse())
        mouse->Suspend(true);
    Blacken();
    DrawNow();
    m_active = true;
    // Started last, when the step counts are set and the first picture is drawn.
    if (threaded)
        m_ticker = plat::Current().GetClock().Every(k_DrawPeriod, [this] { DrawNow(); });
    return 1;
}

i32 LoadingScreen::Step(i32 step)
{
    if (!m_active)
        return m_step;
    const std::scoped_lock lock(m_lock);
    const i32 previous = std::exchange(m_step, step);
    SetValue(step);
    // With a ticker the drawing is left to it. DrawNow takes the lock again on this thread, which
    // is why the mutex is recursive. A step past the count is stored but not drawn here.
    if (step <= m_stepCount && m_ticker == nullptr)
        DrawNow();
    return previous;
}

i32 LoadingScreen::End()
{
    // Goes first, because its callback draws through this object.
    m_ticker.reset();
    m_active = false;
    m_step = m_stepCount = 0;
    SetValue(0);
    SetMaxValue(0);
    Blacken();
    // The load painted past the UI, which therefore has to draw everything again.
    g_pUI->InvalidateRect(0, 0, g_pUI->GetWidth(), g_pUI->GetHeight());
    if (ozu_Mouse* mouse = g_pUI->GetMouse())
        mouse->Resume();
    return 1;
}

i32 LoadingScreen::SetText(const char* text, u32 count)
{
    const std::scoped_lock lock(m_lock);
    return ProgressWindow::SetText(text, count);
}

// ---- straight to the screen -----------------------------------------------------------------------------------------

void LoadingScreen::Blacken()
{
    const RECT all { 0, 0, g_pUI->GetWidth(), g_pUI->GetHeight() };
    if (g_pUI->GetScreenSurface() != nullptr && g_pUI->GetBlitter() != nullptr)
        g_pUI->GetBlitter()->Fill(g_pUI->GetScreenSurface(), &all, 0, 0);
}

void LoadingScreen::DrawNow()
{
    const std::scoped_lock lock(m_lock);
    ozu_Surface* screen = g_pUI->GetScreenSurface();
    u8* pixels = nullptr;
    if (screen == nullptr || screen->Lock(nullptr, &pixels) != result::k_Ok)
        return;

    // The text goes away first: drawn over itself it would grow bold.
    const RECT rect = GetRect();
    g_pUI->GetBlitter()->Fill(screen, &m_textRect, 0, 0);
    DrawImageGroup(0, screen, &rect, nullptr);
    ozu_TextBase::DrawText(screen, &m_textRect);
    DrawBar(screen, ozu_Rect::Offset(m_barRect, GetX(), GetY()));
    screen->MarkWritten({ 0, 0, g_pUI->GetWidth(), g_pUI->GetHeight() });
    screen->Unlock(pixels, nullptr);
}
