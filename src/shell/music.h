// What is heard behind the pages: music, of which one track plays at a time, and over it one voice. A track is the
// asset string that names it.
#pragma once

#include "core/base/types.h"

#include <string>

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

    void Speak(const std::string& sound); // in place of the voice before; empty: silence

private:
    const ShellData& m_data;
    ozu_Sound* m_sound = nullptr; // one use of the sound manager
    i32 m_track = k_NoTrack;
    ozu_Sound* m_voice = nullptr; // the same
};
