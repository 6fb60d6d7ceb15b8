/*
 * Covers the path of a sound from the bytes of a .wav file to the play on the headless machine,
 * and the disc player beside it. The manager loads sounds by name and shares them between holders,
 * and control sounds fetch theirs through it. What was really started is read from the machine's
 * list of plays, which outlasts the sounds, so it can still be asked after a sound or the manager
 * is gone.
 */
#include "media/audio/sound.h"

#include "media/audio/cd_audio.h"
#include "media/audio/control_sounds.h"
#include "media/audio/sound_manager.h"
#include "media/resources/file_formats.h"
#include "support/mutation.h"
#include "support/ui_test.h"

#include <numeric>

// Writes id, size, content and a padding byte when the content has an odd length. A claimed size
// other than 0 is written in place of the true one, while the padding still follows the real
// content.
static std::string Chunk(const std::string& id, const std::string& bytes, u32 claimed = 0)
{
    const u32 size = claimed != 0 ? claimed : static_cast<u32>(bytes.size());
    std::string chunk = id;
    chunk.append(reinterpret_cast<const char*>(&size), sizeof(size));
    return chunk + bytes + std::string(bytes.size() % 2, '\0');
}

static std::string Wav(const std::string& samples)
{
    return Chunk("RIFF", "WAVE" + Chunk("fmt ", std::string(16, '\1')) + Chunk("data", samples));
}

class SoundTest : public UiTest
{
protected:
    SoundTest() { m_ui.SetSoundManager(m_manager.get()); }
    ~SoundTest() override { EndSound(); }

    // The interface has to let go of the manager before it is destroyed. A second call does
    // nothing harmful, so tests may end the sound early and leave the rest to the destructor.
    void EndSound()
    {
        m_ui.SetSoundManager(nullptr);
        m_manager.reset();
    }

    std::vector<plat::HeadlessSound::Play> GetPlays() { return m_machine.GetSound().GetPlays(); }

    std::unique_ptr<ozu_SoundManager> m_manager { new ozu_SoundManager(16) };
};

TEST_F(SoundTest, SamplesAreFoundInFilesOfAllKinds)
{
    // The note has the word "data" in its content, which must not be mistaken for the chunk of
    // that name.
    const std::string note = Chunk("LIST", "the data is not here"), format = Chunk("fmt ", std::string(16, '\1'));
    const struct
    {
        // A data chunk that claims too much is cut at the end of the file. A wrong size on another
        // chunk, or no header at all, still leaves the samples to be found. Files without samples
        // give an empty span, but Load reports 0 for them as well.
        std::string file, samples;
    } k_Cases[] = {
        { Wav("abc"), "abc" },
        { Chunk("RIFF", "WAVE" + note + format + Chunk("data", "abcd") + note), "abcd" },
        { Chunk("RIFF", "WAVE" + Chunk("odd ", "x") + Chunk("data", "abcd")), "abcd" },
        { Chunk("RIFF", "WAVE" + format + Chunk("data", "abcd", 0xFFFFFFFF)), "abcd" },
        { Chunk("RIFF", "WAVE" + Chunk("bad ", "x", 5000) + Chunk("data", "abcd")), "abcd" },
        { "no header " + Chunk("data", "abcd"), "abcd" },
        { "RIFF", "" },
        { "data", "" },
        { "", "" },
    };
    ozu_WavFormat format8;
    for (const auto& c : k_Cases) {
        WriteGameFile("x.wav", c.file);
        std::span<const u8> samples;
        EXPECT_EQ(format8.Load("X.WAV", &samples), 0);
        EXPECT_EQ(std::string(samples.begin(), samples.end()), c.samples) << c.file;
    }
    ReadDamaged(k_Cases[1].file, [&](std::span<const u8> file) {
        WriteGameFile("x.wav", file);
        std::span<const u8> samples;
        format8.Load("x.wav", &samples);
        // The sum touches every sample, so a span that reached outside the file would be read
        // there. The limit is the largest sum that the file's bytes can have.
        EXPECT_LE(std::accumulate(samples.begin(), samples.end(), 0u), 255u * file.size());
    });
}

TEST_F(SoundTest, ControlsShareTheirSounds)
{
    WriteGameFile("sounds\\click.wav", Wav(std::string(22050, 'c')));
    WriteGameFile("sounds\\other.wav", Wav(std::string(22050, 'o')));
    m_manager->AddSearchPath("SOUNDS\\");
    AddLayout("a {\nstring\texecutesound\tclick.wav\nstring\ttipsound\tmissing.bmp\n}\n"
              "b {\nstring\texecutesound\tclick.wav\n}\n");
    // Held by pointer so that it can go first: the shared sound must live on for the second
    // control.
    auto first = std::make_unique<ozu_ControlSounds>("a");
    ozu_ControlSounds second("b");
    ozu_Sound* click = second.GetSound(ControlSound::Execute);
    ASSERT_NE(click, nullptr);
    EXPECT_EQ(first->GetSound(ControlSound::Execute), click);
    EXPECT_EQ(first->GetSound(ControlSound::Tip), nullptr);
    EXPECT_EQ(first->GetSound(ControlSound::Activate), nullptr);
    first.reset();

    second.Play(ControlSound::Execute);
    second.Play(ControlSound::Execute);
    // No sound is set for Engage, so this does nothing. Together with the repeated Execute, only
    // one play is started.
    second.Play(ControlSound::Engage);
    ASSERT_EQ(GetPlays().size(), 1u) << "a playing sound goes on";
    EXPECT_EQ(GetPlays()[0].samples->front(), 'c');

    // A name that gives no sound leaves the old one in place and returns null. A successful change
    // returns the sound before it, which is already destroyed if nobody else held it, so the
    // pointer is good for comparing only.
    EXPECT_EQ(second.SetSound(ControlSound::Execute, "missing.bmp"), nullptr);
    EXPECT_EQ(second.GetSound(ControlSound::Execute), click);
    EXPECT_EQ(second.SetSound(ControlSound::Execute, "other.wav"), click);
    EXPECT_FALSE(GetPlays()[0].playing);
    EXPECT_FALSE(IsLive(click));
    second.SetSound(ControlSound::Execute, nullptr);
    EXPECT_EQ(second.GetSound(ControlSound::Execute), nullptr);
}

TEST_F(SoundTest, AVoiceIsHeardWhileSomebodyHoldsIt)
{
    WriteGameFile("hum.wav", Wav(std::string(2205, 'h')));
    // Nobody else holds the sound, so it is let go as soon as it has started: the play is listed
    // but no longer running.
    m_manager->PlayNamed("hum.wav");
    ASSERT_EQ(GetPlays().size(), 1u);
    EXPECT_FALSE(GetPlays()[0].playing);

    ozu_Sound* hum = m_manager->Play("hum.wav", true);
    // Somebody holds it now, so playing by name neither stops it nor ends its repetition.
    m_manager->PlayNamed("hum.wav");
    EXPECT_TRUE(GetPlays()[1].playing);
    Run(200);
    EXPECT_TRUE(hum->IsPlaying()) << "it repeats itself as before";
    // This asks for no repetition, but the running play goes on unchanged. It takes effect after
    // Stop and Play, and the sound then ends within the next Run.
    EXPECT_EQ(m_manager->Play("hum.wav", false), hum);
    hum->Stop();
    hum->Play();
    Run(200);
    EXPECT_FALSE(hum->IsPlaying());
    hum->Play();

    // Play was called twice on the manager, so there are two holds to give back. After the second
    // the sound may be gone, which is why the machine's list is asked and not hum.
    m_manager->Unload("hum.wav");
    EXPECT_TRUE(hum->IsPlaying());
    m_manager->Unload("hum.wav");
    EXPECT_FALSE(GetPlays()[2].playing);
}

TEST_F(SoundTest, TheLevelHoldsForAllSoundsNowAndLater)
{
    const struct
    {
        u32 level;
        u32 kept;
        // Each step below 5 takes off 600, so level 1 is (1 - 5) * 600 = -2400. Level 0 breaks the
        // row and is silence. Higher values are kept as 5, and -1 as 0.
        i32 volume;
    } k_Cases[] = { { 0, 0, -10000 }, { 1, 1, -2400 }, { 2, 2, -1800 }, { 3, 3, -1200 }, { 4, 4, -600 }, { 5, 5, 0 },
        { 9, 5, 0 }, { static_cast<u32>(-1), 0, -10000 } };
    WriteGameFile("old.wav", Wav(std::string(22050, 'o')));
    WriteGameFile("new.wav", Wav(std::string(22050, 'n')));
    m_manager->Load("old.wav")->Play();
    for (const auto& c : k_Cases) {
        m_manager->SetVolumeLevel(c.level);
        EXPECT_EQ(m_manager->GetVolumeLevel(), c.kept);
        EXPECT_EQ(GetPlays().front().volume, c.volume);
        // The old sound is changed while it plays, and this one is loaded after the level was set.
        // Releasing it makes the next round load it anew.
        m_manager->Load("new.wav")->Play();
        EXPECT_EQ(GetPlays().back().volume, c.volume);
        m_manager->Release("new.wav");
    }
    m_manager->Release("old.wav");
}

// A file that is not there or cannot be read leaves a sound that everybody may play.
TEST_F(SoundTest, SoundsWithoutSamplesAreSilent)
{
    WriteGameFile("empty.wav", "");
    for (const char* name : { "missing.wav", "empty.wav" }) {
        ozu_Sound* sound = m_manager->Load(name);
        ASSERT_NE(sound, nullptr) << name;
        // No play reaches the machine, yet each call is allowed, so callers need no check for a
        // missing file. Only a name that is not a .wav, or no name, gives null.
        sound->Play();
        EXPECT_FALSE(sound->IsPlaying());
        sound->Stop();
        m_manager->PlayNamed(name);
        m_manager->SetVolumeLevel(3);
        m_manager->ReleaseSound(sound);
    }
    EXPECT_TRUE(GetPlays().empty());
    EXPECT_EQ(m_manager->Load("picture.bmp"), nullptr);
    EXPECT_EQ(m_manager->Load("noextension"), nullptr);
    EXPECT_EQ(m_manager->Load(nullptr), nullptr);
}

TEST_F(SoundTest, ASoundMayOutliveItsManager)
{
    WriteGameFile("hum.wav", Wav(std::string(22050, 'h')));
    ozu_ControlSounds sounds(nullptr);
    sounds.SetSound(ControlSound::Execute, "hum.wav");
    sounds.Play(ControlSound::Execute);
    // Ending the manager stops the sound but leaves the object alive. Playing it again must then
    // do nothing, so the list stays at one play.
    EndSound();
    EXPECT_FALSE(GetPlays()[0].playing);
    sounds.Play(ControlSound::Execute);
    EXPECT_EQ(GetPlays().size(), 1u);
    delete sounds.GetSound(ControlSound::Execute); // nobody else can any more
}

TEST_F(SoundTest, TheMachinesVolumeComesBack)
{
    plat::Sound& machine = m_machine.GetSound();
    const u32 before = machine.MasterVolume();
    // The left side comes first and the right second. Five steps of ten give 65535 * 5 / 10, cut
    // to 32767.
    m_manager->SetVolume(ozu_AudioVolume::PackVolume(ozu_AudioVolume::ScaleVolume(10, 5), 0x1234));
    EXPECT_EQ(m_manager->GetLeftVolume(), 32767u);
    EXPECT_EQ(m_manager->GetRightVolume(), 0x1234u);
    EXPECT_NE(machine.MasterVolume(), before);
    // The old master volume is put back when the manager is destroyed.
    EndSound();
    EXPECT_EQ(machine.MasterVolume(), before);
    EXPECT_EQ(ozu_AudioVolume::ScaleVolume(0, 5), 0u);
}

// ---- the disc -------------------------------------------------------------------------------------------------

// Three tracks, and a note of what the drive was asked to do.
class DiscMachine : public plat::HeadlessMachine
{
public:
    // The drive writes into the machine's own string, so the machine has to outlive the disc it
    // hands out.
    std::unique_ptr<plat::Disc> OpenDisc() override { return std::make_unique<Drive>(heard); }

    std::string heard;

private:
    struct Drive : plat::Disc
    {
        explicit Drive(std::string& out)
            : heard(out)
        { }
        u32 Tracks() const override { return 3; }
        // One digit for the track, which is enough for three tracks.
        bool Play(u32 track) override { return heard += static_cast<char>('0' + track), true; }
        void Pause() override { heard += 'p'; }
        void Resume() override { heard += 'r'; }
        void Stop() override { heard += 's'; }
        std::string& heard;
    };
};

TEST(CdAudio, PlaysTracksUntilItIsClosed)
{
    CreateShellHeap();
    auto machine = std::make_unique<DiscMachine>();
    // The machine is given away on the next line. The reference stays good until another machine
    // is installed, so the notes are compared before that.
    DiscMachine& drive = *machine;
    plat::Install(std::move(machine));
    {
        ozu_CdAudio disc;
        EXPECT_EQ(disc.PlayTrack(1), ozu_CdAudio::k_NoSuchTrack);
        EXPECT_EQ(disc.Play(), ozu_CdAudio::k_Refused);
        EXPECT_EQ(disc.Open(), 0);
        EXPECT_EQ(disc.PlayTrack(0), ozu_CdAudio::k_NoSuchTrack);
        EXPECT_EQ(disc.PlayTrack(4), ozu_CdAudio::k_NoSuchTrack);
        EXPECT_EQ(disc.PlayTrack(2), 0);
        disc.Pause();
        EXPECT_EQ(disc.GetStatus(), ozu_CdAudio::Status::Paused);
        disc.Play();
        disc.Stop();
        disc.Play();
        EXPECT_EQ(disc.GetStatus(), ozu_CdAudio::Status::Playing);
    }
    // Track 2, pause, resume, stop, track 2 again, and the stop from the destructor. Play resumes
    // after a pause but starts the track anew after a stop.
    EXPECT_EQ(drive.heard, "2prs2s");

    plat::Install(std::make_unique<plat::HeadlessMachine>());
    ozu_CdAudio none;
    EXPECT_EQ(none.Open(), ozu_CdAudio::k_NoDrive);
    EXPECT_EQ(none.GetStatus(), ozu_CdAudio::Status::Closed);
    plat::Install(nullptr);
    DestroyShellHeap();
}
