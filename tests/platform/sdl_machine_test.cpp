/*
 * Runs the SDL machine against a virtual X display and checks it from outside: keys, clicks and
 * window moves come from the display's tools, colours are read back from its pixels, and sound is
 * read from the file that SDL's disk driver writes. The SdlThreads fixture opens one 16-bit screen
 * in one window and offers waiting, drawing and message reading to the tests. Since the display
 * answers in its own time, nearly every check waits for a state. Further tests cover films,
 * message boxes, a lost display, a host's own window and the contracts that all machines share.
 */
#include "platform/sdl/sdl_machine.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <ctime>
#include <fstream>
#include <latch>
#include <map>
#include <thread>

#include <SDL.h>

#include "kx3shell.h"
#include "platform/keys.h"
#include "platform/machine_contract.h"
#include "support/child_process.h"
#include "support/film_file.h"
#include "support/virtual_screen.h"

using namespace plat;

namespace {

constexpr u32 k_Red = 0xff0000, k_Green = 0x00ff00, k_Blue = 0x0000ff, k_White = 0xffffff, k_Black = 0;

// Packs 8 bits per channel into 5, 6 and 5 by dropping the lowest ones: k_Red becomes 0xf800 and
// k_White 0xffff. The colours used here come back unchanged when the display shows them in full
// depth.
u16 Narrow(u32 colour)
{
    return static_cast<u16>((colour >> 19 & 0x1f) << 11 | (colour >> 10 & 0x3f) << 5 | (colour >> 3 & 0x1f));
}

// A real window on a screen that nobody sees. Its threads make it a case for the thread sanitizer.
class SdlThreads : public testing::Test
{
protected:
    static constexpr i32 k_Width = 320, k_Height = 200;

    SdlThreads()
    {
        ::setenv("SDL_AUDIODRIVER", "disk", 1);
        ::setenv("SDL_DISKAUDIOFILE", GetSoundFile().c_str(), 1);
        // Comes after the two settings above, because SDL reads them when it opens the sound
        // output.
        Start();
    }

    // Also called again by a test that has taken the old machine down. The window is opened first,
    // since the screen needs its id, and is then moved to the corner so that picture and display
    // coordinates agree.
    void Start()
    {
        m_machine = MakeSdlMachine(m_folder.GetPath());
        m_window = m_machine->GetWindows().Open("Game", k_Width, k_Height);
        m_screen = m_machine->GetDisplay().Open(m_window, { k_Width, k_Height, 16 }, false);
        MoveWindow(0, 0, k_Width, k_Height);
    }

    std::string GetSoundFile() const { return m_folder.GetPath() / "heard.raw"; }

    // The final windowfocus waits until the focus has really come, so keys sent afterwards reach
    // this window.
    void MoveWindow(int x, int y, int width, int height)
    {
        const std::string id = m_display.FindWindow("Game");
        const auto pair = [](int one, int two) { return std::to_string(one) + " " + std::to_string(two); };
        m_display.Do("windowsize " + id + " " + pair(width, height) + " windowmove " + id + " " + pair(x, y)
            + " windowfocus --sync " + id);
    }

    // As the frame loop does: input and messages end the waits.
    template <class Holds> bool WaitUntil(Holds holds)
    {
        const u32 start = Now();
        bool held = holds();
        // Looks once before the first wait and once more after the last one, so that a condition
        // met just at the end still counts. The subtraction is unsigned and stays right if the
        // clock wraps.
        for (; !held && Now() - start < 10'000; held = holds())
            m_machine->GetClock().Wait(5);
        return held;
    }

    u32 Now() const { return m_machine->GetClock().NowMs(); }

    // Right and bottom lie outside the rectangle. The pitch counts bytes, so the row is found
    // before the pointer is turned into one to 16-bit pixels.
    void Draw(const Rect& rect, u32 colour)
    {
        const Pixels pixels = m_screen->Lock();
        for (i32 y = rect.top; y < rect.bottom; ++y)
            std::fill_n(reinterpret_cast<u16*>(pixels.bits + pixels.pitch * y) + rect.left, rect.right - rect.left,
                Narrow(colour));
        m_screen->Unlock({ &rect, 1 });
    }

    // Messages as "code:value " up to the first one that reads like this, without those about paint and pointer.
    std::string TakeMessagesUntil(const std::string& last)
    {
        std::string all;
        // Stops reading as soon as the text ends as wanted and leaves later messages in the queue
        // for the next call. If it never does, the text gathered in ten seconds is returned, and
        // the caller's comparison shows it.
        WaitUntil([&] {
            Message message;
            while (!all.ends_with(last) && m_machine->GetWindows().Next(m_window, message)) {
                if (message.code != k_MsgPaint && message.code != k_MsgPointerQuery)
                    all += std::to_string(message.code) + ":" + std::to_string(message.a) + " ";
            }
            return all.ends_with(last);
        });
        return all;
    }

    // The members are destroyed from the last to the first: the screen goes before its machine,
    // the machine before the display it draws on, and the folder with the sound file at the very
    // end.
    TempFolder m_folder;
    VirtualScreen m_display;
    std::unique_ptr<Machine> m_machine;
    WindowId m_window = 0;
    std::unique_ptr<Screen> m_screen;
};

TEST_F(SdlThreads, ThePictureFillsTheWindowInItsProportions)
{
    // At 1000 by 800 the width decides: the factor is 3.125, the picture 625 high, and (800 - 625)
    // / 2 leaves 87 rows black above it. At 700 by 220 the height decides: the factor is 1.1, the
    // picture 352 wide, with 174 columns on either side.
    const Rect whole { 0, 0, k_Width, k_Height }, middle { 80, 50, 240, 150 };
    const struct
    {
        int width, height;
        Rect picture; // in the window
    } k_Cases[] = { { 320, 200, { 0, 0, 320, 200 } }, { 640, 400, { 0, 0, 640, 400 } },
        { 1000, 800, { 0, 87, 1000, 712 } }, { 700, 220, { 174, 0, 526, 220 } } };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(std::to_string(c.width) + " x " + std::to_string(c.height));
        MoveWindow(0, 0, c.width, c.height);
        Draw(whole, k_Blue);
        Draw(middle, k_White);

        // Apart from the pixels across an edge, all have the colour of the picture's pixel there.
        const double factor = double(c.picture.right - c.picture.left) / k_Width;
        // Tells whether a pixel of the window lies in a rectangle of the picture. A margin of 1
        // widens the rectangle by a pixel on each side and -1 narrows it.
        const auto isInside = [&](const Rect& rect, int x, int y, int margin) {
            return x >= c.picture.left + rect.left * factor - margin
                && x < c.picture.left + rect.right * factor + margin && y >= c.picture.top + rect.top * factor - margin
                && y < c.picture.top + rect.bottom * factor + margin;
        };
        const auto differences = [&] {
            int count = 0;
            for (int y = 0; y < c.height; ++y) {
                for (int x = 0; x < c.width; ++x) {
                    const u32 colour = isInside(middle, x, y, 0) ? k_White
                        : isInside(whole, x, y, 0)               ? k_Blue
                                                                 : k_Black;
                    // Only a factor that is no whole number mixes colours at an edge. A pixel is
                    // at an edge if widening and narrowing the rectangle disagree about it. With a
                    // factor of 1 or 2 no difference is forgiven.
                    const bool isAtEdge = factor != std::floor(factor)
                        && (isInside(middle, x, y, 1) != isInside(middle, x, y, -1)
                            || isInside(whole, x, y, 1) != isInside(whole, x, y, -1));
                    count += m_display.GetColor(x, y) != colour && !isAtEdge;
                }
            }
            return count;
        };
        WaitUntil([&] { return differences() == 0; });
        // Compared again outside the wait, so that a failure prints how many pixels are wrong.
        EXPECT_EQ(differences(), 0);
    }
}

TEST_F(SdlThreads, KeysReachDeviceAndWindow)
{
    const auto keyboard = m_machine->GetInput().Keyboard(m_window);
    ASSERT_TRUE(keyboard->Acquire());
    // Takes away what the opening of the window has left in the queue, so that the comparison
    // begins with the keys.
    TakeMessagesUntil("5:0 ");
    m_display.Do("key shift+b Escape BackSpace keydown alt key Tab keyup alt key space");
    // Code 7 is a key going down, 8 one coming up, and 10 follows a 7 for keys that type
    // something, so Shift has none. With Alt held, Tab arrives as 9:9 without a release, and of
    // Alt itself only 8:18 is seen.
    EXPECT_EQ(
        TakeMessagesUntil("8:32 "), "7:16 7:66 10:66 8:16 8:66 7:27 10:27 8:27 7:8 10:8 8:8 9:9 8:18 7:32 10:32 8:32 ");

    std::string changes;
    // The device knows nothing of such rules: it reports each press and release under its scan
    // code, Alt as 56 and Tab as 15.
    for (Change change; keyboard->Next(change) == Read::Ok;)
        changes += std::to_string(change.offset) + (change.value ? "+ " : "- ");
    EXPECT_EQ(changes, "42+ 48+ 42- 48- 1+ 1- 14+ 14- 56+ 15+ 15- 56- 57+ 57- ");
}

TEST_F(SdlThreads, TheMouseMovesInPixelsOfThePicture)
{
    MoveWindow(100, 100, 640, 400); // twice the picture
    // In the picture this is (140 - 100) / 2 = 20 and (160 - 100) / 2 = 30.
    m_display.Do("mousemove 140 160");
    Windows& windows = m_machine->GetWindows();
    EXPECT_TRUE(WaitUntil([&] { return windows.PointerPosition().x == 20 && windows.PointerPosition().y == 30; }));

    const auto mouse = m_machine->GetInput().Mouse(m_window, true);
    m_display.Do("mousemove 200 200"); // not lost, though nobody listens yet
    ASSERT_TRUE(mouse->Acquire());
    // The device reports steps, not places, so the test adds them up from the last known place. If
    // the move made before Acquire() were lost, the sum would end at another height than 5.
    Point pointer { 20, 30 };
    i32 wheel = 0;
    std::string buttons;
    const auto follow = [&] {
        for (Change change; mouse->Next(change) == Read::Ok;) {
            if (change.offset >= k_MouseButtons)
                buttons += std::to_string(change.offset - k_MouseButtons) + (change.value ? "+" : "-");
            else
                (change.offset == k_MouseX ? pointer.x : change.offset == k_MouseY ? pointer.y : wheel) += change.value;
        }
        return pointer;
    };
    // The odd numbers fall on half pixels of the picture, and their remainders must not add up to
    // an error. X counts buttons from 1: 1 and 3 are buttons 0 and 1 here, and 4 is one notch of
    // the wheel upwards.
    m_display.Do("mousemove 301 403 click 1 click 3 click 4 click 4 mousemove 1300 110");
    // The pointer leaves the window far to the right and is held at the last column. Its height is
    // (110 - 100) / 2 = 5.
    EXPECT_TRUE(WaitUntil([&] { return follow().x == k_Width - 1; })) << pointer.x;
    EXPECT_EQ(pointer.y, 5);
    EXPECT_EQ(buttons, "0+0-1+1-");
    EXPECT_EQ(wheel, 2);

    // A move by the program itself must not come back as a change. The 20 display pixels after it
    // are 10 of the picture, so the sum has to be 60.
    windows.MovePointer({ 50, 60 });
    pointer = { 50, 60 };
    m_display.Do("sleep 0.1 mousemove_relative 20 0");
    EXPECT_TRUE(WaitUntil([&] { return follow().x == 60; })) << pointer.x;
    EXPECT_EQ(pointer.y, 60);
}

TEST_F(SdlThreads, ThePointerStaysWhereItIsPut)
{
    // The factor is the smaller of 350 / 320 and 210 / 200, which is 1.05. Turning a place into
    // window pixels and back could easily miss it by one, so the test tries places all across the
    // picture.
    MoveWindow(0, 0, 350, 210); // pixels hardly larger than those of the picture
    Windows& windows = m_machine->GetWindows();
    EXPECT_TRUE(WaitUntil([&] { // a window that has no focus yet leaves the pointer alone
        windows.MovePointer({ 50, 60 });
        m_machine->GetClock().Wait(20);
        return windows.PointerPosition().x == 50 && windows.PointerPosition().y == 60;
    }));
    std::string faults;
    for (i32 x = 0; x < k_Width; x += 13) {
        windows.MovePointer({ x, x / 2 });
        // Asked twice: at once, when the answer can come from what was just set, and again after
        // the window system has had time to report where the pointer went.
        const Point asked = windows.PointerPosition();
        m_machine->GetClock().Wait(20); // the window system's word
        const Point told = windows.PointerPosition();
        if (asked.x != x || told.x != x || told.y != x / 2)
            faults += std::to_string(x) + " became " + std::to_string(told.x) + "; ";
    }
    EXPECT_EQ(faults, "");
}

TEST_F(SdlThreads, AStickIsReadUntilItIsPulledOut)
{
    Input& input = m_machine->GetInput();
    // The computer may have sticks of its own, so the test counts from what was there before.
    const std::size_t before = input.Sticks(-100, 100).size();
    SDL_VirtualJoystickDesc kind {};
    kind.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    kind.type = SDL_JOYSTICK_TYPE_FLIGHT_STICK;
    kind.naxes = 2;
    kind.nhats = 1;
    kind.nbuttons = 4;
    kind.name = "Test Stick";
    const int plug = SDL_JoystickAttachVirtualEx(&kind);
    ASSERT_GE(plug, 0) << SDL_GetError();

    const auto sticks = input.Sticks(-100, 100);
    ASSERT_EQ(sticks.size(), before + 1);
    Device& stick = *sticks.back();
    EXPECT_EQ(stick.Product(), "Test Stick");
    // Two axes, one hat and four buttons.
    EXPECT_EQ(stick.Objects().size(), 7u);
    ASSERT_TRUE(stick.Acquire());
    TakeMessagesUntil("5:0 "); // sticks are silent while the player works in another program

    // A second handle on the same stick, through which the test plays the part of the player's
    // hand.
    SDL_Joystick* hand = SDL_JoystickOpen(plug);
    SDL_JoystickSetVirtualAxis(hand, 1, -32768);
    SDL_JoystickSetVirtualButton(hand, 3, 1);
    SDL_JoystickSetVirtualHat(hand, 0, SDL_HAT_LEFT);
    // Keeps the last value for each object, so it does not matter in which order the changes come
    // or whether one comes twice.
    std::map<u32, i32> changes;
    WaitUntil([&] {
        for (Change change; stick.Next(change) == Read::Ok;)
            changes[change.offset] = change.value;
        return changes.size() >= 3;
    });
    // The lowest axis value, -32768, is mapped to the lower end of the range that Sticks() was
    // given. A hat tells its direction in hundredths of a degree clockwise from up, so left is
    // 27000.
    const std::map<u32, i32> k_Expected
        = { { k_StickAxes + 4, -100 }, { k_StickHats, 27000 }, { k_StickButtons + 3, k_Pressed } };
    EXPECT_EQ(changes, k_Expected);
    SDL_JoystickClose(hand);

    SDL_JoystickDetachVirtual(plug);
    bool isLost = false; // which it tells once
    EXPECT_TRUE(WaitUntil([&] {
        Change change;
        return isLost |= stick.Next(change) == Read::Lost;
    }));
    EXPECT_EQ(input.Sticks(-100, 100).size(), before);
}

TEST_F(SdlThreads, ThePointerIsKnownBeforeItMoves)
{
    Windows& windows = m_machine->GetWindows();
    const WindowId second = windows.Open("Second", k_Width, k_Height); // in the middle, several times as large
    bool isOver = false;
    // The pointer has not moved, so the query has to come from the window appearing beneath it.
    WaitUntil([&] {
        Message message;
        while (windows.Next(second, message))
            isOver |= message.code == k_MsgPointerQuery;
        return isOver;
    });
    // Gives the window a picture of 320 by 200, in whose pixels the position is then told. The
    // pointer rests in the middle of the display, and so does the window, which makes it the
    // middle of the picture.
    const auto screen = m_machine->GetDisplay().Open(second, { k_Width, k_Height, 16 }, false);
    const Point pointer = windows.PointerPosition();
    EXPECT_NEAR(pointer.x, k_Width / 2, 1);
    EXPECT_NEAR(pointer.y, k_Height / 2, 1);
}

// What the player hears so far, as pairs of samples: SDL writes it to a file at the pace of a real output.
std::vector<i16> ReadSound(const std::string& path)
{
    // SDL may not have made the file yet, which counts as no sound. It also grows while it is
    // read: the size is taken once and cut to whole samples, so 4411 bytes give 2205.
    std::vector<i16> samples(std::filesystem::exists(path) ? std::filesystem::file_size(path) / sizeof(i16) : 0);
    std::ifstream(path, std::ios::binary)
        .read(reinterpret_cast<char*>(samples.data()), static_cast<std::streamsize>(samples.size() * sizeof(i16)));
    return samples;
}

class SdlFilmThreads : public SdlThreads
{
protected:
    void Show(const Pixels& picture)
    {
        // Copies row by row, because film and screen may have different pitches. A row is 320
        // pixels of two bytes.
        const Pixels pixels = m_screen->Lock();
        for (i32 y = 0; y < k_Height; ++y)
            std::memcpy(pixels.bits + pixels.pitch * y, picture.bits + picture.pitch * y, 2 * k_Width);
        const Rect whole { 0, 0, k_Width, k_Height };
        m_screen->Unlock({ &whole, 1 });
    }

    // When each new colour was on the display.
    std::vector<u32> Watch(Film& film)
    {
        const u32 start = Now();
        film.Run();
        std::vector<u32> seen;
        // A picture counts when the colour in the middle differs from the one before, so
        // neighbouring pictures of the film have to differ there.
        u32 last = k_Black;
        while (!film.AtEnd() && Now() - start < 10'000) {
            // Picture() gives null while there is nothing new to show.
            if (const Pixels* picture = film.Picture())
                Show(*picture);
            m_machine->GetClock().Wait(5);
            // Keeps the highest bit of each channel. Compression and the narrow 16-bit colours
            // shift values a little, and 0xf80408 still counts as 0x800000.
            const u32 colour = m_display.GetColor(160, 100) & 0x808080;
            if (std::exchange(last, colour) != colour)
                seen.push_back(Now() - start);
        }
        return seen;
    }

    // Where the tone begins and how long it is, from this place in the sound on.
    std::pair<i32, i32> FindTone(std::size_t from)
    {
        // Waits for two more seconds of sound, so that a tone of one second that begins a little
        // late is complete.
        WaitUntil([&] { return ReadSound(GetSoundFile()).size() / 2 > from + 2 * 44100; });
        const std::vector<i16> samples = ReadSound(GetSoundFile());
        const auto isLoud = [](i16 sample) { return std::abs(sample) > 1000; };
        // Positions are in pairs and the file holds single samples, hence the factor of two here
        // and the halves below.
        const auto start = samples.begin() + 2 * static_cast<std::ptrdiff_t>(from);
        const auto begin = std::find_if(start, samples.end(), isLoud);
        // Searching from the back finds the last loud sample, and base() gives the place behind
        // it. A short gap inside the tone would therefore make it longer, not split it.
        const auto end = std::find_if(samples.rbegin(), samples.rend(), isLoud).base();
        return { static_cast<i32>(begin - start) / 2, static_cast<i32>(end - begin) / 2 };
    }
};

TEST_F(SdlFilmThreads, AFilmIsSeenAndHeardInTime)
{
    WriteFilm(m_folder.GetPath() / "Title.avi",
        { .width = k_Width, .height = k_Height, .picturesPerSecond = 5, .soundMs = 1000 });
    const auto film = m_machine->OpenFilm("title.AVI", true);
    ASSERT_TRUE(film);
    // The output must already be running, because each showing notes how much has been heard and
    // looks for its tone from there on.
    ASSERT_TRUE(WaitUntil([&] { return !ReadSound(GetSoundFile()).empty(); }));

    // On a busy machine a film leaves out what comes too late: it gets more than one chance.
    std::string faults;
    for (int showing = 0; showing < 5; ++showing) {
        faults.clear();
        const auto expect = [&](const std::string& what, i32 is, i32 wanted, i32 tolerance) {
            if (std::abs(is - wanted) > tolerance)
                faults += what + " " + std::to_string(is) + " instead of " + std::to_string(wanted) + "\n";
        };
        // Every showing starts from the beginning, also after one that went wrong.
        film->Halt();
        film->Rewind();
        const std::size_t heardBefore = ReadSound(GetSoundFile()).size() / 2;
        const std::vector<u32> seen = Watch(*film);
        // One second at five pictures a second.
        expect("pictures", static_cast<i32>(seen.size()), 5, 0);
        // Picture i is due at 200 * i ms. Decoding, drawing and looking take time, so picture 1
        // may be seen from 190 to 350 ms.
        for (std::size_t i = 0; i < seen.size(); ++i)
            expect(
                "picture " + std::to_string(i) + " at", static_cast<i32>(seen[i]), 200 * static_cast<i32>(i) + 70, 80);
        const auto [begin, length] = FindTone(heardBefore);
        // The tone may begin up to 8820 pairs late, a fifth of a second. Its length is allowed to
        // be off by 200 pairs only, less than 5 ms.
        expect("tone at", begin, 0, 44100 / 5);
        expect("samples of the tone", length, 44100, 200); // none missing, and no gap
        if (faults.empty())
            break;
    }
    EXPECT_EQ(faults, "");
}

TEST_F(SdlThreads, TheWindowMayBeClosedInTheMiddleOfAFilm)
{
    WriteFilm(m_folder.GetPath() / "title.avi", { .soundMs = 500 });
    const auto film = m_machine->OpenFilm("title.avi", true);
    ASSERT_TRUE(film);
    film->Run();
    EXPECT_TRUE(WaitUntil([&] { return film->Picture(); }));
    m_display.PressCloseButton("Game");
    // The button merely sends a message. The window stays and the film goes on until the program
    // itself calls Close().
    EXPECT_TRUE(TakeMessagesUntil("2:0 ").ends_with("2:0 "));
    EXPECT_FALSE(film->AtEnd());

    m_machine->GetWindows().Close(m_window);
    Draw({ 0, 0, 10, 10 }, k_Red); // the program may not know yet
    // With its window gone the film still has to come to its end, or a program that waits for that
    // would hang.
    EXPECT_TRUE(WaitUntil([&] { return film->AtEnd(); }));
}

TEST_F(SdlThreads, AMessageBoxWaitsForItsAnswer)
{
    // Escape gives Cancel only where the box offers it. A box with nothing but Ok can be left by
    // Escape too, and answers Ok.
    const struct
    {
        const char* hands;
        bool withCancel;
        Answer answer;
    } k_Cases[] = { { "key Return", true, Answer::Ok }, { "key Escape", true, Answer::Cancel },
        { "key Escape", false, Answer::Ok } };
    Draw({ 0, 0, k_Width, k_Height }, k_Blue);
    const auto isCovered = [&] { return m_display.GetColor(k_Width / 2, k_Height / 2) != k_Blue; };
    // The byte e9 is an accented e in the single-byte Western code page and no valid UTF-8 by
    // itself, so the text has to be converted before it is shown.
    std::string question = "Caf\xe9?";
    while (question.size() < 400) // too wide for any screen
        question += " Really?";
    for (const auto& c : k_Cases) {
        // The box before may still be on the display. Without this wait the player would take it
        // for the new one and press keys too early.
        ASSERT_TRUE(WaitUntil([&] { return !isCovered(); }));
        std::latch ready(1);
        // Ask() blocks the test's own thread, so a second one has to press the key. At the end of
        // each round the jthread is asked to stop and joined, which ends the search for a box if
        // none ever came.
        const std::jthread player([&](const std::stop_token& isOver) {
            // SDL forks a process for the box: until it is there, nobody else here may hold a lock of the X library,
            // nor one of the sanitizers, as a thread does that begins.
            ready.count_down();
            while (!isCovered() && !isOver.stop_requested())
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            // The last column of the display lies outside the small game window and is black
            // unless the box reaches it.
            EXPECT_EQ(m_display.GetColor(VirtualScreen::k_Width - 1, k_Height / 2), k_Black) << "the box is too wide";
            if (isCovered())
                m_display.Do("windowfocus --sync " + m_display.FindWindow("Question") + " " + c.hands);
        });
        ready.wait();
        EXPECT_EQ(m_machine->GetWindows().Ask(m_window, Alert::Warning, "Question", question, c.withCancel), c.answer);
    }
}

TEST_F(SdlThreads, AnIdleMachineCostsNextToNothing)
{
    Draw({ 0, 0, k_Width, k_Height }, k_Blue);
    // Asked for only so that the sound output runs too and its cost is counted.
    m_machine->GetSound();
    m_machine->GetClock().Wait(200);
    const auto runIdle = [&] { // returns the processor time of half a second
        // std::clock() adds up the processor time of all threads of the process, so a thread that
        // spins in the background shows as well.
        const std::clock_t start = std::clock();
        const u32 until = Now() + 500;
        // The signed difference stays right if the clock wraps within the half second.
        while (static_cast<i32>(until - Now()) > 0)
            m_machine->GetClock().Wait(10);
        return (std::clock() - start) * 1000 / CLOCKS_PER_SEC;
    };
    // It costs 10 to 25 ms, with a sanitizer or without. One that never rests costs 180 and more.
    constexpr std::clock_t k_Most = 100;
    // The lowest of up to eleven tries counts, as a load from outside can only raise the figure.
    auto best = runIdle();
    for (int i = 0; i < 10 && best >= k_Most; ++i) // others that use the machine make everything dearer
        best = std::min(best, runIdle());
    EXPECT_LT(best, k_Most);
}

TEST_F(SdlThreads, WithoutASoundDeviceSoundsPassInSilence)
{
    ::setenv("SDL_AUDIODRIVER", "missing", 1);
    const std::vector<u8> samples(2205, 200);
    const auto voice = m_machine->GetSound().MakeVoice({ samples });
    // The voice has no output to carry it along, so its tenth of a second has to pass by the
    // clock.
    voice->Play(false);
    EXPECT_TRUE(voice->IsPlaying());
    EXPECT_TRUE(WaitUntil([&] { return !voice->IsPlaying(); }));
}

TEST_F(SdlThreads, OneMachineAfterTheOther)
{
    for (int i = 0; i < 3; ++i) {
        // The screen has to go before the machine it came from, in the same order as at the end of
        // a test. The display and the folder stay and serve the next machine.
        m_screen.reset();
        m_machine.reset();
        Start();
        Draw({ 0, 0, k_Width, k_Height }, k_Red);
        EXPECT_TRUE(WaitUntil([&] { return m_display.GetColor(10, 10) == k_Red; }));
    }
}

TEST_F(SdlThreads, AnExclusiveScreenCoversEverything)
{
    // Asks SDL directly, as this machine's window ids are those of SDL.
    const auto isFullScreen
        = [&] { return (SDL_GetWindowFlags(SDL_GetWindowFromID(m_window)) & SDL_WINDOW_FULLSCREEN) != 0; };
    EXPECT_FALSE(isFullScreen());
    // The new screen is opened while the old one still exists, since the assignment gives that up
    // only afterwards.
    m_screen = m_machine->GetDisplay().Open(m_window, { k_Width, k_Height, 16 }, true);
    EXPECT_TRUE(isFullScreen());
    Draw({ 0, 0, k_Width, k_Height }, k_Green);
    // Just inside the left and right borders of the display: a window that kept its size would
    // leave the right one uncovered.
    constexpr int k_Left = 2, k_Right = VirtualScreen::k_Width - 3, k_Middle = VirtualScreen::k_Height / 2;
    EXPECT_TRUE(WaitUntil([&] {
        return m_display.GetColor(k_Left, k_Middle) == k_Green && m_display.GetColor(k_Right, k_Middle) == k_Green;
    }));
}

TEST_F(SdlThreads, AMessageBoxOverAFullScreenTakesAllClicks)
{
    m_screen = m_machine->GetDisplay().Open(m_window, { k_Width, k_Height, 16 }, true);
    const auto mouse = m_machine->GetInput().Mouse(m_window, true);
    ASSERT_TRUE(mouse->Acquire());
    Draw({ 0, 0, k_Width, k_Height }, k_Green);
    constexpr int k_Center = VirtualScreen::k_Width / 2, k_Top = VirtualScreen::k_Height / 3;
    // A place where the box has to appear: the middle of the width, a third of the way down.
    const auto isCovered = [&] { return m_display.GetColor(k_Center, k_Top) != k_Green; };
    ASSERT_TRUE(WaitUntil([&] { return !isCovered(); }));

    std::latch ready(1);
    const std::jthread player([&](const std::stop_token& isOver) {
        ready.count_down(); // as above
        while (!isCovered() && !isOver.stop_requested())
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        // Row 100 of the display shows the strip that is drawn blue right before Ask(). It has to
        // get there though the test's thread is now held up by the box.
        EXPECT_EQ(m_display.GetColor(k_Center, 100), k_Blue) << "the last that was drawn";
        m_display.Do("mousemove 20 100 click 1 sleep 0.05");
        // Goes down in steps of 10 pixels and clicks at each until the box is gone, so the test
        // need not know where the button is.
        for (int y = k_Top; isCovered() && y < k_Top + 200; y += 10) // its button is somewhere in the middle
            m_display.Do("mousemove " + std::to_string(k_Center) + " " + std::to_string(y) + " click 1 sleep 0.05");
        EXPECT_TRUE(isOver.stop_requested() || !isCovered());
        // A last way out: without it Ask() would never return, and the test would hang instead of
        // failing.
        if (isCovered())
            m_display.Do("windowfocus --sync " + m_display.FindWindow("Question") + " key Return");
    });
    ready.wait();
    Draw({ 0, 0, k_Width, 20 }, k_Blue);
    m_machine->GetWindows().Ask(0, Alert::Warning, "Question", "Really?", false);

    // A right click after the box has closed, as a mark: once it arrives, everything pressed
    // earlier must have arrived too.
    m_display.Do("mousemove 20 100 click 3");
    std::string pressed;
    WaitUntil([&] {
        for (Change change; mouse->Next(change) == Read::Ok;) {
            // Counts presses only. Had a left click on or beside the box come through, a 0 would
            // stand before the 1.
            if (change.offset >= k_MouseButtons && change.value)
                pressed += std::to_string(change.offset - k_MouseButtons);
        }
        return pressed.ends_with('1');
    });
    EXPECT_EQ(pressed, "1") << "what is pressed beside the box goes nowhere";
}

TEST(SdlHostThreads, WhenTheDisplayGoesAwayTheProgramEndsInOrder)
{
    // The possible ends of the child process. 2 says that no close message came, 3 that the
    // program took everything down and was still running. The test accepts neither: the loss of
    // the display itself has to end the process, with status 1.
    constexpr int k_NotTold = 2, k_GoesOn = 3, k_EndedByTheDisplay = 1;
    // Losing the display ends the whole process, so it has to happen in a child.
    const int status = InChild([] {
        VirtualScreen display;
        auto machine = MakeSdlMachine();
        Windows& windows = machine->GetWindows();
        const WindowId window = windows.Open("Game", 320, 200);
        auto screen = machine->GetDisplay().Open(window, { 320, 200, 16 }, false);
        display.FindWindow("Game");
        display.Break();
        Message message;
        // At most 2000 looks with 5 ms between them, about ten seconds.
        for (int i = 0; i < 2000 && message.code != k_MsgClose; ++i) {
            if (!windows.Next(window, message))
                machine->GetClock().Wait(5);
        }
        // _exit() leaves at once without destructors or exit handlers, so nothing can change the
        // status on the way.
        if (message.code != k_MsgClose)
            _exit(k_NotTold);

        // Nothing that the program does on its way out stops it.
        windows.MovePointer({ 5, 5 });
        windows.PointerPosition();
        windows.ShowPointer(false);
        windows.Close(window);
        screen.reset();
        machine.reset();
        _exit(k_GoesOn);
    });
    // A child killed by a signal, as after a crash, fails here.
    ASSERT_TRUE(WIFEXITED(status));
    EXPECT_EQ(WEXITSTATUS(status), k_EndedByTheDisplay);
}

TEST(SdlHostThreads, AHostKeepsItsWindow)
{
    const VirtualScreen display;
    // SDL counts these calls. As the host holds one of its own, a machine that ends does not shut
    // down video beneath the window.
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
    SDL_Window* window = SDL_CreateWindow("Host", 0, 0, 640, 400, 0);
    const WindowId id = SDL_GetWindowID(window);
    // Row and column 300 lie inside the host's 640 by 400 window, and at twice its size the
    // picture covers that place too.
    const auto isShown = [&](u32 colour) {
        for (int i = 0; i < 1000 && display.GetColor(300, 300) != colour; ++i)
            SDL_Delay(5);
        return display.GetColor(300, 300) == colour;
    };
    // The second run shows that the first has left the window fit for another machine.
    for (int run = 0; run < 2; ++run) {
        auto machine = MakeSdlMachine();
        auto screen = machine->GetDisplay().Open(id, { 320, 200, 16 }, true);
        ASSERT_TRUE(screen);
        const Pixels pixels = screen->Lock();
        std::fill_n(reinterpret_cast<u16*>(pixels.bits), 320 * 200, Narrow(k_Green));
        const Rect whole { 0, 0, 320, 200 };
        screen->Unlock({ &whole, 1 });
        EXPECT_TRUE(isShown(k_Green));
        // The machine did not open this window, so Close() may let go of it but must not destroy
        // it.
        machine->GetWindows().Close(id);
        screen.reset();
        machine.reset();

        ASSERT_EQ(SDL_GetWindowFromID(id), window);
        EXPECT_FALSE(SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN);
        // The host draws through the window's own surface again, which shows that nothing of the
        // machine holds on to the window.
        SDL_FillRect(SDL_GetWindowSurface(window), nullptr, k_Red);
        SDL_UpdateWindowSurface(window);
        EXPECT_TRUE(isShown(k_Red));
    }
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Naming the x11 driver keeps SDL from falling back on another one that needs no display.
TEST(SdlHostThreads, WithoutADisplayThePlayerReadsWhy)
{
    ::unsetenv("DISPLAY");
    ::setenv("SDL_VIDEODRIVER", "x11", 1);
    testing::internal::CaptureStderr();
    {
        // Lives in a block of its own, so that anything it prints while it ends is captured too.
        const DefaultMachine player;
        // The machine exists even so and answers with zeros, for the display's level as well as
        // for the window. That lets the program get as far as its message, which goes to the error
        // output as title and text, with Ok as the answer.
        EXPECT_EQ(Current().GetDisplay().Level(), 0u);
        EXPECT_EQ(Current().GetWindows().Open("shell", 640, 480), 0u);
        EXPECT_EQ(Current().GetWindows().Ask(0, Alert::Stop, "Game", "It cannot start.", false), Answer::Ok);
    }
    const std::string said = testing::internal::GetCapturedStderr();
    EXPECT_EQ(said, "Game: It cannot start.\n");
}

std::unique_ptr<Machine> MakeSdl(const std::string& root)
{
    // Made at the first call, so runs that skip these tests start no display. It is shared by all
    // contract tests and outlives each of their machines.
    static const VirtualScreen k_Display;
    return MakeSdlMachine(root);
}

INSTANTIATE_TEST_SUITE_P(SdlThreads, MachineContract, testing::Values(MakeSdl));
INSTANTIATE_TEST_SUITE_P(SdlThreads, NetworkContract, testing::Values(MakeSdl));

} // namespace
