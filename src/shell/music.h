// The music behind the pages. A track is the asset string that names it, and one plays at a time.
#pragma once

#include "core/base/types.h"

class ozu_Sound;
class ShellData;

class Music
{
public:
    static constexpr i32 k_NoTrack = -1;

    explicit Music(const ShellData& data)
        : m_data(data)
    { }

    i32 GetTrack() const { return m_track; }
    void PlayTrack(i32 index, bool start);
    void StopTrack();
    void ChangeTrack(i32 index, bool start = true); // stops the one before

private:
    const ShellData& m_data;
    ozu_Sound* m_sound = nullptr; // one use of the sound manager
    i32 m_track = k_NoTrack;
};
