/*
 * Writes small films on the spot and checks picture, sound, timing and messages, first on the film
 * object itself, then through PlayModalMovie and last in an ozu_MovieButton. A film goes through
 * Load, Open, Play and repeated NextFrame, and the manager takes it back with Release. Loading a
 * name again gives the same object with one more holder, so each Load needs its own release. At a
 * tenth of a second a picture, a sample at 150 ms falls in the middle of the second one, green.
 */
#include "media/video/movie.h"

#include "controls/list_box.h"
#include "controls/movie_button.h"
#include "controls/static.h"
#include "kx3shell.h"
#include "media/pixels/surface.h"
#include "support/film_file.h"
#include "support/pixels.h"
#include "support/ui_test.h"
#include "ui/codes.h"
#include "ui/modal_movie.h"

// Films of ten pictures a second: red, green, blue, white, black.
class MovieTest : public ControlTest
{
protected:
    explicit MovieTest(plat::HeadlessMachine::Options options = {})
        : ControlTest(std::move(options))
    {
        m_ui.SetMovieManager(m_manager.get());
    }
    // m_ui has a plain pointer to a manager this class owns. The destructor body runs before
    // m_manager is destroyed, so the pointer is cleared in time.
    ~MovieTest() override { m_ui.SetMovieManager(nullptr); }

    void WriteMovie(const std::string& name, const FilmRecipe& recipe = {})
    {
        WriteGameFile(name, ""); // makes its folder
        WriteFilm(m_gameFolder.GetPath() / name, recipe);
    }

    ozu_DirectMovie& Load(const char* name)
    {
        // Null means that the name is not that of a film. A missing file still gives an object and
        // fails later, in Open.
        ozu_DirectMovie* movie = m_manager->Load(name);
        if (movie == nullptr)
            throw std::runtime_error(std::string("no film ") + name);
        return *movie;
    }

    static char NameOf(u32 colour)
    {
        // A channel counts as lit above 128. The bits above red must be zero, as they would count
        // as red. A mixture of two channels gets the letter of the first lit one, so yellow is
        // 'r'.
        const bool red = colour >> 16 > 128, green = (colour >> 8 & 0xFF) > 128, blue = (colour & 0xFF) > 128;
        return red && green && blue ? 'w' : red ? 'r' : green ? 'g' : blue ? 'b' : 'k';
    }

    const std::unique_ptr<ozu_DirectMovieResource> m_manager { new ozu_DirectMovieResource };
};

// The decoder and the pointer have threads of their own.
class MovieThreadsTest : public MovieTest
{
protected:
    MovieThreadsTest()
        : MovieTest({ .realTime = true })
    { }
};

TEST_F(MovieTest, OnlyFilmsAreFilms)
{
    WriteMovie("films/intro.avi");
    WriteGameFile("broken.avi", "no film at all");
    for (const char* name : { "picture.bmp", "click.wav", "noextension", "" })
        EXPECT_EQ(m_manager->Load(name), nullptr) << name;
    EXPECT_EQ(m_manager->Load(nullptr), nullptr);

    // A film that cannot be played shows only when it is opened, and nobody comes to harm who does not look.
    for (const char* name : { "missing.avi", "broken.avi" }) {
        ozu_DirectMovie& movie = Load(name);
        // Open returns 1 for failure, and the calls after it must cope with a film that has
        // nothing to play.
        EXPECT_EQ(movie.Open(ozu_DirectMovie::k_Modal, nullptr, nullptr), 1) << name;
        EXPECT_EQ(movie.Play(), -1);
        EXPECT_FALSE(movie.NextFrame());
        EXPECT_EQ(movie.SetVolume(0), -1);
        movie.Stop();
        m_manager->Release(&movie);
    }

    // Neither the folder nor the file is written in the case used on disk, so the lookup has to
    // ignore case.
    m_manager->AddSearchPath("FILMS");
    ozu_DirectMovie& movie = Load("INTRO.AVI");
    // Counts as a second Load, which is why the film is still open after one Release and gone
    // after ReleaseByName.
    EXPECT_EQ(&Load("INTRO.AVI"), &movie);
    EXPECT_EQ(movie.Open(0, nullptr, nullptr), 0);
    m_manager->Release(&movie);
    EXPECT_TRUE(movie.IsOpen()) << "another user holds it";
    m_manager->ReleaseByName("INTRO.AVI");
    EXPECT_FALSE(IsLive(&movie));
}

TEST_F(MovieTest, PicturesFillTheirRectangleInTime)
{
    WriteMovie("short.avi");
    const struct
    {
        u32 flags;
        const char* pictures; // every tenth of a second, from the middle of the first picture on
    } k_Cases[] = { { 0, "rgbwkkkk" }, { ozu_DirectMovie::k_Loop, "rgbwkrgb" } };
    for (const auto& c : k_Cases) {
        auto& surface = New<ozu_DirectSurface>(100u, 80u, 16u);
        const auto colourAt = [&](i32 x, i32 y) {
            const u32 pixel = GetPixel(surface, x, y);
            // Spreads a 5-6-5 pixel over eight bits a channel and drops the lowest bit of green.
            // Pure green 0x07E0 gives 31 after the shift by 6, then 0xF800, which NameOf reads as
            // 248 and calls 'g'.
            return NameOf((pixel >> 11) << 19 | (pixel >> 6 & 31) << 11 | (pixel & 31) << 3);
        };
        ozu_DirectMovie& movie = Load("short.avi");
        // Reaches past the surface, which is 100 wide, so Open has to cut the right edge from 200
        // to 100.
        const RECT rect { 60, 10, 200, 50 };
        EXPECT_EQ(movie.Open(c.flags, &surface, &rect), 0);
        EXPECT_EQ(movie.GetRect().right, 100);
        EXPECT_FALSE(movie.NextFrame()) << "not before Play";
        EXPECT_EQ(movie.Play(), 0);

        std::string pictures;
        for (i32 ms = 0; ms < 800; ms += 10) {
            movie.NextFrame();
            // Samples at 50, 150 and so on up to 750 ms, eight in all. The five pictures last 500
            // ms; after that a plain film stays black and a looping one starts again with red.
            if (ms % 100 == 50) {
                pictures += colourAt(99, 49);
                // The first and last pixel of the rectangle must agree, which shows that the
                // picture is stretched over all of it. The two checks after the loop look just
                // outside its left and lower edges.
                EXPECT_EQ(colourAt(60, 10), pictures.back());
            }
            MachineTest::Run(10);
        }
        EXPECT_EQ(pictures, c.pictures);
        EXPECT_EQ(colourAt(59, 30), 'k');
        EXPECT_EQ(colourAt(80, 50), 'k');
        EXPECT_EQ(movie.IsFinished(), c.flags == 0);
        // NextFrame doubles as the answer to whether the film is still going.
        EXPECT_EQ(movie.NextFrame(), c.flags != 0);
        m_manager->Release(&movie);
    }
}

TEST_F(MovieTest, APauseHoldsPictureAndSound)
{
    WriteMovie("sound.avi", { .soundMs = 500 });
    ozu_DirectMovie& movie = Load("sound.avi");
    const RECT rect { 0, 0, 640, 480 };
    movie.Open(0, m_ui.GetScreenSurface(), &rect);
    i32 volume = 1;
    EXPECT_EQ(movie.SetVolume(-600), 0);
    EXPECT_EQ(movie.GetVolume(&volume), 0);
    EXPECT_EQ(volume, -600);
    // The volume goes from -10000 to 0, so 1 and -10001 lie just outside.
    EXPECT_EQ(movie.SetVolume(1), -1);
    EXPECT_EQ(movie.SetVolume(-10001), -1);

    movie.Play();
    MachineTest::Run(150);
    movie.NextFrame();
    movie.Pause();
    // Without the pause the film would stand at 450 ms, in its black picture. It goes on from 150
    // ms instead and shows green.
    MachineTest::Run(300);
    EXPECT_FALSE(movie.NextFrame());
    movie.Resume();
    EXPECT_TRUE(movie.NextFrame());
    EXPECT_EQ(NameOf(UiTest::ColorAt(300, 200)), 'g');
    m_manager->Release(&movie);
}

// What the player does while a film has the program, and which messages the program finds behind it.
TEST_F(MovieTest, AModalFilmEndsByItselfOrByThePlayer)
{
    WriteMovie("title.avi");
    const RECT whole = m_ui.GetRect();
    // Gives the window a colour that the film does not have, by which it is recognised once the
    // film is gone.
    m_ui.GetBlitter()->Fill(m_window.GetColourSurface(), &whole, 0x800000, 0);
    // The order matters: the second row leaves Left Shift down and the third lets it go, which
    // ends a film as well. Moving the pointer does not, so that film runs its full 500 ms. The
    // messages for closing and quitting end the film and are still there for the program, while
    // the key leaves none.
    const struct
    {
        const char* name;
        std::function<void()> act;
        u32 end; // about, milliseconds
        std::vector<u32> messages;
    } k_Cases[] = {
        { "nothing", [] {}, 500, {} },
        { "a key", [&] { m_player.PressKey("Left Shift"); }, 150, {} },
        { "its release", [&] { m_player.ReleaseKey("Left Shift"); }, 150, {} },
        { "close", [&] { m_player.CloseWindow(); }, 150, { k_MsgClose } },
        { "quit",
            [&] {
                m_machine.GetWindows().Post({ 0, k_MsgQuit });
            },
            150, { k_MsgQuit } },
        { "pointer",
            [&] {
                m_player.MoveTo({ 5, 5 });
            },
            500, {} },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.name);
        ozu_DirectMovie& movie = Load("title.avi");
        const RECT rect { 100, 100, 300, 300 };
        ASSERT_EQ(movie.Open(ozu_DirectMovie::k_Modal, nullptr, &rect), 0);
        const ozu_DirectMovie* during = nullptr;
        // Set up beforehand, because PlayModalMovie does not return until the film has ended.
        m_machine.GetClock().After(150, [&] {
            during = g_pModalMovie;
            c.act();
        });
        const u32 start = plat::NowMs();
        EXPECT_EQ(PlayModalMovie(movie), 0);
        EXPECT_NEAR(plat::NowMs() - start, c.end, 30);
        EXPECT_EQ(during, &movie);
        EXPECT_EQ(g_pModalMovie, nullptr);
        EXPECT_FALSE(movie.IsPlaying());

        std::vector<u32> messages;
        plat::Message message;
        // Also empties the queue, so that the next case starts without messages.
        while (m_machine.GetWindows().Next(GetWindow(), message))
            messages.push_back(message.code);
        EXPECT_EQ(messages, c.messages);

        EXPECT_NE(UiTest::ColorAt(200, 200), 0x800000u);
        RunFrame();
        EXPECT_EQ(UiTest::ColorAt(200, 200), 0x000080u) << "what lay below is back";
        m_manager->Release(&movie);
    }
}

TEST_F(MovieTest, TheClickThatEndsAFilmIsNotForTheWindows)
{
    WriteMovie("title.avi");
    // A film ends when the button is let go, not when it is pressed, so a press at 150 ms ends it
    // at 250. The release of a button that was already down when the film began does not count,
    // and that film runs to 500. A button let go in another program still ends the film once the
    // player is back.
    const struct
    {
        const char* name;
        std::function<void()> before, early, late; // at 150 and 250 ms
        u32 end;
    } k_Cases[] = {
        { "click", [] {}, [&] { m_player.Press(); }, [&] { m_player.Release(); }, 250 },
        { "right click", [] {}, [&] { m_player.Press(plat::Player::Right); },
            [&] { m_player.Release(plat::Player::Right); }, 250 },
        { "pressed before", [&] { m_player.Press(); }, [&] { m_player.Release(); }, [] {}, 500 },
        { "let go elsewhere", [] {}, [&] { m_player.Press(); },
            [&] {
                m_player.SwitchAway();
                m_player.Release();
                m_player.SwitchBack();
            },
            250 },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.name);
        ozu_DirectMovie& movie = Load("title.avi");
        const RECT rect { 0, 0, 640, 480 };
        movie.Open(ozu_DirectMovie::k_Modal, nullptr, &rect);
        i32 visibility = 0;
        c.before();
        // Lets the mouse notice the press while the film has not begun.
        Run(20);
        m_machine.GetClock().After(150, c.early);
        m_machine.GetClock().After(250, [&] {
            // Read before late() acts, since that may end the film. The pointer is hidden by then,
            // at -1, and must be back at 0 afterwards.
            visibility = m_mouse->GetVisibility();
            c.late();
        });
        const u32 start = plat::NowMs();
        PlayModalMovie(movie);
        EXPECT_NEAR(plat::NowMs() - start, c.end, 30);
        EXPECT_EQ(visibility, -1);
        EXPECT_EQ(m_mouse->GetVisibility(), 0);
        std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> events;
        for (i32 i = m_mouse->TakeEvents(events); i > 0; --i)
            EXPECT_EQ(events[static_cast<std::size_t>(i - 1)].leftButton, 0u);
        m_manager->Release(&movie);
    }
}

TEST_F(MovieTest, WhatThePlayerDoesDuringAFilmIsGoneAfterIt)
{
    WriteMovie("title.avi");
    ozu_DirectMovie& movie = Load("title.avi");
    const RECT rect { 0, 0, 640, 480 };
    movie.Open(ozu_DirectMovie::k_Modal, nullptr, &rect);
    // Sixty pixels hold three of the twenty rows, each 20 high, so there is something to scroll.
    auto& list = Make<ozu_ListBox>("int heightpix 60\n");
    for (int i = 0; i < 20; ++i)
        list.AddItem(&New<ozu_Static>(ozu_UniqueId(), 0, 0, 100, 20, "", 0u));
    // The wheel is turned with the pointer over the list, and the mouse needs a moment to get
    // there.
    m_player.MoveTo({ 30, 30 });
    Run(50);
    m_machine.GetClock().After(150, [&] { m_player.TurnWheel(-2); });
    PlayModalMovie(movie);
    Run(50);
    EXPECT_EQ(list.GetFirstRow(), 0);
    // Shows that the list does follow the wheel, so that the 0 above comes from the film and not
    // from a list that would not scroll.
    m_player.TurnWheel(-1);
    Run(50);
    EXPECT_GT(list.GetFirstRow(), 0);
    m_manager->Release(&movie);
}

// The player looks until there is a picture, moving the hand, and clicks it away.
TEST_F(MovieThreadsTest, AModalFilmPlaysWhileThePointerMoves)
{
    // Six hundred pictures at ten a second last as long as the sound, a minute, so the film will
    // not end before the click.
    WriteMovie("title.avi", { .colours = std::vector<u32>(600, 0xFFFFFF), .soundMs = 60000 });
    ozu_DirectMovie& movie = Load("title.avi");
    const RECT rect { 0, 0, 640, 480 };
    ASSERT_EQ(movie.Open(ozu_DirectMovie::k_Modal, nullptr, &rect), 0);
    plat::HeadlessClock& clock = m_machine.GetClock();
    i32 looks = 0;
    // Puts itself on the clock again every 10 ms and is captured by reference, so it must live
    // until PlayModalMovie returns. It looks at least twenty times before it clicks, so that the
    // pointer moves for a while even if the picture comes at once.
    const std::function<void()> look = [&] {
        m_player.MoveTo({ ++looks * 7 % 640, 100 });
        if (looks < 20 || NameOf(UiTest::ColorAt(200, 100)) != 'w') {
            clock.After(10, look);
            return;
        }
        m_player.Press();
        clock.After(50, [&] { m_player.Release(); });
    };
    clock.After(10, look);
    EXPECT_EQ(PlayModalMovie(movie), 0);
    // It was the click that ended the film, not its last picture.
    EXPECT_FALSE(movie.IsFinished());
    EXPECT_EQ(m_mouse->GetVisibility(), 0);
    m_manager->Release(&movie);
}

// ---- in a window ----------------------------------------------------------------------------------------------

TEST_F(MovieTest, AControlShowsItsFilmWhileItsWindowHasASurface)
{
    WriteMovie("loop.avi");
    WriteMovie("other.avi", { .colours = { 0xffffff } });
    auto& control = Make<ozu_MovieButton>("string\tmovie\tloop.avi\n");
    const auto look = [&] { return NameOf(UiTest::ColorAt(50, 20)); };
    Run(50);
    EXPECT_EQ(look(), 'r');
    EXPECT_EQ(NameOf(UiTest::ColorAt(111, 20)), 'k');
    Run(100);
    EXPECT_EQ(look(), 'g');
    // Now 650 ms in, which is 150 ms into the second round and thus green again.
    Run(500);
    EXPECT_EQ(look(), 'g') << "it starts again";

    // The window gives its surfaces back while it is hidden.
    m_window.SetReleaseWhenHidden(true);
    m_ui.HideWindowById(m_window.GetId());
    ASSERT_EQ(m_window.GetColourSurface(), nullptr);
    Run(100);
    m_ui.ShowWindowById(m_window.GetId());
    Run(50);
    // Says merely that a picture is drawn on the new surface, not which one.
    EXPECT_NE(look(), 'k');

    // A name that is not a film is refused and the control keeps the film it has.
    control.SetMovie("nofilm.bmp");
    EXPECT_STREQ(control.GetMovie()->GetPath(), "loop.avi");
    control.SetMovie("other.avi");
    Run(50);
    EXPECT_EQ(look(), 'w');

    // Somebody else still holds the film when the window is gone.
    ozu_DirectMovie& shared = Load("other.avi");
    delete &control;
    // Null shows that the control took its surface away from the film when it was deleted;
    // otherwise the film would go on drawing into a surface it no longer has a right to.
    EXPECT_EQ(shared.SetSurface(nullptr), nullptr);
    m_manager->Release(&shared);
}

TEST_F(MovieTest, AControlWithoutAFilmIsStillAButton)
{
    // No film named, a film that cannot be opened and a name that is not a film.
    for (const char* attributes : { "", "string\tmovie\tmissing.avi\n", "string\tmovie\tpicture.bmp\n" }) {
        Make<ozu_MovieButton>(attributes);
        Run(50);
        // Drops earlier reports, so that the last one must come from the click.
        TakeReports();
        Click(50, 20);
        EXPECT_EQ(TakeReports().back().event, ozu_Button::k_Clicked) << attributes;
    }
}
