#pragma once

#include "platform/headless/journal.h"
#include "platform/mixer.h"

namespace plat {

// Nobody hears it, but it plays in the machine's time and remembers what it played.
class HeadlessSound : public Sound
{
public:
    struct Play
    {
        std::shared_ptr<const std::vector<u8>> samples;
        bool looped = false;
        i32 volume = 0;       // the last one that was set
        bool playing = false; // still
    };

    HeadlessSound(Journal& journal, const Clock& clock);

    std::unique_ptr<Voice> MakeVoice(const Samples&) override;
    std::unique_ptr<SoundStream> MakeStream() override { return m_mixer.MakeStream(); }
    u32 MasterVolume() const override { return m_mixer.MasterVolume(); }
    void SetMasterVolume(u32 volume) override { m_mixer.SetMasterVolume(volume); }

    std::vector<Play> GetPlays() const; // all so far, oldest first

private:
    class RememberedVoice;
    struct Memory
    {
        std::mutex mutex;
        std::vector<Play> plays;
        std::vector<const RememberedVoice*> voices; // of each play; null when it is over
    };

    Journal& m_journal;
    Mixer m_mixer;
    const std::shared_ptr<Memory> m_memory = std::make_shared<Memory>(); // voices may outlive the machine
};

} // namespace plat
