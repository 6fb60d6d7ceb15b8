/*
 * Feeds mouse events straight to small region trees and compares which handlers run, and in which
 * order. A Probe writes its name and the handler into a log owned by the fixture, then runs a hook
 * that may move or delete regions. Send empties the log, moves the clock on, hands over one event
 * and returns what was logged. What a region reports depends on the event before it, so the order
 * of the sends within a test matters.
 */
#include "support/ui_test.h"

#include <functional>

namespace {

// Writes down which handlers it hears of, and may do something in them.
class Probe : public ozu_Region
{
public:
    Probe(i32* result, std::string* log, std::string name, i32 id, const RECT& rect)
        : ozu_Region(result, id, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top)
        , m_log(log)
        , m_name(std::move(name))
    { }

    std::function<void(std::string_view)> m_onCall;
    i32 m_draws = 0;

    void BeginInput(const ozu_MouseEvent&) override { Call("begin"); }
    void OnInput(const ozu_MouseEvent&) override { Call("end"); }
    void OnMouseEnter(const ozu_MouseEvent&) override { Call("enter"); }
    void OnMouseLeave(const ozu_MouseEvent&) override { Call("leave"); }
    void OnMouseMoveInside(const ozu_MouseEvent&) override { Call("inside"); }
    void OnMouseMoveOutside(const ozu_MouseEvent&) override { Call("outside"); }
    void OnLeftDragEnter(const ozu_MouseEvent&) override { Call("drag-enter"); }
    void OnLeftDragLeave(const ozu_MouseEvent&) override { Call("drag-leave"); }
    void OnLeftDragInside(const ozu_MouseEvent&) override { Call("drag"); }
    void OnLeftDragOutside(const ozu_MouseEvent&) override { Call("drag-out"); }
    void OnRightDragEnter(const ozu_MouseEvent&) override { Call("rdrag-enter"); }
    void OnRightDragLeave(const ozu_MouseEvent&) override { Call("rdrag-leave"); }
    void OnRightDragInside(const ozu_MouseEvent&) override { Call("rdrag"); }
    void OnRightDragOutside(const ozu_MouseEvent&) override { Call("rdrag-out"); }
    void OnLeftDownInside(const ozu_MouseEvent& event) override
    {
        // The one handler here that goes on to its base class, and only if the hook has left the
        // probe alive.
        if (Call("down"))
            ozu_Region::OnLeftDownInside(event);
    }
    void OnLeftDownOutside(const ozu_MouseEvent&) override { Call("down-out"); }
    void OnLeftUpInside(const ozu_MouseEvent&) override { Call("up"); }
    void OnLeftUpOutside(const ozu_MouseEvent&) override { Call("up-out"); }
    void OnRightDownInside(const ozu_MouseEvent&) override { Call("rdown"); }
    void OnRightDownOutside(const ozu_MouseEvent&) override { Call("rdown-out"); }
    void OnRightUpInside(const ozu_MouseEvent&) override { Call("rup"); }
    void OnRightUpOutside(const ozu_MouseEvent&) override { Call("rup-out"); }
    void OnLeftDoubleInside(const ozu_MouseEvent&) override { Call("double"); }
    void OnLeftDoubleOutside(const ozu_MouseEvent&) override { Call("double-out"); }
    void OnRightDoubleInside(const ozu_MouseEvent&) override { Call("rdouble"); }
    void OnRightDoubleOutside(const ozu_MouseEvent&) override { Call("rdouble-out"); }
    void OnMouseIdle(const ozu_MouseEvent&) override { Call("idle"); }

    void Draw(const PaintRequest&) override { ++m_draws; }

private:
    // Begin and end stay out of the log but still reach the hook, so a test can act in them. The
    // result tells whether the probe has survived.
    bool Call(std::string_view handler)
    {
        if (handler != "begin" && handler != "end")
            *m_log += (m_log->empty() ? "" : " ") + m_name + std::string(handler);
        // Works on a copy: deleting the probe destroys m_onCall, which must not happen to a
        // function that is running.
        if (const auto act = m_onCall)
            act(handler); // which may delete the probe
        return IsLive(this);
    }

    std::string* m_log;
    std::string m_name;
};

class RegionInputTest : public UiTest
{
protected:
    Probe& NewProbe(const std::string& name, const RECT& rect, ozu_Region* parent)
    {
        // Ids count down from -1, so no two probes of a test share one. A parent does not list a
        // second child with the same id.
        auto& probe = New<Probe>(&m_log, name, --m_lastId, rect);
        parent->AddChild(&probe);
        return probe;
    }

    // A tree of its own below the root: no window in between.
    Probe& NewTop(const RECT& rect)
    {
        auto& top = New<Probe>(&m_log, "", --m_lastId, rect);
        top.SetParent(&m_ui);
        return top;
    }

    // Which handlers the event calls, in their order.
    std::string Send(ozu_Region* region, i32 x, i32 y, std::string_view buttons = "", u32 elapsed = 1000)
    {
        m_log.clear();
        // The usual step of a second is too long for a double press, so a test has to ask for a
        // shorter one. From 0xFFFFF000 there are 4096 ms to the wrap, which the fifth step of 1000
        // crosses.
        m_time += elapsed;
        ozu_MouseEvent event;
        event.x = x;
        event.y = y;
        event.leftButton = buttons.find('L') != buttons.npos ? 0x80 : 0;
        event.rightButton = buttons.find('R') != buttons.npos ? 0x80 : 0;
        event.time = m_time;
        event.remaining = m_remaining;
        // Cleared first, so that what g_pMouseCapture holds afterwards stems from this event.
        SetMouseCapture(nullptr, false);
        m_result = region->ProcessMouseEvent(event, true);
        return m_log;
    }

    std::string m_log;
    i32 m_lastId = 0;
    u32 m_time = 0xFFFFF000; // wraps on the way
    u32 m_remaining = 0;
    i32 m_result = 0;
};

} // namespace

TEST_F(RegionInputTest, HandlersFollowFromTheDifferenceBetweenTwoEvents)
{
    // Movement is reported with the buttons of the event before, and presses and releases follow.
    // Going from both buttons at 15 to none at 16 therefore gives drag and rdrag first, then up
    // and rup. If nothing has changed, the result is idle.
    const struct
    {
        i32 x;
        const char* buttons;
        u32 elapsed;
        const char* handlers;
    } k_Story[] = {
        { 5, "", 1000, "outside" },
        { 5, "", 10, "idle" },
        { 15, "L", 1000, "enter down" },
        { 15, "R", 1000, "rdown up" },
        { 15, "LR", 1000, "down" },
        { 16, "", 1000, "drag rdrag up rup" },
        { 16, "", 1000, "idle" },
        { 17, "L", 1000, "inside down" },
        { 18, "L", 1000, "drag" },
        { 5, "L", 1000, "drag-leave" },
        { 4, "L", 1000, "drag-out" },
        { 4, "", 1000, "up-out" },
        { 4, "R", 1000, "rdown-out" },
        { 15, "R", 1000, "rdrag-enter" },
        { 15, "", 1000, "rup" },
        // Double presses: quick, with one button, on one side of the edge.
        { 15, "L", 1000, "down" },
        { 15, "", 50, "up" },
        { 15, "L", 100, "double" },
        { 15, "", 10, "up" },
        { 15, "L", 30, "double" },
        { 15, "", 1, "up" },
        { 15, "L", 20, "down" },
        { 15, "", 10, "up" },
        { 15, "R", 10, "rdown" },
        { 5, "", 10, "rdrag-leave rup-out" },
        { 5, "L", 10, "down-out" },
        { 5, "", 250, "up-out" },
        { 5, "L", 1, "down-out" },
    };
    // Counted from the first press of the quick series, the doubles come at 150 and 190 ms and the
    // plain press at 211 ms, although that is only 21 ms after its forerunner. The press at x 5
    // follows the last one inside by 40 ms but lies across the edge, and the final press comes 251
    // ms after that.
    Probe& probe = NewTop({ 10, 10, 20, 20 });
    for (const auto& step : k_Story)
        ASSERT_EQ(Send(&probe, step.x, 15, step.buttons, step.elapsed), step.handlers) << "at " << &step - k_Story;
}

TEST_F(RegionInputTest, ARegionThatIsMovedFeelsARestingPointer)
{
    Probe& probe = NewTop({ 10, 10, 20, 20 });
    Send(&probe, 15, 15);
    probe.Move(100, 100);
    // The region now begins at 100, so the pointer has left it without moving.
    EXPECT_EQ(Send(&probe, 15, 15), "leave");

    // Unless it moved itself because of that very pointer.
    probe.m_onCall = [&](std::string_view handler) {
        // The pointer at 16 is outside before and after this move. If the move counted as one of
        // the pointer, the next event would bring outside again, and with it another move.
        if (handler == "outside")
            probe.Move(0, 0);
    };
    EXPECT_EQ(Send(&probe, 16, 16), "outside");
    EXPECT_EQ(Send(&probe, 16, 16), "idle");
}

TEST_F(RegionInputTest, ChildrenComeFirstAndTheFrontBeforeTheBack)
{
    Probe& top = NewTop({ 100, 100, 200, 200 });
    Probe& front = NewProbe("front-", { 0, 0, 50, 50 }, &top);
    Probe& back = NewProbe("back-", { 10, 10, 60, 60 }, &top);
    NewProbe("inner-", { 0, 0, 5, 5 }, &back);
    Send(&top, 0, 0); // the tree has changed: the first events end early
    Send(&top, 1, 0);
    // The point lies in all four: front covers 100 to 150, back 110 to 160 and inner 110 to 115. A
    // region comes after its children, so inner is called before back, and top last.
    EXPECT_EQ(
        Send(&top, 112, 112, "L"), "front-enter front-down inner-enter inner-down back-enter back-down enter down");
    EXPECT_EQ(g_pMouseCapture, &front);

    // The capture had gone to front, the first to be pressed. Now that front is blind, it goes to
    // the next in turn, which is inner.
    front.SetBlind(true);
    Send(&top, 112, 112, "");
    Send(&top, 112, 112, "L");
    EXPECT_EQ(g_pMouseCapture->GetParent(), &back);

    front.SetFrozen(true);
    back.Enable(false);
    EXPECT_EQ(Send(&top, 180, 180), "inner-drag-leave inner-up-out drag up")
        << "the frozen one and the disabled one hear nothing, the child of the disabled one does";
    front.SetFrozen(false);
    EXPECT_EQ(Send(&top, 181, 180), "front-outside inner-outside inside") << "it knows that the pointer has left";
}

TEST_F(RegionInputTest, AHandlerMayDeleteWhatItBelongsTo)
{
    // Each round deletes one of the three in another of the handlers that an event runs through.
    for (const char* handler : { "begin", "enter", "down", "end", "drag-leave", "idle" }) {
        for (i32 victim = 0; victim < 3; ++victim) {
            Probe& top = NewTop({ 0, 0, 100, 100 });
            Probe& child = NewProbe("", { 0, 0, 50, 50 }, &top);
            Probe& sibling = NewProbe("", { 0, 0, 50, 50 }, &top);
            Send(&top, 90, 90);
            Send(&top, 91, 90);
            Probe* doomed[] = { &child, &sibling, &top };
            // Only the child has the hook, so a handler removes its own region, the sibling that
            // is still to come, or the parent that is passing the event down. The check keeps a
            // handler such as begin, which runs for more than one event, from deleting twice.
            child.m_onCall = [&, handler, victim](std::string_view called) {
                if (called == handler && IsLive(doomed[victim]))
                    delete doomed[victim];
            };
            // Into the child with the button down, out of it, then the release; the resting event
            // after the loop brings idle. The top may be the victim, so each send asks first
            // whether it still lives.
            for (const auto& [x, buttons] : { std::pair(10, "L"), std::pair(60, "L"), std::pair(60, "") }) {
                if (IsLive(&top))
                    Send(&top, x, 10, buttons);
            }
            if (IsLive(&top))
                Send(&top, 60, 10);
            EXPECT_FALSE(IsLive(doomed[victim])) << handler << ' ' << victim;
        }
    }
}

TEST_F(RegionInputTest, TheLastEventOfABatchRedrawsWhatChangedOnce)
{
    Probe& top = NewTop({ 0, 0, 100, 100 });
    Probe& child = NewProbe("", { 0, 0, 10, 10 }, &top);
    child.SetDirty(dirty::k_Redraw);
    m_remaining = 1;
    Send(&top, 10, 10);
    // Another event is to come, so drawing waits and the marks stay.
    EXPECT_EQ(top.m_draws + child.m_draws, 0);
    m_remaining = 0;
    Send(&top, 11, 10);
    Send(&top, 12, 10);
    // The test marked only the child; the top is drawn because setting up the tree has left it to
    // be drawn. The second event finds nothing more to do.
    EXPECT_EQ(top.m_draws, 1);
    EXPECT_EQ(child.m_draws, 1);

    child.SetDirty(dirty::k_Redraw);
    Send(&top, 13, 10);
    EXPECT_EQ(top.m_draws, 1);
    EXPECT_EQ(child.m_draws, 2);
}

TEST_F(RegionInputTest, TheResultIsTheLargestOfTheTree)
{
    class Taker : public Probe
    {
    public:
        using Probe::Probe;
        // Raises the result instead of logging. It has to come through to what the top returns,
        // although the probe behind it covers the same point and raises nothing.
        void OnMouseEnter(const ozu_MouseEvent&) override { RaiseInputResult(input::k_Taken); }
    };
    Probe& top = NewTop({ 0, 0, 100, 100 });
    auto& taker = New<Taker>(&m_log, "", --m_lastId, RECT { 0, 0, 10, 10 });
    top.AddChild(&taker);
    NewProbe("", { 0, 0, 50, 50 }, &top);
    Send(&top, 20, 20);
    Send(&top, 21, 20);
    EXPECT_EQ(m_result, input::k_Unhandled);
    Send(&top, 5, 5);
    EXPECT_EQ(m_result, input::k_Taken);
}
