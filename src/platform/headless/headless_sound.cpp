/*
 * Wraps each voice of the mixer in one that records its plays, while the mixer does the playing.
 * The records lie in a Memory which the sound shares with its voices, so a voice can still end its
 * play there when the sound is gone. Its two lists run in step: voices[i] is the voice behind
 * plays[i], or null once that play is over.
 */
#include "platform/headless/headless_sound.h"

#include <algorithm>

namespace plat {

class HeadlessSound::RememberedVoice : public Voice
{
public:
    RememberedVoice(
        Journal& journal, std::shared_ptr<Memory> memory, const Samples& samples, std::unique_ptr<Voice> voice)
        : m_journal(journal)
        , m_memory(std::move(memory))
        , m_samples(std::make_shared<std::vector<u8>>(samples.bytes.begin(), samples.bytes.end()))
        , m_voice(std::move(voice))
    { }
    ~RememberedVoice() override { EndPlay(); }

    void Play(bool loop) override
    {
        // Must be asked before Play, or the answer would be about the new play. A voice that still
        // sounds keeps its entry and gets no second one.
        const bool goesOn = m_voice->IsPlaying();
        m_voice->Play(loop);
        if (goesOn)
            return;
        // A play that ran out by itself still has this voice in the list. Without this, FindPlay
        // would find the old entry and not the new one.
        EndPlay();
        m_journal.Note("sound of %zu bytes%s", m_samples->size(), loop ? " looped" : "");
        std::lock_guard lock(m_memory->mutex);
        m_memory->plays.push_back({ m_samples, loop, m_volume, false });
        m_memory->voices.push_back(this);
    }

    void Stop() override
    {
        m_voice->Stop();
        EndPlay();
    }

    bool IsPlaying() const override { return m_voice->IsPlaying(); }

    void SetVolume(i32 volume) override
    {
        m_voice->SetVolume(volume);
        m_volume = volume;
        std::lock_guard lock(m_memory->mutex);
        if (const auto play = FindPlay(); play < m_memory->plays.size())
            m_memory->plays[play].volume = volume;
    }

private:
    // Gives the size of the list if this voice has no entry: with voices { null, this, null } the
    // result is 1, after EndPlay it is 3, which SetVolume's comparison turns away.
    std::size_t FindPlay() const
    {
        return static_cast<std::size_t>(std::ranges::find(m_memory->voices, this) - m_memory->voices.begin());
    }

    void EndPlay()
    {
        std::lock_guard lock(m_memory->mutex);
        // Set to null and not erased, so that the indexes of both lists stay in step. As GetPlays
        // holds the same lock, it can't ask a voice whose destructor has passed this point.
        std::ranges::replace(m_memory->voices, this, nullptr);
    }

    Journal& m_journal;
    const std::shared_ptr<Memory> m_memory;
    const std::shared_ptr<const std::vector<u8>> m_samples;
    const std::unique_ptr<Voice> m_voice;
    i32 m_volume = 0;
};

HeadlessSound::HeadlessSound(Journal& journal, const Clock& clock)
    : m_journal(journal)
    , m_mixer(&clock)
{ }

std::unique_ptr<Voice> HeadlessSound::MakeVoice(const Samples& samples)
{
    return std::make_unique<RememberedVoice>(m_journal, m_memory, samples, m_mixer.MakeVoice(samples));
}

std::vector<HeadlessSound::Play> HeadlessSound::GetPlays() const
{
    std::lock_guard lock(m_memory->mutex);
    auto plays = m_memory->plays;
    // Worked out in the copy at each call; the stored flag stays false.
    for (std::size_t i = 0; i < plays.size(); i++)
        plays[i].playing = m_memory->voices[i] && m_memory->voices[i]->IsPlaying();
    return plays;
}

} // namespace plat
