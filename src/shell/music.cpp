/*
 * Plays a music track and a voice over it through the UI's sound manager; a sound is stopped
 * before it is released, and without a manager nothing happens.
 */
#include "shell/music.h"

#include "media/audio/sound.h"
#include "media/audio/sound_manager.h"
#include "shell/shell_data.h"
#include "ui/ui.h"

void Music::PlayTrack(i32 index, bool start)
{
    const char* name = m_data.GetAssetString(index);
    ozu_SoundManager* sounds = g_pUI->GetSoundManager();
    // An empty name leaves the present track as it is; after the stop in ChangeTrack that means
    // silence.
    if (sounds == nullptr || *name == '\0')
        return;
    // Overwrites the pointer without releasing it, so a running track has to be stopped first.
    m_sound = sounds->Play(name, true);
    m_track = index;
    if (m_sound != nullptr && start)
        m_sound->Play();
}

void Music::StopTrack()
{
    ozu_SoundManager* sounds = g_pUI != nullptr ? g_pUI->GetSoundManager() : nullptr;
    if (m_track == k_NoTrack || sounds == nullptr)
        return;
    if (m_sound != nullptr) {
        m_sound->Stop();
        sounds->ReleaseSound(m_sound);
    }
    m_sound = nullptr;
    m_track = k_NoTrack;
}

void Music::ChangeTrack(i32 index, bool start)
{
    StopTrack();
    PlayTrack(index, start);
}

void Music::Speak(const std::string& sound)
{
    ozu_SoundManager* sounds = g_pUI != nullptr ? g_pUI->GetSoundManager() : nullptr;
    if (sounds == nullptr)
        return;
    if (m_voice != nullptr) {
        m_voice->Stop();
        sounds->ReleaseSound(m_voice);
    }
    m_voice = sound.empty() ? nullptr : sounds->Load(sound.c_str());
    if (m_voice != nullptr)
        m_voice->Play();
}
