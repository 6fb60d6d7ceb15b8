/*
 * Holds machines to what the program expects of their clock, windows, display, input, sound, files
 * and network. Each test is written once against the interfaces and runs for the headless machine
 * in two settings, without and with realTime. The fixtures make a fresh machine over an empty
 * folder for every test, and for the network tests also a connected pair of streams, m_guest and
 * m_host. Because the machines keep time differently, the tests wait for conditions and compare
 * clock readings with bounds, not with exact times.
 */
#include "platform/machine_contract.h"

#include "kx3shell.h"
#include "platform/headless/headless_machine.h"
#include "platform/keys.h"
#include "support/bytes.h"

#include <atomic>

using namespace plat;

static std::unique_ptr<Machine> MakeTurned(const std::string& root)
{
    HeadlessMachine::Options options;
    options.root = root;
    return std::make_unique<HeadlessMachine>(options);
}

static std::unique_ptr<Machine> MakeReal(const std::string& root)
{
    HeadlessMachine::Options options;
    options.root = root;
    options.realTime = true;
    return std::make_unique<HeadlessMachine>(options);
}

INSTANTIATE_TEST_SUITE_P(Turned, MachineContract, testing::Values(MakeTurned));
INSTANTIATE_TEST_SUITE_P(RealTimeThreads, MachineContract, testing::Values(MakeReal));

TEST_P(MachineContract, TickersPassWhileTheProgramWaitsAndRestWhilePaused)
{
    // Atomic, because a ticker may run its function on another thread than the test.
    std::atomic<int> passes = 0;
    const auto ticker = m_machine->GetClock().Every(5, [&] { passes++; });
    EXPECT_TRUE(WaitUntil([&] { return passes >= 5; }));

    ticker->Pause();
    // Read after Pause() has returned, so a pass that still finished later would show. The 50 ms
    // that follow would have room for ten passes.
    const int before = passes;
    const u32 start = m_machine->GetClock().NowMs();
    WaitUntil([&] { return m_machine->GetClock().NowMs() - start >= 50; });
    EXPECT_EQ(passes, before);
    ticker->Resume();
    EXPECT_TRUE(WaitUntil([&] { return passes > before; }));
}

TEST_P(MachineContract, MessagesComeInOrderToTheWindowTheyName)
{
    Windows& windows = m_machine->GetWindows();
    const WindowId first = windows.Open("first", 640, 480), second = windows.Open("second", 640, 480);
    ASSERT_TRUE(first && second && first != second);

    // Apart from what the windows have to say themselves.
    const auto takeKeys = [&](WindowId window) {
        std::string keys;
        // Next() hands out one message at a time and says false when nothing is left for this
        // window.
        for (Message message; windows.Next(window, message);)
            if (message.code == k_MsgKeyDown || message.code == k_MsgQuit)
                keys += message.code == k_MsgQuit ? '!' : static_cast<char>(message.a);
        return keys;
    };
    windows.Post({ first, k_MsgKeyDown, 'A' });
    windows.Post({ second, k_MsgKeyDown, 'B' });
    // Window 0 names no window: the message goes to whoever asks first and keeps its place in the
    // order. The first window therefore reads A, quit, C, and the second finds only its B.
    windows.Post({ 0, k_MsgQuit });
    windows.Post({ first, k_MsgKeyDown, 'C' });
    EXPECT_EQ(takeKeys(first), "A!C");
    EXPECT_EQ(takeKeys(second), "B");

    windows.Post({ second, k_MsgKeyDown, 'D' });
    // Closing drops what was still waiting for the window, here the D. Closing it once more must
    // do no harm.
    windows.Close(second);
    EXPECT_EQ(takeKeys(second), "");
    EXPECT_FALSE(windows.IsForeground(second));
    windows.Close(second);
    windows.Close(first);
}

TEST_P(MachineContract, AMessageEndsTheWait)
{
    Clock& clock = m_machine->GetClock();
    const u32 start = clock.NowMs();
    // Posted before the wait begins, so Wait() has to notice what is already there and not just
    // what arrives meanwhile.
    m_machine->GetWindows().Post({ 0, k_MsgQuit });
    clock.Wait(5000);
    EXPECT_LT(clock.NowMs() - start, 5000u);
}

TEST_P(MachineContract, TheScreenStaysWhereItIsAndItsLocksNest)
{
    const auto adapters = m_machine->GetDisplay().Adapters();
    bool found = false;
    for (const Adapter& adapter : adapters)
        for (const Mode& mode : adapter.modes)
            found |= mode.width == 640 && mode.height == 480 && mode.depth == 16;
    EXPECT_TRUE(found);
    EXPECT_GE(m_machine->GetDisplay().Level(), 0x600u);
    EXPECT_EQ(m_machine->GetDisplay().OfferedDepth(false), 16u);

    const WindowId window = m_machine->GetWindows().Open("screen", 640, 480);
    // A depth that the display does not offer gives a null screen.
    EXPECT_EQ(m_machine->GetDisplay().Open(window, { 640, 480, 8 }, false), nullptr);
    const auto screen = m_machine->GetDisplay().Open(window, { 640, 480, 16 }, false);
    ASSERT_TRUE(screen);
    const Pixels pixels = screen->Lock();
    EXPECT_EQ(pixels.width, 640u);
    EXPECT_EQ(pixels.height, 480u);
    // A row has 640 pixels of two bytes, and the pitch may add padding to these 1280.
    EXPECT_GE(pixels.pitch, 1280);
    EXPECT_EQ(screen->Lock().bits, pixels.bits);
    // The last byte of the last row: the whole picture has to be writable.
    pixels.bits[479 * pixels.pitch + 1279] = 0x55;
    // Reaches past the right and lower borders of 640 by 480, which Unlock() has to bear. Two
    // locks are open here, so two unlocks follow, the second with nothing changed.
    const Rect changed { 600, 400, 700, 500 };
    screen->Unlock({ &changed, 1 });
    screen->Unlock({});
    EXPECT_EQ(screen->Lock().bits[479 * pixels.pitch + 1279], 0x55);
    screen->Unlock({});
}

TEST_P(MachineContract, KeyboardAndMouseNameTheirObjects)
{
    const WindowId window = m_machine->GetWindows().Open("input", 640, 480);
    const auto keyboard = m_machine->GetInput().Keyboard(window);
    const auto mouse = m_machine->GetInput().Mouse(window, false);
    ASSERT_TRUE(keyboard && mouse);
    EXPECT_EQ(keyboard->Objects().size(), Keys().size());
    EXPECT_EQ(mouse->Objects().size(), MouseObjects().size());

    Change change;
    // Without Acquire() a device reports no changes and every key reads as released, but listing
    // its objects works.
    EXPECT_EQ(keyboard->Next(change), Read::NotAcquired);
    EXPECT_EQ(keyboard->Value(k_ScanEnter), 0);
}

TEST_P(MachineContract, AVoicePlaysToItsEndOrUntilItIsStopped)
{
    std::vector<u8> tone(2205, 0x80); // a tenth of a second
    const auto voice = m_machine->GetSound().MakeVoice({ tone });
    const auto looped = m_machine->GetSound().MakeVoice({ tone });
    ASSERT_TRUE(voice && looped);
    EXPECT_FALSE(voice->IsPlaying());
    // The lowest volume mutes a voice but does not stop it: the time it plays stays the same.
    voice->SetVolume(-10000);
    looped->SetVolume(-10000);
    tone.assign(tone.size(), 0); // the voices have their own copy
    voice->Play(false);
    looped->Play(true);
    EXPECT_TRUE(voice->IsPlaying());
    EXPECT_TRUE(WaitUntil([&] { return !voice->IsPlaying(); }));
    EXPECT_TRUE(looped->IsPlaying());
    looped->Stop();
    EXPECT_FALSE(looped->IsPlaying());
}

TEST_P(MachineContract, GameFilesLieInItsFolder)
{
    m_folder.Write("Mission/One.ann", "text");
    // The program's paths use backslashes and any case, while the file was written with a slash
    // and other capitals.
    EXPECT_EQ(m_machine->GetFiles().ReadText("mission\\one.ANN"), "text");
    // A file that exists but holds no film gives the same null as one that is missing.
    EXPECT_EQ(m_machine->OpenFilm("mission\\one.ann", true), nullptr);
    EXPECT_EQ(m_machine->OpenFilm("missing.avi", true), nullptr);
    EXPECT_GT(m_machine->TotalMemory(), u64 { 0x9600000 });
}

// ---- network --------------------------------------------------------------------------------------------------------

static std::string ReadAll(Stream& stream, std::size_t count)
{
    // Takes whatever each Receive() brings, so the result can be longer than count. It is shorter
    // if the stream ends or if nothing more comes within the wait and the loop's next tries find
    // none.
    std::string text;
    u8 room[1000];
    while (text.size() < count) {
        const auto got = stream.Receive(room);
        if (!got)
            break;
        text.append(reinterpret_cast<const char*>(room), *got);
        if (*got == 0)
            stream.Wait(k_LongestMs);
    }
    return text;
}

INSTANTIATE_TEST_SUITE_P(Turned, NetworkContract, testing::Values(MakeTurned));
INSTANTIATE_TEST_SUITE_P(RealTimeThreads, NetworkContract, testing::Values(MakeReal));

TEST_P(NetworkContract, BytesArriveInOrderBothWaysAndBeforeTheEnd)
{
    EXPECT_EQ(m_network.Listen(m_address.port, false), nullptr) << "the port is taken";
    u8 room[10];
    // Zero means that nothing has come yet. The end of the stream is nullopt, as checked at the
    // end of this test.
    EXPECT_EQ(m_host->Receive(room), 0u);

    std::string sent;
    // Makes 20 + 270 + 3600 + 20000 = 23890 bytes each way, far more than one Receive() in
    // ReadAll() can hold, and all of it is sent before anybody reads.
    for (int i = 0; i < 5000; ++i) {
        const std::string piece = std::to_string(i) + " ";
        sent += piece;
        ASSERT_TRUE(m_guest->Send(Bytes(piece)));
        ASSERT_TRUE(m_host->Send(Bytes(piece)));
    }
    EXPECT_EQ(ReadAll(*m_host, sent.size()), sent);
    EXPECT_EQ(ReadAll(*m_guest, sent.size()), sent);

    m_guest->Send(Bytes("last words"));
    m_guest.reset();
    // Asks for more than the ten bytes that were sent, so that ReadAll() runs into the end. What
    // was sent before the close must still come first.
    EXPECT_EQ(ReadAll(*m_host, 1000), "last words");
    EXPECT_EQ(m_host->Receive(room), std::nullopt);
}

TEST_P(NetworkContract, WhoeverNeverReadsIsGivenUp)
{
    const std::vector<u8> piece(10'000, 'x');
    std::size_t taken = 0;
    // Send() says false once the other side has left too much unread.
    while (m_host->Send(piece))
        taken += piece.size();
    // The refused piece is not counted, hence one piece less than the limit. The upper bound is
    // loose, because bytes can also rest in buffers on the way.
    EXPECT_GT(taken, k_MostUnread - piece.size());
    EXPECT_LT(taken, 16 * k_MostUnread);
}

TEST_P(NetworkContract, AWaitEndsWithWhatItWaitsForOrAfterItsTime)
{
    Clock& clock = m_machine->GetClock();
    u32 start = clock.NowMs();
    m_guest->Wait(50);
    // One millisecond of slack, because both readings are cut to whole milliseconds.
    EXPECT_GE(clock.NowMs() - start, 49u);

    start = clock.NowMs();
    const auto ticker = clock.Every(20, [&] { m_host->Send(Bytes("now")); });
    m_guest->Wait(k_LongestMs);
    EXPECT_LT(clock.NowMs() - start, k_LongestMs);
    // The ticker may have sent more than once by now, so only the first three bytes are compared.
    EXPECT_EQ(ReadAll(*m_guest, 3).substr(0, 3), "now");
}
