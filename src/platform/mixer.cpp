#include "platform/mixer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <mutex>
#include <utility>

namespace plat {

namespace {

constexpr double k_Rate = 44100;
constexpr i32 k_Silence = -10000; // hundredths of a decibel
constexpr u32 k_FullVolume = 0xffff;

float GainOf(i32 hundredthsOfDecibel)
{
    if (hundredthsOfDecibel <= k_Silence)
        return 0;
    return std::pow(10.0f, static_cast<float>(std::min(hundredthsOfDecibel, 0)) / 2000);
}

// Something that can be heard. The mixer's lock guards all of it.
class Track
{
public:
    virtual ~Track() = default;
    virtual void Mix(std::span<float> sum) = 0; // adds itself
    virtual void Skip(double pairs) = 0;        // passes over what nobody hears

    bool playing = false;
    float gain = 1;
};

} // namespace

struct MixerState
{
    std::mutex mutex;
    std::vector<Track*> tracks;
    std::vector<float> sum;
    u32 masterVolume = k_FullVolume << 16 | k_FullVolume;
    const Clock* silent = nullptr;
    u32 lastMs = 0; // the silent clock, up to which all tracks have played

    // Every call comes through here, so that a silent output needs no thread: whoever looks finds the time passed.
    std::unique_lock<std::mutex> Enter()
    {
        std::unique_lock lock(mutex);
        if (silent) {
            const u32 now = silent->NowMs();
            const double pairs = (now - std::exchange(lastMs, now)) * k_Rate / 1000;
            for (Track* track : tracks) {
                if (track->playing)
                    track->Skip(pairs);
            }
        }
        return lock;
    }
};

namespace {

// A track's place in the mixer, from birth to death of its owner.
class Entry
{
public:
    Entry(std::shared_ptr<MixerState> state, Track& track)
        : m_state(std::move(state))
        , m_track(track)
    {
        const auto lock = Enter();
        m_state->tracks.push_back(&m_track);
    }
    ~Entry()
    {
        const auto lock = Enter();
        std::erase(m_state->tracks, &m_track);
    }
    Entry(const Entry&) = delete;
    Entry& operator=(const Entry&) = delete;

    std::unique_lock<std::mutex> Enter() const { return m_state->Enter(); }

private:
    const std::shared_ptr<MixerState> m_state;
    Track& m_track;
};

// Samples in memory, played at their own rate.
class SampleTrack final : public Track
{
public:
    explicit SampleTrack(const Samples& samples)
        : m_channels(samples.channels)
        , m_step(samples.rate / k_Rate)
    {
        const bool known = (samples.bits == 8 || samples.bits == 16) && (m_channels == 1 || m_channels == 2);
        if (!known || samples.rate == 0)
            return;
        m_length = samples.bytes.size() / (m_channels * samples.bits / 8);
        if (m_length == 0)
            return;
        m_samples.resize(m_length * m_channels);
        if (samples.bits == 16)
            std::memcpy(m_samples.data(), samples.bytes.data(), m_samples.size() * sizeof(i16));
        else
            std::transform(samples.bytes.begin(), samples.bytes.begin() + m_samples.size(), m_samples.begin(),
                [](u8 sample) { return static_cast<i16>((sample - 128) * 256); });
    }

    void Start(bool loop)
    {
        if (!playing)
            m_position = 0;
        m_loop = loop;
        playing = m_length > 0;
    }

    void Mix(std::span<float> sum) override
    {
        for (std::size_t i = 0; i < sum.size() && playing; i += 2) {
            sum[i] += gain * SampleNow(0);
            sum[i + 1] += gain * SampleNow(m_channels - 1);
            Skip(1);
        }
    }

    void Skip(double pairs) override
    {
        m_position += pairs * m_step;
        if (m_position < m_length)
            return;
        playing = m_loop;
        m_position = std::fmod(m_position, m_length);
    }

private:
    float SampleNow(u32 channel) const
    {
        const auto index = static_cast<std::size_t>(m_position);
        const std::size_t next = index + 1 < m_length ? index + 1 : m_loop ? 0 : index;
        const float here = m_samples[index * m_channels + channel], there = m_samples[next * m_channels + channel];
        return here + (there - here) * static_cast<float>(m_position - static_cast<double>(index));
    }

    const u32 m_channels;
    const double m_step; // samples for each one of the output
    std::vector<i16> m_samples;
    std::size_t m_length = 0; // samples of one channel
    double m_position = 0;
    bool m_loop = false;
};

class MixedVoice final : public Voice
{
public:
    MixedVoice(std::shared_ptr<MixerState> state, const Samples& samples)
        : m_track(samples)
        , m_entry(std::move(state), m_track)
    { }

    void Play(bool loop) override
    {
        const auto lock = m_entry.Enter();
        m_track.Start(loop);
    }
    void Stop() override
    {
        const auto lock = m_entry.Enter();
        m_track.playing = false;
    }
    bool IsPlaying() const override
    {
        const auto lock = m_entry.Enter();
        return m_track.playing;
    }
    void SetVolume(i32 hundredthsOfDecibel) override
    {
        const auto lock = m_entry.Enter();
        m_track.gain = GainOf(hundredthsOfDecibel);
    }

private:
    SampleTrack m_track;
    Entry m_entry;
};

// What has been written and not yet heard. It is silent while nothing waits.
class StreamTrack final : public Track
{
public:
    void Write(std::span<const i16> samples)
    {
        m_samples.erase(m_samples.begin(), m_samples.begin() + m_heard);
        m_heard = 0;
        m_samples.insert(m_samples.end(), samples.begin(), samples.end());
    }

    void Clear()
    {
        m_samples.clear();
        m_heard = 0;
        m_fraction = 0;
    }

    std::size_t Waiting() const { return m_samples.size() - m_heard; }

    void Mix(std::span<float> sum) override
    {
        const std::size_t count = std::min(sum.size(), Waiting());
        for (std::size_t i = 0; i < count; ++i)
            sum[i] += gain * m_samples[m_heard + i];
        m_heard += count;
    }

    void Skip(double pairs) override
    {
        pairs += m_fraction;
        m_fraction = pairs - std::floor(pairs);
        m_heard += std::min(2 * static_cast<std::size_t>(pairs), Waiting());
    }

private:
    std::vector<i16> m_samples;
    std::size_t m_heard = 0;
    double m_fraction = 0; // of a pair, left over by the last Skip
};

class MixedStream final : public SoundStream
{
public:
    explicit MixedStream(std::shared_ptr<MixerState> state)
        : m_entry(std::move(state), m_track)
    { }

    void Run() override
    {
        const auto lock = m_entry.Enter();
        m_track.playing = true;
    }
    void Halt() override
    {
        const auto lock = m_entry.Enter();
        m_track.playing = false;
    }
    void Write(std::span<const i16> samples) override
    {
        const auto lock = m_entry.Enter();
        m_track.Write(samples);
    }
    u32 Waiting() const override
    {
        const auto lock = m_entry.Enter();
        return static_cast<u32>(m_track.Waiting() / 2);
    }
    void Clear() override
    {
        const auto lock = m_entry.Enter();
        m_track.Clear();
    }
    void SetVolume(i32 hundredthsOfDecibel) override
    {
        const auto lock = m_entry.Enter();
        m_track.gain = GainOf(hundredthsOfDecibel);
    }

private:
    StreamTrack m_track;
    Entry m_entry;
};

} // namespace

Mixer::Mixer(const Clock* silent)
    : m_state(std::make_shared<MixerState>())
{
    if (silent)
        BeSilent(*silent);
}

void Mixer::BeSilent(const Clock& clock)
{
    const auto lock = m_state->Enter();
    m_state->silent = &clock;
    m_state->lastMs = clock.NowMs();
}

Mixer::~Mixer()
{
    const auto lock = m_state->Enter();
    m_state->silent = nullptr; // the clock may go before the last voice
}

void Mixer::Mix(std::span<i16> out)
{
    const auto lock = m_state->Enter();
    std::vector<float>& sum = m_state->sum;
    sum.assign(out.size(), 0);
    for (Track* track : m_state->tracks) {
        if (track->playing)
            track->Mix(sum);
    }

    const float volumes[] = { static_cast<float>(m_state->masterVolume & k_FullVolume) / k_FullVolume,
        static_cast<float>(m_state->masterVolume >> 16) / k_FullVolume };
    for (std::size_t i = 0; i < out.size(); ++i)
        out[i] = static_cast<i16>(std::clamp(sum[i] * volumes[i % 2], -32768.0f, 32767.0f));
}

std::unique_ptr<Voice> Mixer::MakeVoice(const Samples& samples)
{
    return std::make_unique<MixedVoice>(m_state, samples);
}

std::unique_ptr<SoundStream> Mixer::MakeStream()
{
    return std::make_unique<MixedStream>(m_state);
}

u32 Mixer::MasterVolume() const
{
    const auto lock = m_state->Enter();
    return m_state->masterVolume;
}

void Mixer::SetMasterVolume(u32 volume)
{
    const auto lock = m_state->Enter();
    m_state->masterVolume = volume;
}

} // namespace plat
