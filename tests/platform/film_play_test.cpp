/*
 * Plays short generated films against a clock that only the test moves, and checks which picture
 * shows, when a film ends and what is refused. ColourOf turns a picture into one letter, so a film
 * reads as the sequence r, g, b, w, k. Without a decoding thread, the tests call Picture after
 * moving the clock and before asking AtEnd.
 */
#include "platform/film.h"

#include <atomic>
#include <chrono>
#include <fstream>
#include <thread>

#include <gtest/gtest.h>

#include "platform/test_clock.h"
#include "support/film_file.h"
#include "support/mutation.h"
#include "support/temp_folder.h"

namespace {

using namespace plat;

// Gives no voice to anyone, so a film with sound has to keep its time by the clock alone.
class Deaf final : public Sound
{
public:
    std::unique_ptr<Voice> MakeVoice(const Samples&) override { return nullptr; }
    u32 MasterVolume() const override { return 0; }
    void SetMasterVolume(u32) override { }
};

class FilmTest : public testing::Test
{
protected:
    const TempFolder m_folder;
    // Built from m_folder, which must stay declared before it. The blanks, the comma and the
    // percent sign have to reach the disk as they are.
    const std::filesystem::path m_file = m_folder.GetPath() / "A Film, 100%.avi";
    TestClock m_clock { 0xffffff00 }; // the counter wraps while the films play
    Deaf m_sound;
};

// 'r', 'g', 'b', 'w' and 'k' for the colours of a FilmRecipe, '-' where there is no picture.
char ColourOf(const Pixels* picture)
{
    if (!picture)
        return '-';
    // One pixel from the middle row stands for the whole picture. The pitch counts bytes, so the
    // row is found before the cast to 16-bit pixels.
    const u16 pixel = reinterpret_cast<const u16*>(picture->bits + picture->pitch * (picture->height / 2))[5];
    const int greenBits = picture->green6 ? 6 : 5;
    // Only the top bit of each colour is tested, so small losses from coding do no harm. With six
    // green bits red begins at bit 11, with five at bit 10: 0xF800 and 0x7C00 both give 'r'.
    const bool red = pixel >> (5 + greenBits) & 0x10, green = pixel >> 5 & 1 << (greenBits - 1), blue = pixel & 0x10;
    return red && green && blue ? 'w' : red ? 'r' : green ? 'g' : blue ? 'b' : 'k';
}

TEST_F(FilmTest, ShowsTheNewestPictureThatIsDue)
{
    WriteFilm(m_file);
    for (const bool green6 : { true, false }) {
        const auto film = OpenFilmFile(m_file, green6, m_sound, m_clock);
        ASSERT_TRUE(film);
        EXPECT_EQ(film->FramePeriodMs(), 100u);
        EXPECT_FALSE(film->HasSound());
        EXPECT_EQ(ColourOf(film->Picture()), 'r') << "the first one shows before the film runs";
        EXPECT_EQ(film->Picture()->width, 32u);
        EXPECT_EQ(film->Picture()->height, 16u);
        EXPECT_EQ(film->Picture()->green6, green6);

        // Time passes between opening and running, and must not count: the film's time begins with
        // Run.
        const u32 start = m_clock.now += 5000;
        ASSERT_TRUE(film->Run());
        // Each picture lasts 100 ms, so 350 falls in the fourth. The jump from 100 to 350 passes
        // over 'b', which is never shown. At 500 the film is over, but its last picture stays.
        const struct
        {
            u32 at;
            char colour;
            bool end;
        } k_Cases[] = { { 0, 'r', false }, { 99, 'r', false }, { 100, 'g', false }, { 350, 'w', false },
            { 499, 'k', false }, { 500, 'k', true }, { 9000, 'k', true } };
        for (const auto& c : k_Cases) {
            m_clock.now = start + c.at;
            EXPECT_EQ(ColourOf(film->Picture()), c.colour) << "at " << c.at << " ms";
            EXPECT_EQ(film->AtEnd(), c.end) << "at " << c.at << " ms";
        }
    }
}

TEST_F(FilmTest, StandsStillWhileHaltedAndBeginsAgainWhenRewound)
{
    WriteFilm(m_file);
    const auto film = OpenFilmFile(m_file, true, m_sound, m_clock);
    ASSERT_TRUE(film);
    film->Run();
    m_clock.now += 250;
    film->Halt();
    m_clock.now += 1000;
    // 250 ms were played, so the third picture stands however long the halt lasts. The 50 ms after
    // it make 300, where the fourth begins.
    EXPECT_EQ(ColourOf(film->Picture()), 'b');
    film->Run();
    m_clock.now += 50;
    EXPECT_EQ(ColourOf(film->Picture()), 'w');

    for (int round = 0; round < 2; ++round) {
        m_clock.now += 1000;
        film->Picture();
        EXPECT_TRUE(film->AtEnd());
        // The film runs on from its start without another Run.
        film->Rewind();
        EXPECT_FALSE(film->AtEnd());
        EXPECT_EQ(ColourOf(film->Picture()), 'r');
        m_clock.now += 100;
        EXPECT_EQ(ColourOf(film->Picture()), 'g');
    }
}

TEST_F(FilmTest, LastsAsLongAsItsSound)
{
    WriteFilm(m_file, { .soundMs = 800 });
    const auto film = OpenFilmFile(m_file, true, m_sound, m_clock);
    ASSERT_TRUE(film);
    EXPECT_TRUE(film->HasSound());
    film->Run();
    // The pictures are over after 500 ms, but the sound lasts 800: until then the last picture
    // stands and the film has not ended.
    m_clock.now += 700;
    EXPECT_EQ(ColourOf(film->Picture()), 'k');
    EXPECT_FALSE(film->AtEnd());
    m_clock.now += 100;
    film->Picture();
    EXPECT_TRUE(film->AtEnd());
}

using FilmThreads = FilmTest;

// The clock stands still until the thread has caught up, however busy the machine is.
TEST_F(FilmThreads, DecodeAheadOfTheClock)
{
    const auto waitUntil = [](const auto& condition) {
        // Real time, and only a limit for a run that fails; the film itself goes by m_clock.
        const auto giveUp = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < giveUp)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return condition();
    };
    WriteFilm(m_file, { .soundMs = 500 });
    const auto film = OpenFilmFile(m_file, true, m_sound, m_clock, Decoding::Ahead);
    ASSERT_TRUE(film);
    film->Run();
    for (int round = 0; round < 2; ++round) {
        for (const char colour : { 'r', 'g', 'b', 'w', 'k' }) {
            EXPECT_TRUE(waitUntil([&] { return ColourOf(film->Picture()) == colour; })) << colour;
            EXPECT_FALSE(film->AtEnd());
            // Moves on only once the colour was seen, so each picture has to come up in turn. Five
            // steps make the 500 ms at which the film ends.
            m_clock.now += 100;
        }
        EXPECT_TRUE(waitUntil([&] { return film->AtEnd(); }));
        film->Rewind();
    }
    // and is thrown away while it runs
}

TEST_F(FilmTest, RefusesWhatIsNoFilm)
{
    EXPECT_FALSE(OpenFilmFile(m_folder.GetPath() / "missing.avi", true, m_sound, m_clock));
    EXPECT_FALSE(OpenFilmFile(m_folder.GetPath(), true, m_sound, m_clock));
    // A playlist that names another file is no film, whatever its own name ends in.
    std::ofstream(m_file) << "#EXTM3U\n#EXTINF:1,\n/etc/passwd\n";
    EXPECT_FALSE(OpenFilmFile(m_file, true, m_sound, m_clock));
}

TEST_F(FilmTest, DamagedFilmsEnd)
{
    WriteFilm(m_file, { .soundMs = 500 });
    const std::string whole = m_folder.Read(m_file.filename());
    int played = 0;
    ReadDamaged(whole, [&](std::span<const u8> bytes) {
        m_folder.Write(m_file.filename(), std::string(bytes.begin(), bytes.end()));
        const auto film = OpenFilmFile(m_file, true, m_sound, m_clock);
        if (!film)
            return;
        film->Run();
        // A day is far more than the film lasts, so whatever could be opened must be at its end,
        // even if its data are damaged.
        m_clock.now += 24 * 60 * 60 * 1000;
        film->Picture();
        EXPECT_TRUE(film->AtEnd());
        ++played;
    });
    // If nearly all damaged files were refused at opening, the check above would hardly have run.
    EXPECT_GT(played, 100);
}

} // namespace
