// How loud the program is as a whole. The machine's own volume comes back at the end.
#pragma once

#include "core/base/object.h"

class ozu_AudioVolume : public ozu_Base
{
public:
    ozu_AudioVolume()
        : m_startVolume(GetVolume())
    { }
    ~ozu_AudioVolume() override { SetVolume(m_startVolume); }

    // Left in the low 16 bits, right in the high ones.
    u32 GetVolume() const { return plat::Current().GetSound().MasterVolume(); }
    u32 GetLeftVolume() const { return GetVolume() & 0xFFFF; }
    u32 GetRightVolume() const { return GetVolume() >> 16; }
    void SetVolume(u32 volume) { plat::Current().GetSound().SetMasterVolume(volume); }

    static constexpr u32 PackVolume(u32 left, u32 right) { return right << 16 | (left & 0xFFFF); }
    static constexpr u32 ScaleVolume(i32 max, i32 value) // of a scale that begins at 0
    {
        return max < 1 ? 0 : static_cast<u32>(i64 { value } * 65535 / max);
    }

private:
    const u32 m_startVolume;
};
