/*
 * Checks that the frames put together by the interface equal a plain repaint of everything, and
 * that a frame writes no more of the screen than it must. PaintedWindow makes this possible: its
 * picture follows from its size, seed and patches alone, so PaintSlowly can rebuild it on fresh
 * surfaces and FindDifference can compare the result with the screen. FindWhatAFrameCopies works
 * the other way round, covering the screen with a marker colour and looking for what a frame has
 * overwritten. The remaining tests cover blended windows, immediate redraws and the order of the
 * present list.
 */
#include "core/base/rect.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "support/rects.h"
#include "support/ui_test.h"
#include "ui/window.h"

#include <random>

namespace {

constexpr u32 k_Ground = 0x804020;
constexpr RECT k_PictureRect { 150, 100, 400, 300 }; // of the picture on the ground
constexpr u32 k_Marker = 0x00FF00;                   // painted over the screen: what a frame copies becomes visible

// The rectangle is in window coordinates, so a patch moves along with its window.
struct Patch
{
    RECT rect;
    u32 colour;
};

// Shows patches over stripes. Every third stripe is black, which keyed windows let through.
class PaintedWindow : public ozu_Window
{
public:
    // Takes screen corners and hands the base a position and a size: { 200, 200, 400, 400 }
    // becomes 200, 200 and 200 by 200.
    PaintedWindow(i32* result, const RECT& rect, u32 layer, u32 seed)
        : ozu_Window(
            result, ozu_UniqueId(), rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, 16, layer)
        , m_seed(seed)
    { }

    void Draw(const PaintRequest& paint) override
    {
        if (!paint.HasPictures())
            return;
        // Counts full repaints, so a test can tell whether a window was drawn again or its kept
        // picture was reused.
        ++m_draws;
        Paint(paint.surface, GetAlphaSurface());
        Invalidate(nullptr);
    }

    // Reads nothing but the size, seed and patches and changes no member, so the same call on
    // another surface gives the same pixels. Anything else that affected the picture would make
    // PaintSlowly disagree with the screen.
    void Paint(ozu_Surface* target, ozu_Surface* alpha) const
    {
        ozu_Blitter& blitter = *g_pUI->GetBlitter();
        for (i32 y = 0; y < GetHeight(); y += 5) {
            // With seed 1 the row y = 10 gives stripe 3, which is black, and y = 0 gives stripe 1
            // with colour 0x3A1B57. The last stripe is cut at the window's height. Alpha wraps at
            // 256: stripe 7 gives 280, stored as 24.
            const u32 stripe = static_cast<u32>(y / 5) + m_seed;
            const RECT rect { 0, y, GetWidth(), std::min(y + 5, GetHeight()) };
            blitter.Fill(target, &rect, stripe % 3 == 0 ? 0 : stripe * 0x3A1B57 & 0xFFFFFF, 0);
            if (alpha != nullptr)
                blitter.Fill(alpha, &rect, stripe * 40 & 0xFF, 0);
        }
        // Patches go over the stripes in the order they were added and leave the alpha alone, just
        // as AddPatch does on the live surface.
        for (const Patch& patch : m_patches)
            blitter.Fill(target, &patch.rect, patch.colour, 0);
    }

    void AddPatch(const Patch& patch)
    {
        // The patch is both remembered and painted straight into the kept picture. Without the
        // list, the next Draw or PaintSlowly would lose it; without the fill, the window would
        // need a full Draw to show it. Only the patch is invalidated, which the tests of copied
        // areas rely on.
        m_patches.push_back(patch);
        g_pUI->GetBlitter()->Fill(GetColourSurface(), &patch.rect, patch.colour, 0);
        Invalidate(&patch.rect);
    }

    i32 m_draws = 0;

private:
    u32 m_seed;
    std::vector<Patch> m_patches;
};

std::unique_ptr<ozu_Surface> MakeSurface(i32 width, i32 height, u32 depth = 16)
{
    i32 result = result::k_Ok;
    return std::unique_ptr<ozu_Surface>(
        Make<ozu_DirectSurface>(&result, static_cast<u32>(width), static_cast<u32>(height), depth));
}

// Where two pictures differ; empty when they are the same.
RECT FindDifference(const ozu_Surface& a, const ozu_Surface& b)
{
    // Collects the bounding box, not the exact set of pixels: differences at (1, 1) and (9, 4)
    // give { 1, 1, 10, 5 }. Both surfaces must have 16 bits per pixel, and b must be at least as
    // large as a.
    RECT all;
    for (i32 y = 0; y < static_cast<i32>(a.GetHeight()); ++y) {
        const auto* rowA = reinterpret_cast<const u16*>(a.GetBits() + y * a.GetPitch());
        const auto* rowB = reinterpret_cast<const u16*>(b.GetBits() + y * b.GetPitch());
        for (i32 x = 0; x < static_cast<i32>(a.GetWidth()); ++x) {
            // Union writes into the rectangle that it also has to read, so it gets a copy of the
            // old value.
            const RECT before = all;
            const RECT pixel { x, y, x + 1, y + 1 };
            if (rowA[x] != rowB[x])
                ozu_Rect::Union(&all, &before, &pixel);
        }
    }
    return all;
}

class CompositorTest : public UiTest
{
protected:
    CompositorTest()
    {
        // Red grows with x and blue with y, so a piece of the ground copied from the wrong place
        // shows up in the comparison.
        WritePicture("ground.tga", k_PictureRect.right - k_PictureRect.left, k_PictureRect.bottom - k_PictureRect.top,
            [](u32 x, u32 y) { return 0xFF000000 | x << 16 | y; });
        m_picture = m_ui.GetImageCache()->Load("ground.tga");
        m_ui.SetBackgroundColor(k_Ground);
        m_ui.SetBackgroundImage(m_picture, k_PictureRect.left, k_PictureRect.top);
    }
    // SetBackgroundImage hands back the picture it replaces; the interface has let go of it before
    // the cache releases it.
    ~CompositorTest() override { m_ui.GetImageCache()->Release(m_ui.SetBackgroundImage(nullptr, 0, 0)); }

    PaintedWindow& AddWindow(const RECT& rect, u32 layer = 2)
    {
        // Each window gets its own seed, which shifts its stripes against those of the others.
        // m_windows also keeps windows that are later removed from the interface, so that they can
        // be added again.
        auto& window = New<PaintedWindow>(rect, layer, ++m_seed);
        m_windows.push_back(&window);
        m_ui.AddWindow(&window);
        return window;
    }

    // Every visible window over what lies behind it, from the back to the front.
    std::unique_ptr<ozu_Surface> PaintSlowly()
    {
        auto picture = MakeSurface(m_ui.GetWidth(), m_ui.GetHeight());
        const RECT all = m_ui.GetRect();
        ozu_Blitter& blitter = *m_ui.GetBlitter();
        blitter.Fill(picture.get(), &all, k_Ground, 0);
        const RECT ground = ozu_Rect::Offset(k_PictureRect, -k_PictureRect.left, -k_PictureRect.top);
        blitter.Blt(
            picture.get(), k_PictureRect.left, k_PictureRect.top, m_picture->GetSurface(), &ground, blt::k_Copy);
        // Child 0 is the front one, so counting down paints from back to front: three children go
        // 2, 1, 0. The cast requires that every child of the interface is a PaintedWindow.
        for (i32 i = static_cast<i32>(m_ui.GetChildCount()); i-- > 0;) {
            const auto& window = static_cast<const PaintedWindow&>(*m_ui.GetChildAt(i));
            if (window.IsHidden())
                continue;
            const auto surface = MakeSurface(window.GetWidth(), window.GetHeight());
            const auto alpha = MakeSurface(window.GetWidth(), window.GetHeight(), 8);
            surface->SetAlphaSurface(alpha.get());
            window.Paint(surface.get(), alpha.get());
            // The three modes can be combined in one copy; a window with none of them is copied as
            // it is.
            const u32 flags = (window.IsTransparent() ? blt::k_ColourKey : 0)
                | (window.IsTranslucent() ? blt::k_HalfBlend : 0) | (window.IsAlphaChannel() ? blt::k_Alpha : 0);
            const RECT whole { 0, 0, window.GetWidth(), window.GetHeight() };
            blitter.Blt(
                picture.get(), window.GetX(), window.GetY(), surface.get(), &whole, flags != 0 ? flags : blt::k_Copy);
        }
        return picture;
    }

    // What the next frame writes to the screen.
    RECT FindWhatAFrameCopies()
    {
        ozu_Surface& screen = *m_ui.GetScreenSurface();
        const RECT all = m_ui.GetRect();
        const auto marked = MakeSurface(m_ui.GetWidth(), m_ui.GetHeight());
        // A pixel that a frame writes in the marker colour itself would go unnoticed, so windows
        // measured this way must not contain it. The screen stays marked afterwards, outside what
        // was copied.
        m_ui.GetBlitter()->Fill(&screen, &all, k_Marker, 0);
        m_ui.GetBlitter()->Fill(marked.get(), &all, k_Marker, 0);
        Run(10); // the pointer rests meanwhile
        return FindDifference(screen, *marked);
    }

    ozu_Image* m_picture;
    std::vector<PaintedWindow*> m_windows;
    u32 m_seed = 0;
};

} // namespace

TEST_F(CompositorTest, ScreenIsWhatAllWindowsPaintedOverEachOtherGive)
{
    // The fixed seed makes a failing step come back at the same place in the next run.
    std::mt19937 random(7);
    const auto number = [&](i32 below) { return static_cast<i32>(random() % static_cast<u32>(below)); };
    // Left runs from -60 to 539 and top from -60 to 379, so windows also hang over the edges of
    // the screen.
    const auto place = [&] { return RECT { number(600) - 60, number(440) - 60, 0, 0 }; };

    for (int step = 0; step < 400; ++step) {
        if (step == 300)
            m_ui.SetMouse(nullptr); // nobody draws a pointer
        PaintedWindow* window = m_windows.empty() ? nullptr : m_windows[static_cast<u32>(number(8)) % m_windows.size()];
        const bool on = number(2) != 0;
        // Fewer than three windows forces act 0, which adds one. Since m_windows never shrinks,
        // steps 0 to 2 fill it, and the acts that use the window pointer never meet a null one.
        const int act = m_windows.size() < 3 ? 0 : number(12);
        switch (act) {
        case 0:
            if (m_windows.size() < 8) {
                const RECT at = place();
                AddWindow({ at.left, at.top, at.left + 20 + number(300), at.top + 20 + number(200) }, 1 + random() % 3);
            }
            break;
        case 1: window->Move(place().left, place().top); break;
        case 2: window->Offset(number(9) - 4, number(9) - 4); break;
        case 3: m_ui.BringToFront(window); break;
        case 4: on ? window->Show() : window->Hide(); break;
        case 5: window->Resize(20 + number(300), 20 + number(200)); break;
        case 6: window->SetTransparent(on, false); break;
        case 7: window->SetTranslucent(on, false); break;
        case 8: window->SetAlphaChannel(on, false); break;
        // The window stays in m_windows, so later acts may move, remove or patch it while it is
        // off the screen, and act 10 may add one that is already there.
        case 9: m_ui.RemoveWindow(window->GetId()); break;
        case 10: m_ui.AddWindow(window); break;
        default: {
            const i32 x = number(window->GetWidth()), y = number(window->GetHeight());
            window->AddPatch(
                { { x, y, x + 1 + number(40), y + 1 + number(40) }, static_cast<u32>(random() & 0xFFFFFF) });
        }
        }
        if (number(3) != 0)
            continue; // several changes in one frame
        RunFrame();
        const RECT wrong = FindDifference(*m_ui.GetScreenSurface(), *PaintSlowly());
        ASSERT_TRUE(ozu_Rect::IsEmpty(wrong))
            << "after step " << step << ", act " << act << ": " << testing::PrintToString(wrong);
    }
}

TEST_F(CompositorTest, AFrameCopiesOnlyWhatChanged)
{
    PaintedWindow& back = AddWindow({ 100, 100, 300, 300 });
    PaintedWindow& front = AddWindow({ 200, 200, 400, 400 });
    Run(10);
    EXPECT_EQ(FindWhatAFrameCopies(), RECT {}) << "nothing changed";

    back.AddPatch({ { 10, 10, 20, 30 }, 0xFFFFFF });
    EXPECT_EQ(FindWhatAFrameCopies(), (RECT { 110, 110, 120, 130 }));
    // On the screen this is { 190, 210, 230, 220 }; the front window begins at x = 200, which
    // leaves ten columns.
    back.AddPatch({ { 90, 110, 130, 120 }, 0xFFFFFF });
    EXPECT_EQ(FindWhatAFrameCopies(), (RECT { 190, 210, 200, 220 })) << "the front window hides the rest";

    const i32 draws = back.m_draws;
    front.Hide();
    EXPECT_EQ(FindWhatAFrameCopies(), (RECT { 200, 200, 400, 400 }));
    EXPECT_EQ(back.m_draws, draws) << "an uncovered window has its picture still";

    front.Show();
    front.SetTranslucent(true, false);
    // Showing the window and changing its blending get a frame of their own, so the next
    // measurement sees only the patch. That patch covers { 210, 210, 220, 220 }, yet the whole
    // front window is copied.
    RunFrame();
    back.AddPatch({ { 110, 110, 120, 120 }, 0 });
    EXPECT_EQ(FindWhatAFrameCopies(), (RECT { 200, 200, 400, 400 })) << "what shines through is put together anew";
}

TEST_F(CompositorTest, AFrameInWhichOneControlChangedCopiesThatAlone)
{
    ozu_Window& window = OpenWindow({ 100, 100, 400, 400 });
    for (i32 i = 0; i < 5; ++i)
        window.AddChild(&New<ozu_Control>(ozu_UniqueId(), 20, 40 * i, 100, 20, nullptr, nullptr));
    Run(50);
    EXPECT_EQ(FindWhatAFrameCopies(), RECT {});

    // Child 2 of five is the middle one from either end. It lies at 20, 80 in a window at 100,
    // 100, hence 120, 180 on the screen.
    static_cast<ozu_Control*>(window.GetChildAt(2))->SetText("changed");
    EXPECT_EQ(FindWhatAFrameCopies(), (RECT { 120, 180, 220, 200 }));
}

// A picture on the left, a text on the right.
class Label : public ozu_Control
{
public:
    explicit Label(i32* result)
        : ozu_Control(result, ozu_UniqueId(), 0, 0, 20, 10, nullptr, nullptr)
    { }

    // Pictures and texts may come in separate passes, so each half shows how its own pass was
    // treated. The rectangles are used as window coordinates, which is right only because the
    // label sits at 0, 0.
    void Draw(const PaintRequest& paint) override
    {
        if (paint.HasPictures())
            Paint({ 0, 0, 10, 10 });
        if (paint.HasTexts())
            Paint({ 10, 0, 20, 10 });
    }

private:
    void Paint(const RECT& rect)
    {
        g_pUI->GetBlitter()->Fill(GetOwnerWindow()->GetColourSurface(), &rect, 0xFFFFFF, 0);
    }
};

TEST_F(CompositorTest, TextsStayCrispOverABlendedWindowUnlessItSaysOtherwise)
{
    const u16 white = RgbToScreenPixel(255, 255, 255);
    const struct
    {
        bool windowBlend, opaqueControls;
        bool crispPicture, crispText;
    } k_Cases[] = { { false, false, false, true }, { true, false, false, false }, { false, true, true, true } };
    for (const auto& c : k_Cases) {
        // Each round adds a window, so the next one stands 100 pixels further right and gets a
        // layout name of its own.
        const u32 left = 100 * m_ui.GetChildCount();
        const std::string name = "page" + std::to_string(left);
        AddLayout(name + " {\nint\twidthpix\t100\nint\theightpix\t50\nint\txpix\t" + std::to_string(left)
            + "\nbool\twindowblend\t" + (c.windowBlend ? "TRUE" : "FALSE") + "\n}\n");
        auto& window = New<ozu_Window>(ozu_UniqueId(), name.c_str(), 0u, 2u);
        window.SetTranslucent(true, c.opaqueControls);
        auto& label = New<Label>();
        window.AddChild(&label);
        m_ui.AddWindow(&window);
        RunFrame();
        const auto* row = reinterpret_cast<const u16*>(m_ui.GetScreenSurface()->GetBits()) + left;
        // White over the ground stays pure white only where it was not blended. Column 5 lies in
        // the label's picture half, column 15 in its text half.
        EXPECT_EQ(row[5] == white, c.crispPicture) << name;
        EXPECT_EQ(row[15] == white, c.crispText) << name;
    }
}

TEST_F(CompositorTest, RedrawShowsOneWindowAtOnce)
{
    PaintedWindow& one = AddWindow({ 0, 0, 50, 50 });
    PaintedWindow& other = AddWindow({ 100, 0, 150, 50 });
    RunFrame();
    const auto before = MakeSurface(m_ui.GetWidth(), m_ui.GetHeight());
    const RECT all = m_ui.GetRect();
    m_ui.GetBlitter()->Blt(before.get(), 0, 0, m_ui.GetScreenSurface(), &all, blt::k_Copy);

    one.AddPatch({ { 10, 10, 20, 20 }, 0xFFFFFF });
    other.AddPatch({ { 10, 10, 20, 20 }, 0xFFFFFF });
    m_ui.Redraw(&one);
    EXPECT_EQ(FindDifference(*before, *m_ui.GetScreenSurface()), (RECT { 10, 10, 20, 20 }));
    EXPECT_TRUE(m_ui.GetPresentList().IsEmpty()) << "the window may be gone in the next frame";

    RunFrame();
    // The other window's change was not lost with the empty list. Its patch lies at { 110, 10,
    // 120, 20 }, and the box around both patches reaches from 10 to 120.
    EXPECT_EQ(FindDifference(*before, *m_ui.GetScreenSurface()), (RECT { 10, 10, 120, 20 }));
}

TEST_F(CompositorTest, PresentRecordsGoFromTheTopLeftOnTheNewestFirst)
{
    PaintedWindow& window = AddWindow({ 10, 10, 200, 200 });
    PaintedWindow& shifted = AddWindow({ 0, 0, 200, 200 });
    const struct
    {
        RECT rect;
        PaintedWindow* window;
    } k_Queued[] = { { { 0, 50, 5, 55 }, &window }, { { 20, 0, 25, 5 }, &window }, { { 0, 0, 5, 5 }, &window },
        { { 10, 10, 15, 15 }, &shifted }, { { 4, 4, 4, 9 }, &window } };
    // The order follows the place on the screen, though records keep window coordinates. The
    // window at 10, 10 puts { 0, 0, 5, 5 } at the same point as { 10, 10, 15, 15 } of the window
    // at 0, 0, and the one queued later wins. The last rectangle has no width and is dropped.
    for (const auto& queued : k_Queued)
        m_ui.QueuePresentRecord(&queued.rect, queued.window);

    std::vector<RECT> order;
    for (const PresentRecord& record : m_ui.GetPresentList())
        order.push_back(record.rect);
    EXPECT_EQ(order, (std::vector<RECT> { { 10, 10, 15, 15 }, { 0, 0, 5, 5 }, { 20, 0, 25, 5 }, { 0, 50, 5, 55 } }));
}
