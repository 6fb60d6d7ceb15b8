// A bar and a line of text for loads that keep the program from drawing. They go straight to the screen: with each
// step, or every 10 milliseconds beside the loading code.
#pragma once

#include "controls/progress_bar.h"

#include <memory>
#include <mutex>

// Its bar shows how far something has come.
class ProgressWindow : public ozu_ProgressBar
{
public:
    using ozu_ProgressBar::ozu_ProgressBar;

    void GetBarExtent(f64* start, f64* end) const override;
};

class LoadingScreen : public ProgressWindow
{
public:
    LoadingScreen(i32* result, i32 id, const char* block);
    ~LoadingScreen() override;

    // The pointer is off the screen between Begin and End. No frame may run meanwhile.
    i32 Begin(i32 steps, bool threaded);
    i32 Step(i32 step); // returns the step before
    i32 End();

    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;

private:
    void ReadBlock(const char* block);
    void Blacken();
    void DrawNow();

    RECT m_barRect;  // from the control's corner
    RECT m_textRect; // on the screen
    i32 m_step = 0;
    i32 m_stepCount = 0;
    bool m_active = false;
    std::recursive_mutex m_lock; // of the step and the text
    std::unique_ptr<plat::Ticker> m_ticker;
};
