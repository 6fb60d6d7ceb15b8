/*
 * Drives ozu_Window by direct calls and with a simulated pointer, and checks what becomes of its
 * layout flags, surfaces, dirty rectangles and place among other windows. The windows hang in
 * m_ui, where index 0 is the frontmost. The pointer tests move, press or click, let the interface
 * run so that it takes the input in, and then look at position, parent or order.
 */
#include "ui/window.h"

#include "media/pixels/surface.h"
#include "support/rects.h"
#include "support/ui_test.h"
#include "ui/registry.h"

TEST_F(UiTest, WindowReadsItsLayoutBlock)
{
    AddLayout("keyed {\nint\twidthpix\t50\nint\theightpix\t40\nbool\ttransparent\tTRUE\nbool\topaquecontrols\tTRUE\n"
              "int\tchromared\t255\nint\tchromagreen\t0\nint\tchromablue\t511\nbool\tblindness\tTRUE\n}\n"
              "plain {\nint\twidthpix\t50\nint\theightpix\t40\nint\ttransparent\t1\nbool\talphachannel\tFALSE\n}\n");
    auto& keyed = New<ozu_Window>(ozu_UniqueId(), "keyed", 0u, 2u);
    EXPECT_TRUE(keyed.IsTransparent());
    EXPECT_TRUE(keyed.HasOpaqueControls());
    EXPECT_TRUE(keyed.IsBlind());
    EXPECT_EQ(keyed.GetDepth(), 16u);
    // The layout's 511 for blue ends as 255. Cutting to eight bits and limiting to 255 both give
    // that, so this does not tell the two apart.
    EXPECT_EQ(keyed.GetColourSurface()->GetColourKey(), RgbToScreenPixel(255, 0, 255));
    EXPECT_EQ(keyed.GetCompositionSurface()->GetColourKey(), RgbToScreenPixel(255, 0, 255));

    auto& plain = New<ozu_Window>(ozu_UniqueId(), "plain", 0u, 2u);
    EXPECT_FALSE(plain.IsBlended()) << "an int is no bool";
    // No flag of this block took effect, so there is no colour surface.
    EXPECT_EQ(plain.GetColourSurface(), nullptr);
    EXPECT_TRUE(plain.GetDirtyList().IsEmpty());

    // Starts as k_Ok, so that k_Failed can only come from the attempt to make a window without a
    // layout block.
    i32 result = result::k_Ok;
    EXPECT_EQ(::Make<ozu_Window>(&result, 1, "nowhere", 0u, 2u), nullptr);
    EXPECT_EQ(result, result::k_Failed);
}

TEST_F(UiTest, ModalAndCloseOnOutsideClickExcludeEachOther)
{
    ozu_Window& window = OpenWindow({ 0, 0, 10, 10 });
    window.SetCloseOnOutsideClick(true);
    // Both setters return the value from before: false here, since the window was not modal yet.
    EXPECT_FALSE(window.SetModal(true));
    EXPECT_TRUE(window.IsModal());
    // SetModal(true) had cleared this flag, so the former value is false although it was set to
    // true above.
    EXPECT_FALSE(window.SetCloseOnOutsideClick(true)) << "it was switched off";
    EXPECT_FALSE(window.IsModal());
}

TEST_F(UiTest, InvalidRectanglesOfAWindowHaveEvenEdges)
{
    ozu_Window& window = OpenWindow({ 0, 0, 100, 50 });
    const struct
    {
        // The left edge goes down to an even number and the right one up: 3 to 7 is stored as 2 to
        // 8. A right edge of 99 in this window of width 100 stays 99, and what hangs over the
        // window is cut off.
        RECT given, stored;
    } k_Cases[] = { { { 3, 0, 7, 5 }, { 2, 0, 8, 5 } }, { { 3, 0, 99, 5 }, { 2, 0, 99, 5 } },
        { { -10, -10, 200, 200 }, { 0, 0, 100, 50 } } };
    for (const auto& c : k_Cases) {
        // Without this, begin() could still be the rectangle of the case before.
        window.GetDirtyList().Clear();
        window.Invalidate(&c.given);
        EXPECT_EQ(*window.GetDirtyList().begin(), c.stored);
    }
    window.GetDirtyList().Clear();
    // Starts at x = 100, the first column past the window, so nothing is left to store.
    window.InvalidateRect(100, 0, 200, 10);
    EXPECT_TRUE(window.GetDirtyList().IsEmpty());
}

TEST_F(UiTest, SurfacesThatAreMadeAgainKeepKeyAndAlpha)
{
    ozu_Window& window = OpenWindow({ 0, 0, 100, 50 });
    window.SetTransparent(true, false);
    window.SetAlphaChannel(true, false);
    // Two different keys, so that a mix-up of the surfaces would show.
    window.GetColourSurface()->SetColourKey(0x1234);
    window.GetCompositionSurface()->SetColourKey(0x4321);

    // True when both surfaces have their own key again and the window and its colour surface share
    // one alpha surface.
    const auto isWhole = [&] {
        const ozu_Surface* colour = window.GetColourSurface();
        return colour != nullptr && colour->GetColourKey() == 0x1234
            && window.GetCompositionSurface()->GetColourKey() == 0x4321 && colour->GetAlphaSurface() != nullptr
            && colour->GetAlphaSurface() == window.GetAlphaSurface();
    };
    EXPECT_TRUE(isWhole());

    const ozu_Surface* before = window.GetColourSurface();
    window.Resize(50, 20);
    EXPECT_EQ(window.GetColourSurface(), before) << "a smaller window keeps its surfaces";
    // One pixel wider than the surfaces were made for, so they have to be made again.
    window.Resize(101, 50);
    EXPECT_EQ(window.GetColourSurface()->GetWidth(), 101u);
    EXPECT_TRUE(isWhole());

    // With this set, hiding gives up the surfaces and showing makes them again.
    window.SetReleaseWhenHidden(true);
    window.Hide();
    EXPECT_EQ(window.GetColourSurface(), nullptr);
    EXPECT_EQ(window.GetCompositionSurface(), nullptr);
    window.Show();
    EXPECT_TRUE(isWhole());
    // Removal takes the window out of m_ui but does not destroy it: the same object is asked for
    // its surfaces and then added again.
    m_ui.RemoveWindow(window.GetId());
    EXPECT_EQ(window.GetColourSurface(), nullptr);
    m_ui.AddWindow(&window);
    EXPECT_TRUE(isWhole());
}

TEST_F(UiTest, AWindowThatGetsNoSurfacesShowsNothing)
{
    // 2^60 pixels, more than can be had, so making the surfaces fails.
    ozu_Window& window = OpenWindow({ 0, 0, 1 << 30, 1 << 30 });
    window.AddChild(&New<ozu_Control>(ozu_UniqueId(), 0, 0, 50, 20, nullptr, nullptr));
    window.SetAlphaChannel(true, false);
    // The window and its child must get through this without a surface to draw on.
    Run(20);
    EXPECT_EQ(window.GetColourSurface(), nullptr);
    EXPECT_EQ(window.GetAlphaSurface(), nullptr);
    // The wish for an alpha channel outlives the failure, so a size that can be had brings the
    // surface without a second call.
    window.Resize(100, 50);
    EXPECT_NE(window.GetAlphaSurface(), nullptr);
}

TEST_F(UiTest, AWindowFollowsThePointerUntilTheButtonIsReleased)
{
    ozu_Window& window = OpenWindow({ 100, 100, 200, 150 });
    window.SetDraggable(true);
    // The window moves as far as the pointer, by 200 and 100, and keeps its size of 100 by 50.
    Drag({ 110, 110 }, { 310, 210 });
    EXPECT_EQ(window.GetRect(), (RECT { 300, 200, 400, 250 }));
    m_player.MoveTo({ 0, 0 });
    Run(30);
    EXPECT_EQ(window.GetX(), 300);

    // The button is released while the window is away.
    m_player.MoveTo({ 310, 210 });
    Run(30);
    m_player.Press();
    Run(30);
    m_ui.RemoveWindow(window.GetId());
    m_player.Release();
    Run(30);
    m_ui.AddWindow(&window);
    // The window missed the release. Had it kept its hold on the pointer, it would move now,
    // although this drag starts outside it.
    Drag({ 0, 0 }, { 50, 50 });
    EXPECT_EQ(window.GetX(), 300);

    // It can be taken only where it was when it was made.
    window.Resize(200, 50);
    // x = 450 is 150 into the window: inside its new width of 200 but beyond the 100 it was made
    // with.
    Drag({ 450, 210 }, { 460, 210 });
    EXPECT_EQ(window.GetX(), 300);
}

TEST_F(UiTest, APressBringsAWindowToTheFrontOfItsLayer)
{
    ozu_Window& ground = OpenWindow({ 0, 0, 640, 480 }, 0);
    ozu_Window& left = OpenWindow({ 0, 0, 100, 100 }, 2);
    ozu_Window& right = OpenWindow({ 50, 0, 150, 100 }, 2);
    Click(10, 10);
    EXPECT_EQ(m_ui.GetChildAt(0), &left);
    // x = 60 lies in both windows, which share the columns 50 to 99, and the left one is in front
    // by now.
    Click(60, 10);
    EXPECT_EQ(m_ui.GetChildAt(0), &left) << "the covered one does not see the press";
    Click(120, 10);
    EXPECT_EQ(m_ui.GetChildAt(0), &right);
    // Hits just the ground window. It is alone in layer 0, so the press leaves it at the back, at
    // index 2.
    Click(300, 300);
    EXPECT_EQ(m_ui.GetChildAt(2), &ground);
}

TEST_F(UiTest, AMenuClosesOnAClickBesideIt)
{
    // Gives the click beside the menu a window of its own to land on; the menu has to close even
    // so.
    OpenWindow({ 0, 0, 640, 480 }, 0);
    ozu_Window& menu = OpenWindow({ 100, 100, 200, 200 }, 4);
    menu.SetCloseOnOutsideClick(true);
    Click(150, 150);
    EXPECT_EQ(menu.GetParent(), &m_ui);
    Click(50, 50);
    EXPECT_EQ(menu.GetParent(), nullptr);
}

TEST_F(ControlTest, AModalWindowKeepsTheMouseFromTheOthers)
{
    auto& control = Make<ozu_Control>();
    // Lies away from the pointer, so it is being modal, not covering the control, that counts
    // below.
    ozu_Window& dialog = OpenWindow({ 300, 300, 400, 400 }, 4);
    m_player.MoveTo({ 50, 20 });
    Run(50);
    EXPECT_TRUE(control.IsActive());

    dialog.SetModal(true);
    // One pixel further, so that there is a new mouse event after the dialog became modal.
    m_player.MoveTo({ 51, 20 });
    Run(50);
    EXPECT_FALSE(control.IsActive());
}

// Something in it is new when the next event comes, and the button is still down.
TEST_F(UiTest, ADialogThatAPressOpensStaysInFront)
{
    class Opener : public ozu_Control
    {
    public:
        using ozu_Control::ozu_Control;
        void OnLeftDownInside(const ozu_MouseEvent&) override { m_open(); }
        std::function<void()> m_open;
    };
    // In the same layer as the dialog. The press that opens the dialog also brings this page to
    // the front, which must not put it over the dialog.
    ozu_Window& page = OpenWindow({ 0, 0, 640, 480 }, 4);
    auto& opener = New<Opener>(ozu_UniqueId(), 0, 0, 640, 480, nullptr, nullptr);
    page.AddChild(&opener);
    ozu_Window* dialog = nullptr;
    opener.m_open = [&] {
        dialog = &OpenWindow({ 100, 100, 200, 200 }, 4);
        dialog->SetModal(true);
        dialog->AddChild(&New<ozu_Control>(ozu_UniqueId(), 0, 0, 10, 10, nullptr, nullptr));
    };
    // This point is in the opener and in the dialog too, so the release comes where the dialog now
    // lies.
    Click(150, 150);
    EXPECT_EQ(m_ui.GetChildAt(0), dialog);
}

TEST_F(UiTest, TheSecondOfTwoQuickClicksMissesWhatTheFirstOneOpened)
{
    class Key : public ozu_Control
    {
    public:
        using ozu_Control::ozu_Control;
        void OnLeftDownInside(const ozu_MouseEvent&) override { ++m_presses; }
        void OnLeftUpInside(const ozu_MouseEvent&) override { m_onClick(); }
        i32 m_presses = 0;
        // Does nothing by default, because calling an empty std::function would throw, and the
        // second key gets no action of its own.
        std::function<void()> m_onClick = [] {};
    };
    // Puts a key in the same place on each page, so that a click that came too late for the first
    // would hit the second.
    const auto openPage = [&](Key** key) -> ozu_Window& {
        ozu_Window& page = OpenWindow({ 0, 0, 640, 480 });
        *key = &New<Key>(ozu_UniqueId(), 0, 0, 100, 40, nullptr, nullptr);
        page.AddChild(*key);
        return page;
    };
    Key *first, *second;
    ozu_Window& next = openPage(&second);
    next.HideTree();
    ozu_Window& page = openPage(&first);
    first->m_onClick = [&] {
        page.HideTree();
        next.ShowTree();
    };
    // The first release swaps the pages, so the second press falls on the second key, which must
    // not count it.
    DoubleClick(50, 20);
    EXPECT_EQ(second->m_presses, 0);
    // After a pause the same double click is a new one, and both of its presses count.
    Run(200);
    DoubleClick(50, 20);
    EXPECT_EQ(second->m_presses, 2);
}
