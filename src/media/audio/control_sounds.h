// The six sounds of a control.
#pragma once

#include "core/base/types.h"

#include <array>

class ozu_Sound;

enum class ControlSound { Activate, Deactivate, Engage, Disengage, Execute, Tip };
inline constexpr i32 k_ControlSounds = 6;

class ozu_ControlSounds
{
public:
    explicit ozu_ControlSounds(const char* block); // null: no sounds
    ozu_ControlSounds(const ozu_ControlSounds&) = delete;
    ozu_ControlSounds& operator=(const ozu_ControlSounds&) = delete;
    virtual ~ozu_ControlSounds();

    i32 InitFromLdl(const char* block);
    const void* SetSound(ControlSound which, const char* name); // returns the previous sound, only to compare
    ozu_Sound* GetSound(ControlSound which) const;
    void Play(ControlSound which); // starts and forgets

private:
    std::array<ozu_Sound*, k_ControlSounds> m_sounds {}; // each is one use of the sound manager
};
