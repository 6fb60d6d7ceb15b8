/*
 * Checks the simulated machine itself: its clock, keyboard, mouse, sticks, screen, sound and
 * message boxes, and its record of faults and of all that happened. A Player acts as the person in
 * front of it, and the tests look at what arrives in devices, windows and pictures. Changes and
 * messages are written into one string, such as "1=128 1=0 ", so that a single comparison checks
 * both content and order. Reading takes them away, so tests empty the queues before the part they
 * check.
 */
#include "kx3shell.h"
#include "platform/keys.h"
#include "support/machine_test.h"
#include "support/mutation.h"

#include <set>

extern "C" {
#include <libavcodec/avcodec.h>
}

using namespace plat;

// The options have to be complete before the base class is constructed, which an initializer list
// can only do through a call.
static HeadlessMachine::Options WithTrace()
{
    HeadlessMachine::Options options;
    options.keepsTrace = true;
    return options;
}

class HeadlessTest : public MachineTest
{
protected:
    HeadlessTest()
        : MachineTest(WithTrace())
    { }

    // Codes and values of all that waits for the test's window, in order.
    std::string TakeMessages()
    {
        // Takes the messages out, so a call whose result is dropped serves to clear the queue.
        std::string taken;
        for (Message message; m_machine.GetWindows().Next(GetWindow(), message);)
            taken += std::to_string(message.code) + ":" + std::to_string(message.a) + " ";
        return taken;
    }

    static std::string ReadAll(Device& device)
    {
        std::string changes;
        Change change;
        // Ends at whatever is not Ok, so an empty device and a lost one look alike here. Tests
        // that care about the difference call Next themselves.
        while (device.Next(change) == Read::Ok)
            changes += std::to_string(change.offset) + "=" + std::to_string(change.value) + " ";
        return changes;
    }
};

TEST_F(HeadlessTest, PassesAndActionsRunInTheOrderInWhichTheyAreDue)
{
    std::string order;
    HeadlessClock& clock = m_machine.GetClock();
    const u32 start = clock.NowMs();
    const auto ten = clock.Every(10, [&] { order += "t" + std::to_string(clock.NowMs() - start) + " "; });
    clock.After(25, [&] { order += "a" + std::to_string(clock.NowMs() - start) + " "; });
    clock.After(10, [&] { order += "b "; });
    clock.OnWait([&] { order += "w "; });
    clock.Wait(30);
    // The OnWait action comes first, before time moves. At 10 both "b" and the repeated pass are
    // due, and the single action goes first although it was set up later.
    EXPECT_EQ(order, "w b t10 t20 a25 t30 ");
    EXPECT_EQ(clock.NowMs() - start, 30u);

    // Passes that were missed during a pause are not made up for.
    ten->Pause();
    clock.Wait(100);
    ten->Resume();
    order.clear();
    clock.Wait(15);
    // The pause lasted from 30 to 130, and of the passes missed in it only one is run, at once and
    // without time moving. The next follows at 140, and the wait ends at 145.
    EXPECT_EQ(order, "w t130 t140 ");

    // Input ends the wait, but time never stands still.
    clock.After(3, [&] { m_player.TurnWheel(1), clock.Wake(); });
    clock.Wait(1000);
    // 145 + 3: the wheel ends the wait long before its 1000 ms are over.
    EXPECT_EQ(clock.NowMs() - start, 148u);
    clock.Wake();
    clock.Wait(1000);
    // A Wake that came before the wait still lets one millisecond pass, so a loop that is always
    // woken gets on.
    EXPECT_EQ(clock.NowMs() - start, 149u);
}

TEST_F(HeadlessTest, AKeyReachesDeviceAndWindow)
{
    const auto keyboard = m_machine.GetInput().Keyboard(GetWindow());
    ASSERT_TRUE(keyboard->Acquire());
    // Clears what opening the window and acquiring may have left there.
    TakeMessages();

    EXPECT_TRUE(m_player.TapKey("Escape"));
    // An unknown key is refused and leaves no trace: the two strings below hold Escape alone.
    EXPECT_FALSE(m_player.TapKey("Any Key"));
    EXPECT_EQ(ReadAll(*keyboard), "1=128 1=0 ");
    EXPECT_EQ(TakeMessages(), "7:27 10:27 8:27 ");

    m_player.Type("aB\xE9");
    // For the capital B key 42 is held down around key 48. The character 0xE9 is typed without any
    // key, so the device sees nothing of it and the window gets only "10:233".
    EXPECT_EQ(ReadAll(*keyboard), "30=128 30=0 42=128 48=128 48=0 42=0 ");
    // Key messages carry 65 for the "a" key, while the message with the character carries 97.
    EXPECT_EQ(TakeMessages(), "7:65 10:97 8:65 7:16 7:66 10:66 8:66 8:16 10:233 ");

    m_player.PressKey("Left Alt");
    m_player.TapKey("Tab");
    // While Alt is held, Tab arrives as code 9 instead of 7, without a character; Alt itself sends
    // nothing.
    EXPECT_EQ(TakeMessages(), "9:9 ");
    EXPECT_EQ(keyboard->Value(k_ScanLeftAlt), k_Pressed);
}

TEST_F(HeadlessTest, AnotherProgramTakesKeyboardAndMouseAway)
{
    Windows& windows = m_machine.GetWindows();
    const auto mouse = m_machine.GetInput().Mouse(GetWindow(), false);
    ASSERT_TRUE(mouse->Acquire());
    m_player.MoveTo({ 20, 30 });
    m_player.MoveTo({ 15, 30 });
    m_player.Press(Player::Right);
    // The mouse reports differences, not places: from 20 to 15 is -5, and the unchanged 30 gives
    // no entry.
    EXPECT_EQ(ReadAll(*mouse), "0=20 4=30 0=-5 13=128 ");
    EXPECT_EQ(windows.PointerPosition().x, 15);
    TakeMessages();

    m_player.SwitchAway();
    Change change;
    // The loss is told once; after that the device is simply not acquired, and it cannot be
    // acquired again before the window is back in front.
    EXPECT_EQ(mouse->Next(change), Read::Lost);
    EXPECT_EQ(mouse->Next(change), Read::NotAcquired);
    EXPECT_FALSE(mouse->Acquire());
    m_player.Press();
    m_player.TapKey("A");
    EXPECT_EQ(TakeMessages(), "6:0 ");
    EXPECT_FALSE(windows.IsForeground(GetWindow()));

    m_player.SwitchBack();
    EXPECT_TRUE(mouse->Acquire());
    // The press made while the other program was in front is not delivered later.
    EXPECT_EQ(ReadAll(*mouse), "");
    EXPECT_EQ(TakeMessages(), "5:0 ");

    windows.Minimise(GetWindow());
    EXPECT_TRUE(windows.IsMinimised(GetWindow()));
    // Minimising takes the mouse away just as switching to another program does.
    EXPECT_EQ(mouse->Next(change), Read::Lost);
    EXPECT_TRUE(windows.Restore(GetWindow()));
    EXPECT_TRUE(windows.IsForeground(GetWindow()));
    EXPECT_EQ(TakeMessages(), "6:0 4:0 5:0 ");
}

TEST_F(HeadlessTest, WhoAddsUpTheMovementsOfTheMouseKnowsThePointer)
{
    const auto mouse = m_machine.GetInput().Mouse(GetWindow(), false);
    ASSERT_TRUE(mouse->Acquire());
    m_player.MoveTo({ 20, 30 });
    mouse->Unacquire(); // before it was read
    m_player.MoveTo({ 50, 60 });
    ASSERT_TRUE(mouse->Acquire());
    // The unread 20 and 30 were dropped with Unacquire, so the next report makes up for them: 50
    // and 60, not 30 and 30. The sum of what was read is again where the pointer is.
    EXPECT_EQ(ReadAll(*mouse), "0=50 4=60 ");

    m_player.MoveTo({ 70, 80 });
    m_machine.GetWindows().MovePointer({ 10, 10 });
    m_player.MoveTo({ 11, 10 });
    // A program that puts the pointer at 10 knows so itself. The jump is not reported, the unread
    // movement to 70, 80 is dropped, and 10 + 1 gives 11.
    EXPECT_EQ(ReadAll(*mouse), "0=1 ");
}

TEST_F(HeadlessTest, SticksScaleTheirAxesAndMayBePulledOut)
{
    EXPECT_TRUE(m_machine.GetInput().Sticks(-1000, 1000).empty());
    const u32 stick = m_player.PlugInStick("Flight Stick", 0b11, 1, 2);
    const auto sticks = m_machine.GetInput().Sticks(0, 100);
    ASSERT_EQ(sticks.size(), 1u);
    EXPECT_EQ(sticks[0]->Product(), "Flight Stick");
    ASSERT_TRUE(sticks[0]->Acquire());
    // Axes are scaled to the range asked for in Sticks: 1000 becomes 100, and an axis left alone
    // reads 50, the middle. The 9000 of the hat is passed on unscaled.
    m_player.MoveStick(stick, k_StickAxes + 4, 1000);
    m_player.MoveStick(stick, k_StickHats, 9000);
    m_player.MoveStick(stick, k_StickButtons + 1, k_Pressed);
    EXPECT_EQ(ReadAll(*sticks[0]), "4=100 32=9000 49=128 ");
    EXPECT_EQ(sticks[0]->Value(k_StickAxes), 50);
    EXPECT_EQ(sticks[0]->Value(k_StickHats + 4), k_HatCentred);

    m_player.PullOutStick(stick);
    Change change;
    // The object taken earlier can still be asked after the stick is gone; it reports the loss and
    // can no longer be acquired.
    EXPECT_EQ(sticks[0]->Next(change), Read::Lost);
    EXPECT_FALSE(sticks[0]->Acquire());
    EXPECT_TRUE(m_machine.GetInput().Sticks(0, 100).empty());
}

// Decodes a PNG with libavcodec, so the saved picture is not judged by the code that wrote it.
// Returns one row, three bytes for each pixel, or an empty row when a step fails or the format is
// another one. The row y must lie inside the picture.
static std::vector<u8> ReadPngRow(const std::string& file, int y)
{
    AVCodecContext* decoder = avcodec_alloc_context3(avcodec_find_decoder(AV_CODEC_ID_PNG));
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    std::vector<u8> row;
    if (avcodec_open2(decoder, nullptr, nullptr) == 0 && av_new_packet(packet, static_cast<int>(file.size())) == 0) {
        std::copy(file.begin(), file.end(), packet->data);
        if (avcodec_send_packet(decoder, packet) == 0 && avcodec_receive_frame(decoder, frame) == 0
            && frame->format == AV_PIX_FMT_RGB24)
            row.assign(
                frame->data[0] + y * frame->linesize[0], frame->data[0] + y * frame->linesize[0] + frame->width * 3);
    }
    // These calls accept what was never filled, so success and failure share one way out.
    av_frame_free(&frame);
    av_packet_free(&packet);
    avcodec_free_context(&decoder);
    return row;
}

TEST_F(HeadlessTest, ThePlayerSeesOnlyWhatWasReportedAsChanged)
{
    const auto screen = m_machine.GetDisplay().Open(GetWindow(), { 640, 480, 16 }, false);
    const Pixels pixels = screen->Lock();
    // Twenty pixels are drawn, but the rectangle reported below covers only columns up to 9, as
    // its right edge is not part of it. Its part left of the screen is cut off, which leaves 10
    // pixels to copy; the pixel at 10 stays black for the player.
    for (i32 x = 0; x < 20; x++)
        reinterpret_cast<u16*>(pixels.bits + 5 * pixels.pitch)[x] = 0xF81F;
    const Rect changed { -5, 5, 10, 6 };
    screen->Unlock({ &changed, 1 });
    EXPECT_EQ(ColorAt(9, 5), 0xFF00FFu);
    EXPECT_EQ(ColorAt(10, 5), 0u);
    EXPECT_EQ(m_machine.GetPicture().GetCopied(), 10u);

    ASSERT_TRUE(m_machine.GetPicture().Save(m_gameFolder.GetPath() / "shot.png"));
    const auto row = ReadPngRow(m_gameFolder.Read("shot.png"), 5);
    ASSERT_EQ(row.size(), 640u * 3);
    // Bytes 27 to 32 are the pixels 9 and 10, the last one reported and the first one not.
    EXPECT_EQ((std::vector<u8>(row.begin() + 27, row.begin() + 33)), (std::vector<u8> { 0xFF, 0, 0xFF, 0, 0, 0 }));
}

TEST_F(HeadlessTest, WhatWasHeardAndAskedIsRemembered)
{
    const std::vector<u8> tone(22050, 0x80);
    {
        const auto voice = m_machine.GetSound().MakeVoice({ tone });
        voice->Play(false);
        // The voice sounds already, so this adds no second entry to the plays.
        voice->Play(false);
        voice->SetVolume(-600);
        Run(500);
        ASSERT_EQ(m_machine.GetSound().GetPlays().size(), 1u);
        EXPECT_TRUE(m_machine.GetSound().GetPlays()[0].playing);
        // The volume was set after the start and still shows in the play that was running.
        EXPECT_EQ(m_machine.GetSound().GetPlays()[0].volume, -600);
        Run(600);
        EXPECT_FALSE(m_machine.GetSound().GetPlays()[0].playing);
        voice->Play(true);
        EXPECT_TRUE(m_machine.GetSound().GetPlays().at(1).playing);
        EXPECT_TRUE(m_machine.GetSound().GetPlays().at(1).looped);
    }
    // The looped play would never end by itself; it stops with its voice at the end of the block.
    // The record keeps the samples even so.
    EXPECT_FALSE(m_machine.GetSound().GetPlays().at(1).playing);
    EXPECT_EQ(*m_machine.GetSound().GetPlays().at(1).samples, tone);

    m_machine.GetWindows().AnswerNext(Answer::Cancel);
    EXPECT_EQ(m_machine.GetWindows().Ask(0, Alert::Warning, "Error", "Go on?", true), Answer::Cancel);
    // The prepared answer was used up by the question before.
    EXPECT_EQ(m_machine.GetWindows().Ask(0, Alert::Note, "Note", "Done", false), Answer::Ok);
    EXPECT_EQ(m_machine.GetWindows().GetBoxes().at(0).text, "Go on?");
}

// A pass that needs the screen and a program that holds it and waits for the pass would wait for each other for ever.
TEST(HeadlessFaults, CallsThatWouldHangARealMachineAreTold)
{
    HeadlessMachine machine;
    const WindowId window = machine.GetWindows().Open("", 640, 480);
    const auto screen = machine.GetDisplay().Open(window, { 640, 480, 16 }, false);
    const auto ticker = machine.GetClock().Every(10, [] {});
    // The right order: the ticker rests before the screen is locked, and runs again only after it
    // is unlocked. Repeating Pause or Resume is no fault either.
    ticker->Pause();
    screen->Lock();
    ticker->Pause(); // rests already
    screen->Unlock({});
    ticker->Resume();
    ticker->Resume();
    EXPECT_TRUE(machine.GetFaults().empty());

    screen->Lock();
    // Pausing a running ticker, taking the focus and waiting each count as one fault while the
    // screen is held, which makes three.
    ticker->Pause();
    machine.GetWindows().TakeFocus(window);
    machine.GetClock().Wait(1);
    screen->Unlock({});
    EXPECT_EQ(machine.GetFaults().size(), 3u);
}

// A small program: a pointer that follows the mouse beside the main thread, a click sound, an end by Escape.
static std::vector<std::string> PlayOnce()
{
    HeadlessMachine::Options options;
    options.keepsTrace = true;
    HeadlessMachine machine(options);
    Player& player = machine.GetPlayer();
    const WindowId window = machine.GetWindows().Open("game", 640, 480);
    const auto screen = machine.GetDisplay().Open(window, { 640, 480, 16 }, false);
    const auto mouse = machine.GetInput().Mouse(window, false);
    const std::vector<u8> click(100, 0x90);
    const auto voice = machine.GetSound().MakeVoice({ click });
    mouse->Acquire();

    Point pointer;
    const auto follow = machine.GetClock().Every(10, [&] {
        for (Change change; mouse->Next(change) == Read::Ok;) {
            if (change.offset == k_MouseButtons && change.value)
                voice->Play(false);
            (change.offset == k_MouseX ? pointer.x : pointer.y) += change.offset < k_MouseWheel ? change.value : 0;
        }
        const Pixels pixels = screen->Lock();
        // Two bytes for each pixel at 16 bits. The pixel changes in each pass, even while the
        // pointer rests.
        pixels.bits[pointer.y * pixels.pitch + pointer.x * 2]++;
        const Rect changed { pointer.x, pointer.y, pointer.x + 1, pointer.y + 1 };
        screen->Unlock({ &changed, 1 });
    });
    // Set up before the loop starts, so each act is due at a fixed time. The press at 133 falls
    // between two passes and is seen by the one at 140.
    machine.GetClock().After(100, [&] { player.MoveTo({ 50, 60 }); });
    machine.GetClock().After(133, [&] { player.Press(); });
    machine.GetClock().After(150, [&] { player.Release(); });
    machine.GetClock().After(400, [&] { player.TapKey("Escape"); });
    // The wait stands in the loop's last part, so time moves on only when the messages are read,
    // and once more after Escape.
    for (bool ended = false; !ended; machine.GetClock().Wait(16))
        for (Message message; machine.GetWindows().Next(window, message);)
            ended |= message.code == k_MsgKeyDown && message.a == k_KeyEscape;
    return machine.GetTrace();
}

TEST(HeadlessTrace, TwoEqualRunsGiveTheSame)
{
    const auto trace = PlayOnce();
    // Two empty traces would be equal as well.
    EXPECT_GT(trace.size(), 40u);
    EXPECT_EQ(PlayOnce(), trace);
}

TEST(Mutation, CoversEveryByteAndEveryLength)
{
    const std::string sample = "0123456789";
    std::set<std::size_t> lengths;
    std::vector<int> changes(sample.size());
    ReadDamaged(sample, [&](std::span<const u8> bytes) {
        lengths.insert(bytes.size());
        // Counts for each place how often it differed from the sample. A shortened copy counts
        // only for the bytes it still has, and none may be longer than the sample, whose size
        // changes has.
        for (std::size_t i = 0; i < bytes.size(); i++)
            changes[i] += bytes[i] != static_cast<u8>(sample[i]);
    });
    // The lengths 0 to 10.
    EXPECT_EQ(lengths.size(), 11u);
    for (const int count : changes)
        EXPECT_GE(count, 5);

    // The set keeps equal results only once, so a long input has to give more than 400 that really
    // differ.
    std::set<std::vector<u8>> mutations;
    ReadDamaged(std::string(5000, 'x'), [&](auto bytes) { mutations.emplace(bytes.begin(), bytes.end()); });
    EXPECT_GT(mutations.size(), 400u);
}
