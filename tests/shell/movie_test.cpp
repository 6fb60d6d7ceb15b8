// The briefing's film in its page, and the films that take the whole screen.
#include "shell/controls/movie_screen.h"
#include "shell/controls/movie_window.h"
#include "ui/modal_movie.h"

#include "media/audio/sound_manager.h"
#include "media/pixels/surface.h"
#include "media/video/movie.h"
#include "support/film_file.h"
#include "support/ui_test.h"

// A film of half a second in one colour, and a sound manager at level 3.
class ShellMovieTest : public ControlTest
{
protected:
    ShellMovieTest()
    {
        m_ui.SetMovieManager(m_movies.get());
        m_ui.SetSoundManager(m_sounds.get());
        m_sounds->SetVolumeLevel(3);
        // The film is blue and the two pictures have no blue at all, so one pixel tells which of
        // the three is on the screen.
        WriteFilm(m_gameFolder.GetPath() / "film.avi",
            { .colours = { 0x0000ff, 0x0000ff, 0x0000ff, 0x0000ff, 0x0000ff }, .soundMs = 500 });
        WritePicture("0.tga", 100, 20, 0xFF800000);
        WritePicture("1.tga", 100, 20, 0xFF008000);
    }
    ~ShellMovieTest() override
    {
        // The order matters: the controls go while m_ui still knows the movie manager, and m_ui
        // forgets both managers before the members that own them are destroyed.
        DeleteObjects(); // they give their films back
        m_ui.SetSoundManager(nullptr);
        m_ui.SetMovieManager(nullptr);
    }

    MovieScreen& MakeScreen(const std::string& attributes)
    {
        return Make<MovieScreen>(
            "string\timage0\t\"0.tga\"\nstring\timage1\t\"1.tga\"\nstring\tinstruct\t\"Press play\"\n"
            "string\tloading\t\"Wait\"\nint\tfontcolorred\t128\n"
            + attributes);
    }

    static i32 GetVolume(const MovieScreen& screen)
    {
        // Film volumes are 0 or negative, so a 1 that comes back means that nothing was written.
        // The screen must have a film at this moment.
        i32 volume = 1;
        screen.GetMovie()->GetVolume(&volume);
        return volume;
    }

    // The colours of 0.tga and 1.tga, which MakeScreen sets as image0 and image1.
    static constexpr u32 k_Still = 0x800000, k_Loading = 0x008000;

    const std::unique_ptr<ozu_DirectMovieResource> m_movies { new ozu_DirectMovieResource };
    const std::unique_ptr<ozu_SoundManager> m_sounds { new ozu_SoundManager(16) };
};

TEST_F(ShellMovieTest, ABriefingShowsItsFilmBetweenTwoPictures)
{
    // The delay from the layout is used below, where SetPlaying is given -1.
    MovieScreen& screen = MakeScreen("int\tdelay\t200\n");
    Run(20);
    EXPECT_EQ(ColorAt(105, 12), k_Still);
    EXPECT_STREQ(screen.GetText(), "Press play");

    screen.SetMovie("film.avi");
    EXPECT_FALSE(screen.SetPlaying(true, -1));
    Run(20);
    EXPECT_EQ(ColorAt(105, 12), k_Loading);
    EXPECT_STREQ(screen.GetText(), "Wait");
    // 120 ms have passed of a delay of 200, so the second picture must still be there.
    Run(100);
    EXPECT_EQ(ColorAt(105, 12), k_Loading);
    EXPECT_EQ(m_sounds->GetVolumeLevel(), 0u); // the shell is silent
    // Now 320 ms have passed and the film has been running for about 120.
    Run(200);
    EXPECT_GT(ColorAt(105, 12) & 0xFF, 0x80u);
    // The film takes its volume from level 3, which the shell had before it was silenced.
    EXPECT_EQ(GetVolume(screen), -1200);
    // A level set during the film must not be heard yet. It is kept and takes effect when the film
    // is over, as the last line checks.
    SetShellVolume(4); // the player is in the sound window
    EXPECT_EQ(m_sounds->GetVolumeLevel(), 0u);
    // The delay and the film take 700 ms together, and this run goes to 1020.
    Run(700);
    EXPECT_EQ(ColorAt(105, 12), k_Still);
    EXPECT_STREQ(screen.GetText(), "Press play");
    EXPECT_FALSE(screen.IsPlaying());
    EXPECT_EQ(screen.GetMovie(), nullptr);
    EXPECT_EQ(m_sounds->GetVolumeLevel(), 4u);
}

TEST_F(ShellMovieTest, ABriefingsFilmCanBeStartedAgainWhateverHappened)
{
    MovieScreen& screen = MakeScreen("");
    // One screen goes through all the cases, so each also starts from whatever the one before left
    // behind.
    const struct
    {
        const char* what;
        const char* film; // null: none was chosen
        std::function<void()> stop;
    } k_Cases[] = {
        { "no film", nullptr, [] {} },
        { "a missing one", "gone.avi", [] {} },
        { "stopped while it waits", "film.avi", [&] { screen.SetPlaying(false, -1); } },
        { "the page was left", "film.avi",
            [&] {
                // Showing the page again must not take up the film that was waiting.
                m_window.HideTree();
                m_window.ShowTree();
            } },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.what);
        screen.SetMovie(c.film);
        screen.SetPlaying(true, 50);
        // 30 ms are less than the delay of 50, so the stop falls into the wait. The 100 ms after
        // it would bring a film that was not cancelled onto the screen.
        Run(30);
        c.stop();
        Run(100);
        EXPECT_FALSE(screen.IsPlaying());
        EXPECT_EQ(screen.GetMovie(), nullptr);
        EXPECT_EQ(m_sounds->GetVolumeLevel(), 3u);
        EXPECT_STREQ(screen.GetText(), "Press play");
    }
    screen.SetMovie("film.avi");
    screen.SetPlaying(true, 0);
    Run(200);
    EXPECT_TRUE(screen.IsPlaying());
    EXPECT_GT(ColorAt(105, 12) & 0xFF, 0x80u);
    screen.SetMovie(nullptr); // while there is somebody to take it back
}

TEST_F(ShellMovieTest, TheLastPictureMayStay)
{
    MovieScreen& screen = MakeScreen("bool\tlastmovieframe\ttrue\n");
    screen.SetMovie("film.avi");
    screen.SetPlaying(true, 0);
    // Twice the length of the film: it has ended, yet its blue and the text of the loading picture
    // stay.
    Run(1000);
    EXPECT_FALSE(screen.IsPlaying());
    EXPECT_GT(ColorAt(105, 12) & 0xFF, 0x80u);
    EXPECT_STREQ(screen.GetText(), "Wait");
}

TEST_F(ShellMovieTest, AFilmOverTheWholeScreenEndsAndGoes)
{
    AddLayout("movie {\nint\twidthpix\t640\nint\theightpix\t480\n}\n");
    auto& window = New<MovieWindow>(ozu_UniqueId(), "movie", 16u);
    m_ui.AddWindow(&window);
    window.SetModal(true);
    Run(20);
    // A volume of 1 stands for no film at all: it is the starting value, which the callback below
    // leaves alone when g_pModalMovie is null.
    const struct
    {
        const char* film;
        u32 level;
        i32 volume; // of the film, in hundredths of a decibel
        u32 lasts;  // about, milliseconds
    } k_Cases[] = { { "film.avi", 0, -10000, 500 }, { "film.avi", 2, -1000, 500 }, { "film.avi", 5, 0, 500 },
        { "gone.avi", 3, 1, 0 }, { "no film", 3, 1, 0 } };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(std::string(c.film) + " at " + std::to_string(c.level));
        window.ShowTree();
        m_sounds->SetVolumeLevel(c.level);
        window.QueueMovie(c.film, 100, 100, 300, 300);
        i32 volume = 1;
        // RunFrame does not return before the film has ended, so the volume has to be read from a
        // timer that fires in the middle of it.
        m_machine.GetClock().After(100, [&] {
            if (g_pModalMovie != nullptr)
                g_pModalMovie->GetVolume(&volume);
        });
        const u32 start = plat::NowMs();
        RunFrame();
        EXPECT_NEAR(plat::NowMs() - start, c.lasts, 50);
        // Also lets the timer fire in the cases without a film, where RunFrame returns at once. It
        // writes to a local variable and must not outlive this round.
        Run(150);
        EXPECT_EQ(volume, c.volume);
        EXPECT_TRUE(window.IsHidden()); // else it would keep the mouse from the page
        EXPECT_EQ(m_sounds->GetVolumeLevel(), c.level);
    }
}
