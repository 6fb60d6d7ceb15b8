#include "media/audio/sound_manager.h"

#include "media/audio/sound.h"
#include "media/resources/named_cache.h"

#include <algorithm>

ozu_SoundManager::ozu_SoundManager(u32)
    : m_cache(std::make_unique<ozu_SoundCache>())
{ }

// Whoever forgot to give a sound back holds a silent one.
ozu_SoundManager::~ozu_SoundManager()
{
    m_cache->ForEach([](ozu_Sound& sound) { sound.Unload(); });
}

ozu_Sound* ozu_SoundManager::Play(const char* name, bool looping)
{
    ozu_Sound* sound = m_cache->Load(name);
    if (sound != nullptr) {
        sound->SetLooping(looping);
        sound->SetVolumeLevel(m_volumeLevel);
    }
    return sound;
}

void ozu_SoundManager::Release(const char* name)
{
    m_cache->ReleaseByName(name);
}

void ozu_SoundManager::ReleaseSound(ozu_Sound* sound)
{
    m_cache->Release(sound);
}

void ozu_SoundManager::PlayNamed(const char* name)
{
    // Not by Play: whoever holds it already may have it repeat itself.
    if (ozu_Sound* sound = m_cache->Load(name)) {
        sound->SetVolumeLevel(m_volumeLevel);
        sound->Play();
        ReleaseSound(sound);
    }
}

i32 ozu_SoundManager::AddSearchPath(std::string_view folder)
{
    return ozu_SoundCache::AddSearchPath(folder);
}

void ozu_SoundManager::RemoveSearchPath(std::string_view folder)
{
    ozu_SoundCache::RemoveSearchPath(folder);
}

// The level comes from the player's options file, which may hold any number.
void ozu_SoundManager::SetVolumeLevel(u32 level)
{
    m_volumeLevel = static_cast<u32>(std::clamp(static_cast<i32>(level), 0, 5));
    m_cache->ForEach([this](ozu_Sound& sound) { sound.SetVolumeLevel(m_volumeLevel); });
}
