/*
 * Fills a control's sound slots from a named data block and keeps one use of a shared sound in a
 * filled slot. The sound manager turns names into sounds; a use goes back to it when its slot is
 * refilled or the control is destroyed. Without a manager, slots are set to empty and Play passes
 * over them.
 */
#include "media/audio/control_sounds.h"

#include "core/layout/layout.h"
#include "media/audio/sound.h"
#include "media/audio/sound_manager.h"
#include "media/devices.h"

#include <utility>

// Indexed by the values of ControlSound, so both must keep the same order: Engage is 2 and reads
// "engagesound".
static constexpr const char* k_Keys[k_ControlSounds]
    = { "activatesound", "deactivatesound", "engagesound", "disengagesound", "executesound", "tipsound" };

static void GiveBack(ozu_Sound* sound)
{
    ozu_SoundManager* manager = g_Devices.soundManager;
    if (sound != nullptr && manager != nullptr)
        manager->ReleaseSound(sound);
}

ozu_ControlSounds::ozu_ControlSounds(const char* block)
{
    InitFromLdl(block);
}

ozu_ControlSounds::~ozu_ControlSounds()
{
    for (ozu_Sound* sound : m_sounds)
        GiveBack(sound);
}

i32 ozu_ControlSounds::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;
    for (i32 i = 0; i < k_ControlSounds; ++i)
        SetSound(static_cast<ControlSound>(i), block->GetString(k_Keys[i]));
    return result::k_Ok;
}

const void* ozu_ControlSounds::SetSound(ControlSound which, const char* name)
{
    ozu_Sound*& sound = m_sounds[static_cast<std::size_t>(which)];
    ozu_Sound* next = nullptr;
    if (ozu_SoundManager* manager = g_Devices.soundManager; name != nullptr && manager != nullptr) {
        // Loaded before the old use is given back, so that setting the same sound again does not
        // leave it without a use in between.
        next = manager->Load(name);
        if (next == nullptr)
            return nullptr; // the old one stays
    }
    ozu_Sound* previous = std::exchange(sound, next);
    GiveBack(previous);
    return previous;
}

ozu_Sound* ozu_ControlSounds::GetSound(ControlSound which) const
{
    return m_sounds[static_cast<std::size_t>(which)];
}

void ozu_ControlSounds::Play(ControlSound which)
{
    if (ozu_Sound* sound = GetSound(which))
        sound->Play();
}
