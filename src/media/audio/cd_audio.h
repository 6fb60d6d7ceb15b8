// Music from a disc in the machine's drive.
#pragma once

#include "core/base/object.h"

#include <memory>

class ozu_CdAudio : public ozu_Base
{
public:
    static constexpr i32 k_NoDrive = 1;
    static constexpr i32 k_NoTracks = 7;
    static constexpr i32 k_NoSuchTrack = 8;
    static constexpr i32 k_NoVolume = 9; // the drive's own loudness cannot be changed
    static constexpr i32 k_Refused = 10;

    enum class Status { Closed = -1, Paused = 1, Playing = 2, Stopped = 3 };

    ozu_CdAudio();
    ~ozu_CdAudio() override; // stops the music

    i32 Open();
    void Close();
    i32 PlayTrack(i32 track); // and all that follow it; counted from 1
    i32 Play();               // goes on after Pause, else from the track that was last started
    i32 Pause();
    i32 Resume();
    i32 Stop();
    i32 SetVolume(u8 level);
    u8 GetVolume() const { return m_volume; }
    Status GetStatus() const { return m_status; }

private:
    std::unique_ptr<plat::Disc> m_disc;
    Status m_status = Status::Closed;
    i32 m_trackCount = -1;
    i32 m_currentTrack = -1;
    u8 m_volume = 255;
};
