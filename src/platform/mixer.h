// Mixes voices and the sound of films into one signal of 16 bits, 44100 Hz, left and right in turn.
#pragma once

#include <memory>
#include <span>

#include "platform/platform.h"

namespace plat {

struct MixerState;

class Mixer final : public Sound
{
public:
    // With a clock nobody hears anything, but voices play through in its time. Without one, Mix makes the time pass.
    explicit Mixer(const Clock* silent = nullptr);
    ~Mixer() override; // voices may outlive it; they are silent then

    void BeSilent(const Clock&); // from now on, as if made with a clock

    void Mix(std::span<i16> out); // the next piece of sound; called on any thread

    std::unique_ptr<Voice> MakeVoice(const Samples&) override;
    std::unique_ptr<SoundStream> MakeStream() override;
    u32 MasterVolume() const override;
    void SetMasterVolume(u32) override;

private:
    std::shared_ptr<MixerState> m_state;
};

} // namespace plat
