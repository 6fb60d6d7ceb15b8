/*
 * Times a frame of the shell's interface on a headless machine: with nothing changed, with one
 * panel to redraw, and with everything invalidated. Page builds the machine, the heap, the UI and
 * its windows, and draws one frame ahead, so the first full drawing stays out of the measurement.
 * Each benchmark then marks what has changed and lets Page run a frame.
 */
#include "core/base/run_reset.h"
#include "media/pixels/blitter.h"
#include "platform/headless/headless_machine.h"
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <benchmark/benchmark.h>

namespace {

constexpr i32 k_WindowCount = 8;
constexpr i32 k_ControlCount = 25; // in each of them

class Panel : public ozu_Control
{
public:
    using ozu_Control::ozu_Control;

    void Draw(const PaintRequest&) override
    {
        RECT rect = GetRect();
        // Paints into the window's surface, not the screen; the call after it reports the same
        // rectangle as changed.
        g_pUI->GetBlitter()->Fill(m_ownerWindow->GetColourSurface(), &rect, 0x406080, 0);
        m_ownerWindow->Invalidate(&rect);
    }
};

// A page as the shell has them: a few windows side by side, full of controls, under a resting pointer.
class Page
{
public:
    Page()
    {
        // The UI is made on top of the machine and the heap, so both come first; the destructor
        // goes the other way round.
        plat::Install(std::make_unique<plat::HeadlessMachine>());
        RunReset::RunAll();
        CreateShellHeap();
        i32 result = result::k_Ok;
        m_ui = Make<ozu_UI>(&result, plat::WindowId { 0 }, 640u, 480u, 16u, nullptr);
        m_ui->SetBlitter(new ozu_Blitter);
        // Four columns and two rows fill the screen exactly: window 5 lies at x 160, y 240.
        for (i32 i = 0; i < k_WindowCount; ++i)
            AddWindow(160 * (i % 4), 240 * (i / 4));
        RunFrame();
    }

    ~Page()
    {
        delete m_ui;
        DestroyShellHeap();
        plat::Install(nullptr);
    }

    void RunFrame()
    {
        // The same event before each frame, so the pointer never moves.
        m_ui->ProcessMouse({ &m_rest, 1 });
        m_ui->RunFrame();
    }

    ozu_UI& GetUI() { return *m_ui; }
    Panel& GetPanel() { return *m_panel; }

private:
    void AddWindow(i32 x, i32 y)
    {
        i32 result = result::k_Ok;
        auto* window = Make<ozu_Window>(&result, ozu_UniqueId(), x, y, 160, 240, 0u, 2u);
        for (i32 i = 0; i < k_ControlCount; ++i) {
            // Rows are 9 apart and 8 high, so panels don't overlap, and the last ends at 224 of
            // 240. The member keeps the newest panel, in the end the last one of the last window.
            m_panel = Make<Panel>(&result, ozu_UniqueId(), 10, 9 * i, 140, 8, nullptr, nullptr);
            window->AddChild(m_panel);
        }
        m_ui->AddWindow(window);
    }

    ozu_UI* m_ui = nullptr;
    Panel* m_panel = nullptr;
    ozu_MouseEvent m_rest;
};

void FrameIdle(benchmark::State& state)
{
    Page page;
    for (auto _ : state)
        page.RunFrame();
}
BENCHMARK(FrameIdle)->Name("frame/idle")->Unit(benchmark::kMicrosecond);

void FrameOneButton(benchmark::State& state)
{
    Page page;
    for (auto _ : state) {
        // Set anew on each pass, so that each measured frame has a panel to draw.
        page.GetPanel().SetDirty(dirty::k_Redraw);
        page.RunFrame();
    }
}
BENCHMARK(FrameOneButton)->Name("frame/one_button")->Unit(benchmark::kMicrosecond);

void FrameFull(benchmark::State& state)
{
    Page page;
    for (auto _ : state) {
        page.GetUI().InvalidateAll(nullptr);
        page.RunFrame();
    }
}
BENCHMARK(FrameFull)->Name("frame/full")->Unit(benchmark::kMicrosecond);

} // namespace
