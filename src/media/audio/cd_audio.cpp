/*
 * Plays tracks of an audio disc and keeps a status beside it. Open must find a drive and tracks
 * before a track can play; Close, which the destructor and Open also use, stops the disc and lets
 * it go.
 */
#include "media/audio/cd_audio.h"

#include <algorithm>

ozu_CdAudio::ozu_CdAudio() = default;

ozu_CdAudio::~ozu_CdAudio()
{
    Close();
}

i32 ozu_CdAudio::Open()
{
    Close();
    m_disc = plat::Current().OpenDisc();
    if (m_disc == nullptr)
        return k_NoDrive;

    m_trackCount = static_cast<i32>(m_disc->Tracks());
    m_status = Status::Stopped;
    if (m_trackCount > 0)
        return result::k_Ok;
    Close();
    return k_NoTracks;
}

void ozu_CdAudio::Close()
{
    Stop();
    m_disc.reset();
    m_status = Status::Closed;
    // With a count of -1 PlayTrack refuses every number, so it does not reach the missing disc.
    m_trackCount = m_currentTrack = -1;
}

i32 ozu_CdAudio::PlayTrack(i32 track)
{
    if (track < 1 || track > m_trackCount)
        return k_NoSuchTrack;
    if (!m_disc->Play(static_cast<u32>(track)))
        return k_Refused;
    m_currentTrack = track;
    m_status = Status::Playing;
    return result::k_Ok;
}

i32 ozu_CdAudio::Play()
{
    switch (m_status) {
    case Status::Closed: return k_Refused;
    case Status::Paused: return Resume();
    case Status::Playing: return result::k_Ok;
    // After Stop the last track starts again; before one was played, -1 becomes track 1.
    default: return PlayTrack(std::max(m_currentTrack, 1));
    }
}

i32 ozu_CdAudio::Pause()
{
    if (m_disc == nullptr)
        return k_Refused;
    if (m_status == Status::Playing) {
        m_disc->Pause();
        m_status = Status::Paused;
    }
    return result::k_Ok;
}

i32 ozu_CdAudio::Resume()
{
    if (m_disc == nullptr)
        return k_Refused;
    if (m_status == Status::Paused) {
        m_disc->Resume();
        m_status = Status::Playing;
    }
    return result::k_Ok;
}

i32 ozu_CdAudio::Stop()
{
    if (m_disc == nullptr)
        return k_Refused;
    m_disc->Stop();
    m_status = Status::Stopped;
    return result::k_Ok;
}

i32 ozu_CdAudio::SetVolume(u8 level)
{
    // The level is kept, not passed to the disc, and the result is the same for every level.
    m_volume = level;
    return k_NoVolume;
}
