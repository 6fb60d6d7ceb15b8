/*
 * Ties a file name to a format that can read it and to a voice that plays it. SetFileName picks
 * the format, Load turns its samples into a voice, and the playing methods do nothing while there
 * is no voice.
 */
#include "media/audio/sound.h"

#include "media/devices.h"
#include "media/resources/file_formats.h"

#include <algorithm>

ozu_Sound::ozu_Sound(i32* result, const char* name)
{
    *result = SetFileName(name);
}

ozu_Sound::~ozu_Sound() = default;

i32 ozu_Sound::SetFileName(const char* name)
{
    Unload();
    m_format.reset();
    m_fileName = name != nullptr ? name : "";
    if (name == nullptr)
        return result::k_Missing;

    std::unique_ptr<ozu_FileFormat> format = g_Devices.fileFormats->CreateFileFormat(name);
    // The cast does not take ownership. If the format is not one for sounds, the local pointer
    // still deletes it; otherwise release() below leaves m_format as the single owner.
    m_format.reset(dynamic_cast<ozu_SoundFormat*>(format.get()));
    if (m_format == nullptr)
        return result::k_NoMemory;
    format.release();
    return result::k_Ok;
}

i32 ozu_Sound::Load()
{
    if (m_format == nullptr)
        return result::k_Missing;

    std::span<const u8> samples;
    if (m_voice == nullptr && m_format->Load(m_fileName.c_str(), &samples) == result::k_Ok && !samples.empty())
        m_voice = plat::Current().GetSound().MakeVoice({ samples });
    // Free comes after MakeVoice because the samples are a view of memory that the format holds.
    m_format->Free();
    return result::k_Ok;
}

void ozu_Sound::Unload()
{
    m_voice.reset();
}

void ozu_Sound::Play()
{
    if (m_voice != nullptr)
        m_voice->Play(m_looping);
}

void ozu_Sound::Stop()
{
    if (m_voice != nullptr)
        m_voice->Stop();
}

bool ozu_Sound::IsPlaying() const
{
    return m_voice != nullptr && m_voice->IsPlaying();
}

void ozu_Sound::SetVolumeLevel(u32 level)
{
    // The level is not stored: one set before Load has made a voice is lost.
    if (m_voice != nullptr)
        m_voice->SetVolume(VolumeToDb(static_cast<i32>(level)));
}

i32 ozu_Sound::VolumeToDb(i32 level)
{
    // Full is 0 and each step down takes 6 dB: level 3 gives 600 * (3 - 5) = -1200. Levels above 5
    // count as 5.
    return level <= 0 ? -10000 : 600 * (std::min(level, 5) - 5);
}
