/*
 * Mixes voices and streams into pairs of 16-bit samples at 44100 Hz and compares the results with
 * numbers worked out by hand. Most tests pull the sound themselves: Heard() asks the mixer for a
 * number of pairs, and that alone moves the voices on. The last test gives the mixer a clock
 * instead and never calls Mix(), so that positions follow from the time that has passed. Voices
 * and streams are made silent and sound only after Play() or Run().
 */
#include "platform/mixer.h"

#include <algorithm>
#include <cstring>

#include <gtest/gtest.h>

#include "platform/test_clock.h"

namespace {

using namespace plat;

std::vector<u8> Bytes(const std::vector<i16>& samples)
{
    std::vector<u8> bytes(samples.size() * sizeof(i16));
    std::memcpy(bytes.data(), samples.data(), bytes.size());
    return bytes;
}

// A pair is one left and one right sample, so the buffer is twice as long as the number asked for.
std::vector<i16> Heard(Mixer& mixer, std::size_t pairs)
{
    std::vector<i16> out(2 * pairs);
    mixer.Mix(out);
    return out;
}

TEST(Mixer, PlaysEveryKindOfSampleAtItsOwnRate)
{
    // Eight-bit samples are unsigned around 128: 192 becomes (192 - 128) * 256 = 16384. At half
    // the rate each sample lasts two pairs, and the pair between 16384 and -16384 is their mean,
    // 0. At double rate every second sample is left out, so 1000 and 3000 remain.
    const std::vector<u8> eight { 128 + 64, 128 - 64 };
    const auto sixteen = Bytes({ 1000, 2000, 3000, 4000 });
    const struct
    {
        const char* what;
        Samples samples;
        std::vector<i16> heard; // left and right, four times
    } k_Cases[] = {
        { "8 bits, one channel", { eight, 44100, 8, 1 }, { 16384, 16384, -16384, -16384, 0, 0, 0, 0 } },
        { "half the rate", { eight, 22050, 8, 1 }, { 16384, 16384, 0, 0, -16384, -16384, -16384, -16384 } },
        { "16 bits, two channels", { sixteen, 44100, 16, 2 }, { 1000, 2000, 3000, 4000, 0, 0, 0, 0 } },
        { "double rate", { sixteen, 88200, 16, 1 }, { 1000, 1000, 3000, 3000, 0, 0, 0, 0 } },
        { "nothing", { {}, 44100, 16, 1 }, { 0, 0, 0, 0, 0, 0, 0, 0 } },
        { "a kind nobody knows", { sixteen, 44100, 24, 1 }, { 0, 0, 0, 0, 0, 0, 0, 0 } },
    };
    for (const auto& c : k_Cases) {
        Mixer mixer;
        const auto voice = mixer.MakeVoice(c.samples);
        // Asking before Play() must not use up samples, or the next comparison would begin too
        // late.
        EXPECT_EQ(Heard(mixer, 1), (std::vector<i16> { 0, 0 })) << c.what << ": silent until it is played";
        voice->Play(false);
        EXPECT_EQ(Heard(mixer, 4), c.heard) << c.what;
        EXPECT_FALSE(voice->IsPlaying()) << c.what;
    }
}

TEST(Mixer, VoicesLoopStopAndBeginAgain)
{
    Mixer mixer;
    const auto bytes = Bytes({ 100, 200, 300 });
    const auto voice = mixer.MakeVoice({ bytes, 44100, 16, 1 });
    // One channel sounds the same on both sides, so looking at the left is enough.
    const auto left = [&](std::size_t pairs) {
        std::vector<i16> out;
        const auto heard = Heard(mixer, pairs);
        for (std::size_t i = 0; i < heard.size(); i += 2)
            out.push_back(heard[i]);
        return out;
    };
    voice->Play(true);
    EXPECT_EQ(left(4), (std::vector<i16> { 100, 200, 300, 100 }));
    voice->Play(true);
    EXPECT_EQ(left(1), (std::vector<i16> { 200 })) << "a playing voice goes on";
    voice->Stop();
    EXPECT_EQ(left(1), (std::vector<i16> { 0 }));
    // After Stop() the voice begins at its first sample again, not at 300, where it was halted.
    voice->Play(false);
    EXPECT_EQ(left(4), (std::vector<i16> { 100, 200, 300, 0 }));
}

TEST(Mixer, AddsVoicesUpWithTheirVolumesAndNeverWrapsRound)
{
    Mixer mixer;
    const auto bytes = Bytes(std::vector<i16>(1000, 20000));
    const auto one = mixer.MakeVoice({ bytes, 44100, 16, 1 });
    auto two = mixer.MakeVoice({ bytes, 44100, 16, 1 });
    one->Play(true);
    two->Play(true);
    // 20000 + 20000 = 40000 does not fit into 16 bits and is held at the largest value.
    EXPECT_EQ(Heard(mixer, 1)[0], 32767);
    one->SetVolume(-10000);
    EXPECT_EQ(Heard(mixer, 1)[0], 20000);
    one->SetVolume(-2000); // 20 dB: a tenth
    EXPECT_NEAR(Heard(mixer, 1)[0], 22000, 2);
    two.reset();
    EXPECT_NEAR(Heard(mixer, 1)[0], 2000, 2) << "a voice that is gone is silent";

    EXPECT_EQ(mixer.MasterVolume(), 0xffffffffu);
    // The low half of the number is the left volume, the high half the right. 0x8000 is half of
    // the left range, so 2000 becomes about 1000, and the right side is mute.
    mixer.SetMasterVolume(0x8000);
    EXPECT_NEAR(Heard(mixer, 1)[0], 1000, 2) << "left";
    EXPECT_EQ(Heard(mixer, 1)[1], 0) << "right";
}

TEST(Mixer, StreamsPlayWhatIsWrittenOnce)
{
    Mixer mixer;
    const auto stream = mixer.MakeStream();
    stream->Write(std::vector<i16> { 1, 2, 3, 4, 5, 6 });
    EXPECT_EQ(Heard(mixer, 1), (std::vector<i16> { 0, 0 })) << "made halted";
    stream->Run();
    EXPECT_EQ(Heard(mixer, 2), (std::vector<i16> { 1, 2, 3, 4 }));
    // Three pairs were written and two heard. Waiting() counts pairs, not samples.
    EXPECT_EQ(stream->Waiting(), 1u);
    stream->Write(std::vector<i16> { 7, 8 });
    EXPECT_EQ(Heard(mixer, 3), (std::vector<i16> { 5, 6, 7, 8, 0, 0 }));
    stream->Write(std::vector<i16> { 9, 9 });
    stream->Clear();
    EXPECT_EQ(Heard(mixer, 1), (std::vector<i16> { 0, 0 }));
}

TEST(Mixer, WithoutAnOutputVoicesStillPlayThroughInTime)
{
    auto clock = std::make_unique<TestClock>(0xffffffff - 50); // the counter wraps while the voices play
    auto mixer = std::make_unique<Mixer>(clock.get());
    const std::vector<u8> tenthOfASecond(2205, 128);
    const auto once = mixer->MakeVoice({ tenthOfASecond });
    const auto looped = mixer->MakeVoice({ tenthOfASecond });
    const auto stream = mixer->MakeStream();
    once->Play(false);
    looped->Play(true);
    stream->Write(std::vector<i16>(2 * 44100));
    stream->Run();
    // 2205 samples at the default rate last 100 ms: the voice still plays after 99 and is over
    // after 100.
    clock->now += 99;
    EXPECT_TRUE(once->IsPlaying());
    clock->now += 1;
    EXPECT_FALSE(once->IsPlaying());
    for (int i = 0; i < 400; ++i) { // no time is lost between two looks
        clock->now += 1;
        looped->IsPlaying();
    }
    // 99 + 1 + 400 = 500 ms have passed, which is half of the 44100 pairs.
    EXPECT_EQ(stream->Waiting(), 22050u);
    // Twenty days in one step: the loop has to find its place at once, and the stream has simply
    // run dry.
    clock->now += 20 * 24 * 60 * 60 * 1000;
    EXPECT_TRUE(looped->IsPlaying());
    EXPECT_EQ(stream->Waiting(), 0u);

    mixer.reset();
    clock.reset();
    looped->Stop(); // voices may outlive both
    EXPECT_FALSE(looped->IsPlaying());
}

} // namespace
