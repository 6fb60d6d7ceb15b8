// Controls without sounds.
#include "media/audio/control_sounds.h"
#include "core/base/result.h"

ozu_ControlSounds::ozu_ControlSounds(const char*) { }
ozu_ControlSounds::~ozu_ControlSounds() = default;

// Reports success for whatever sound is asked for, so callers see no failure.
i32 ozu_ControlSounds::Play(ControlSound)
{
    return result::k_Ok;
}
