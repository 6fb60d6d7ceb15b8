/*
 * Tests what a control does when the pointer, the keyboard or the program acts on it. Controls
 * come from layout text or are built directly, the simulated player moves and presses, and Run
 * lets time pass so that frames can react. What a control tells its action is compared as a list
 * of reports, while focus, press and mouse capture are read from three shared globals. Several
 * tests take a control away in the middle of a call, since none of those globals may go on
 * pointing at it.
 */
#include "ui/control.h"

#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "support/rects.h"
#include "support/ui_test.h"

namespace {

constexpr i32 k_Event = 1; // any that a control has

class ControlBaseTest : public ControlTest
{
protected:
    // Turns corners into the four layout lines for position and size: { 30, 10, 100, 60 } gives
    // 30, 10, 70 and 50. Each line ends in a newline, so further layout text can be appended
    // directly.
    static std::string PlaceAt(const RECT& rect)
    {
        const auto line = [](const char* key, i32 value) {
            return std::string("int\t") + key + '\t' + std::to_string(value) + '\n';
        };
        return line("xpix", rect.left) + line("ypix", rect.top) + line("widthpix", rect.right - rect.left)
            + line("heightpix", rect.bottom - rect.top);
    }
};

} // namespace

TEST_F(ControlBaseTest, ThePointerActivatesTheFrontControlOnly)
{
    // The control made first lies in front. The two overlap from x = 30 to 60, so 90 hits only the
    // back one and 40 hits both.
    auto& front = Make<ozu_Control>(PlaceAt({ 10, 10, 60, 60 }));
    auto& back = Make<ozu_Control>(PlaceAt({ 30, 10, 100, 60 }));
    Run(50);

    m_player.MoveTo({ 90, 30 });
    Run(30);
    EXPECT_TRUE(back.IsActive());
    m_player.MoveTo({ 40, 30 });
    Run(30);
    EXPECT_TRUE(front.IsActive());
    EXPECT_FALSE(back.IsActive());
    m_player.MoveTo({ 300, 300 });
    Run(30);
    EXPECT_FALSE(front.IsActive());
    // Gaining and losing activity both send event 0. At the second move the front control's gain
    // is told before the back one's loss.
    EXPECT_EQ(TakeReports(), (Reports { { &back, 0, 0 }, { &front, 0, 0 }, { &back, 0, 0 }, { &front, 0, 0 } }));
}

TEST_F(ControlBaseTest, ACallbackTakesThePlaceOfTheAction)
{
    auto& control = Make<ozu_Control>();
    i32 calls = 0;
    // It replaces itself and deletes the control while it runs.
    control.SetCallback(
        [&, text = std::string("what it holds must outlive the call")](ozu_Control* caller, i32, std::intptr_t data) {
            // From here on the control no longer refers to this callback, and after the next line
            // the control is gone too. The captured text and the reference to calls are still used
            // afterwards, so Notify has to keep the callable alive until it returns and must not
            // touch the control again.
            caller->SetAction(nullptr);
            delete caller;
            calls += text.size() > 30 ? static_cast<i32>(data) : 0;
        },
        &m_recorder);
    control.Notify(k_Event, 7);
    EXPECT_EQ(calls, 7);
    EXPECT_EQ(TakeReports(), Reports {});

    auto& other = Make<ozu_Control>();
    other.SetCallback([&](ozu_Control*, i32, std::intptr_t) { ++calls; }, nullptr);
    // Setting an action drops the callback, so the next event is reported to the recorder.
    EXPECT_EQ(other.SetAction(&m_recorder), nullptr);
    other.Notify(k_Event, 1);
    EXPECT_EQ(TakeReports(), (Reports { { &other, k_Event, 1 } }));
}

TEST_F(ControlBaseTest, WhoLeavesTheScreenKeepsNeitherFocusNorPress)
{
    const std::pair<const char*, void (*)(ozu_Control&, ozu_Window&)> k_Ways[] = {
        { "hidden", [](ozu_Control& control, ozu_Window&) { control.GetParent()->HideTree(); } },
        { "disabled", [](ozu_Control& control, ozu_Window&) { control.Enable(false); } },
        { "removed",
            [](ozu_Control& control, ozu_Window& window) { window.RemoveChild(control.GetParent()->GetId()); } },
        { "removed from its group",
            [](ozu_Control& control, ozu_Window&) { control.GetParent()->RemoveChild(control.GetId()); } },
        { "without a window", [](ozu_Control&, ozu_Window& window) { g_pUI->RemoveWindow(window.GetId()); } },
        { "deleted", [](ozu_Control& control, ozu_Window&) { delete &control; } },
        { "without a group", [](ozu_Control& control, ozu_Window&) { delete control.GetParent(); } },
        { "in a window that is deleted", [](ozu_Control&, ozu_Window& window) { delete &window; } },
    };
    for (const auto& [way, leave] : k_Ways) {
        // Some ways destroy the window or the group, so every round builds all three anew.
        auto& window = OpenWindow({ 0, 0, 100, 100 });
        auto& group = New<ozu_Control>(1, 0, 0, 50, 50, nullptr, nullptr);
        auto& control = New<ozu_Control>(2, 0, 0, 20, 20, nullptr, nullptr);
        window.AddChild(&group);
        group.AddChild(&control);
        EXPECT_EQ(control.GetOwnerWindow(), &window);
        // All three globals point at the control before it leaves, so each way has to clear every
        // one of them. The last check compares only the address, as the control may already be
        // deleted.
        control.TakeFocus();
        control.Engage();
        SetMouseCapture(&control, false);
        leave(control, window);
        EXPECT_EQ(g_pFocusControl, nullptr) << way;
        EXPECT_EQ(g_pEngagedControl, nullptr) << way;
        EXPECT_NE(g_pMouseCapture, &control) << way;
    }
}

TEST_F(ControlBaseTest, APressThatTakesItsControlAwayStopsThere)
{
    class Target : public ozu_Control
    {
    public:
        using ozu_Control::ozu_Control;
        void OnLeftDownInside(const ozu_MouseEvent&) override
        {
            // Notify comes last because the callback may delete this object; no member may be used
            // after it.
            if (IsCaptureFreeOrOwn()) {
                SetMouseCapture(this, false);
                ++m_presses;
                Notify(k_Event, 0);
            }
        }
        i32 m_presses = 0;
    };
    auto& behind = Make<Target>();
    auto& window = OpenWindow({ 0, 0, 200, 100 });
    // The same window serves all rounds, so the way that hides it has to be the last.
    const std::pair<const char*, void (*)(ozu_Control&)> k_Ways[] = {
        { "removed", [](ozu_Control& control) { control.GetParent()->RemoveChild(control.GetId()); } },
        { "deleted", [](ozu_Control& control) { delete &control; } },
        { "hidden with its window", [](ozu_Control& control) { control.GetOwnerWindow()->HideTree(); } },
    };
    for (const auto& [way, leave] : k_Ways) {
        i32 presses = 0;
        auto& target = New<Target>(1, 10, 10, 100, 20, nullptr, nullptr);
        target.SetCallback(
            [&, leave](ozu_Control* control, i32 event, std::intptr_t) {
                // The control also reports event 0 when the pointer enters it; reacting to that
                // would take it away before the press.
                if (event != k_Event)
                    return;
                ++presses;
                leave(*control);
            },
            nullptr);
        window.AddChild(&target);
        Run(50);
        Click(20, 20);
        EXPECT_EQ(presses, 1) << way;
        EXPECT_EQ(behind.m_presses, 0) << way;
    }
}

TEST_F(ControlBaseTest, FocusAndPressBelongToOneControlAtATime)
{
    auto& first = Make<ozu_Control>();
    auto& second = Make<ozu_Control>();
    EXPECT_EQ(first.DropFocus(), ozu_Control::k_NotHeld);
    EXPECT_EQ(first.Disengage(), ozu_Control::k_NotHeld);
    first.TakeFocus();
    first.Engage();
    // TakeFocus and Engage return the previous holder, which is the control itself when it already
    // held the press.
    EXPECT_EQ(second.TakeFocus(), &first);
    EXPECT_EQ(second.Engage(), &first);
    EXPECT_EQ(second.Engage(), &second);
    EXPECT_EQ(g_pEngagedControl, &second);

    // A disabled control still takes the focus away from its holder but does not keep it, so
    // nobody has it afterwards.
    first.Enable(false);
    EXPECT_EQ(first.TakeFocus(), &second);
    EXPECT_EQ(g_pFocusControl, nullptr);
}

TEST_F(ControlBaseTest, AKeyIsComparedWithTheOneOfTheFrameBefore)
{
    class Typist : public ozu_Control
    {
    public:
        using ozu_Control::ozu_Control;
        void OnKeyboard(const ozu_KeyEvent& event) override
        {
            // Counts only the change from up to down: Space held for 100 ms counts once and Enter
            // once more, which makes two. A frozen control hears neither.
            if (event.down != 0 && m_previousKeyEvent.down == 0)
                ++m_presses;
        }
        i32 m_presses = 0;
    };
    auto& typist = Make<Typist>();
    typist.TakeFocus();
    m_player.PressKey("Space");
    Run(100);
    m_player.ReleaseKey("Space");
    Run(20);
    TapKey("Enter");
    EXPECT_EQ(typist.m_presses, 2);
    typist.SetFrozen(true);
    TapKey("Enter");
    EXPECT_EQ(typist.m_presses, 2);
}

TEST_F(ControlBaseTest, TheTipShowsWhenThePointerRests)
{
    const std::string tip = "tipwindow {\nint\twidthpix\t100\nint\theightpix\t30\n}\n";
    const struct
    {
        const char* where;
        RECT control;
        // The tip is 100 by 30, centred on the pointer and ending 10 above it, then pushed back
        // onto the screen. Pointer 210, 210 gives 160, 170; at x = 635 the 585 is limited to 640 -
        // 100 = 540, and a top of -25 becomes 0.
        POINT pointer, tip;
    } k_Cases[] = {
        { "over the pointer", { 200, 200, 300, 220 }, { 210, 210 }, { 160, 170 } },
        { "at the left edge", { 0, 200, 50, 220 }, { 10, 210 }, { 0, 170 } },
        { "at the top right", { 600, 10, 640, 30 }, { 635, 15 }, { 540, 0 } },
    };
    for (const auto& c : k_Cases) {
        auto& control = Make<ozu_Control>(PlaceAt(c.control) + tip);
        const ozu_Window& window = *control.GetTipWindow();
        // The pointer first rests away from the controls, so that the wait starts afresh. The tip
        // must still be missing after 490 ms and be there after 530.
        m_player.MoveTo({ 400, 400 });
        Run(50);
        m_player.MoveTo(c.pointer);
        Run(490);
        EXPECT_EQ(window.GetParent(), nullptr) << c.where;
        Run(40);
        ASSERT_EQ(window.GetParent(), &m_ui) << c.where;
        EXPECT_EQ((POINT { window.GetX(), window.GetY() }), c.tip) << c.where;

        m_player.MoveTo({ 400, 400 });
        Run(20);
        EXPECT_EQ(window.GetParent(), nullptr) << c.where;
    }

    // It goes with its control, however that goes.
    auto& control = Make<ozu_Control>(PlaceAt({ 200, 300, 300, 320 }) + tip);
    // Disabling comes first because the control must survive it for the round that deletes it.
    for (const bool disabled : { true, false }) {
        // The target is 211 in the first round and 210 in the second, so the pointer really moves
        // and the wait begins again.
        m_player.MoveTo({ 210 + disabled, 310 });
        Run(550);
        const u32 before = m_ui.GetChildCount();
        if (disabled)
            control.Enable(false);
        else
            delete &control;
        // No time passes between the change and this check, so the tip has to be removed within
        // the call itself and not by a later frame.
        EXPECT_EQ(m_ui.GetChildCount(), before - 1);
        if (disabled)
            control.Enable(true);
    }
}

TEST_F(ControlBaseTest, ThePictureFollowsTheState)
{
    WritePicture("normal.tga", 100, 20, 0xFF800000);
    WritePicture("active.tga", 100, 20, 0xFF008000);
    WritePicture("focus.tga", 100, 20, 0xFF000080);
    WritePicture("off.tga", 100, 20, 0xFF808080);
    auto& control = Make<ozu_Control>("string\timage0\t\"normal.tga\"\nstring\tactiveimage0\t\"active.tga\"\n"
                                      "string\tfocusimage0\t\"focus.tga\"\nstring\tdisabledimage0\t\"off.tga\"\n");
    Run(30);
    EXPECT_EQ(ColorAt(50, 20), 0x800000u);
    m_player.MoveTo({ 50, 20 });
    Run(30);
    EXPECT_EQ(ColorAt(50, 20), 0x008000u);
    control.TakeFocus();
    Run(30);
    EXPECT_EQ(ColorAt(50, 20), 0x000080u) << "nothing is drawn for both at once: the focus comes first";
    control.Enable(false);
    Run(30);
    EXPECT_EQ(ColorAt(50, 20), 0x808080u);

    // The pointer leaves a control that hears nothing.
    m_player.MoveTo({ 300, 300 });
    Run(30);
    // The normal picture returns, not the focus one: disabling took the focus away, and enabling
    // does not give it back.
    control.Enable(true);
    Run(30);
    EXPECT_EQ(ColorAt(50, 20), 0x800000u);

    auto& bare = Make<ozu_Control>();
    const RECT rect;
    EXPECT_EQ(bare.DrawImageGroup(0, m_window.GetColourSurface(), &rect, nullptr), ozu_Control::k_NothingToDraw);
}

TEST_F(ControlBaseTest, AControlWithHolesShowsWhatLiesBehindIt)
{
    WritePicture("wall.tga", 200, 100, 0xFF008000);
    WritePicture("glass.tga", 20, 20, 0x80F80000);
    // Made before the wall, the glass lies in front of it, and its alpha of 0x80 lets the wall
    // through by about half.
    auto& glass = Make<ozu_Control>(
        PlaceAt({ 50, 50, 70, 70 }) + "string\timage0\t\"glass.tga\"\nstring\timagebltflag\t\"alphachannel\"\n");
    Make<ozu_Control>(PlaceAt({ 0, 0, 200, 100 }) + "string\timage0\t\"wall.tga\"\n");
    Run(30);
    const u32 mixed = ColorAt(60, 60);
    EXPECT_NE(mixed, 0x008000u);

    // Drawn again in its place, it neither thickens nor touches its surroundings.
    for (i32 i = 0; i < 3; ++i) {
        // The wall has to be put back under the glass before each redraw; otherwise every round
        // would blend more red onto the last mixture.
        glass.SetDirty(dirty::k_Redraw);
        Run(10);
    }
    EXPECT_EQ(ColorAt(60, 60), mixed);
    // Columns 49 and 70 are the first ones outside the glass, since its right edge of 70 is
    // exclusive.
    EXPECT_EQ(ColorAt(49, 60), 0x008000u);
    EXPECT_EQ(ColorAt(70, 60), 0x008000u);
}
