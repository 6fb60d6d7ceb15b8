// A short sound: 8-bit mono samples at 22050 Hz.
#pragma once

#include "core/base/object.h"

#include <memory>
#include <string>

class ozu_SoundFormat;

class ozu_Sound : public ozu_Base
{
public:
    ozu_Sound(i32* result, const char* name);
    ~ozu_Sound() override;

    const char* GetPath() const { return m_fileName.c_str(); }
    i32 SetFileName(const char* name);
    i32 LoadResource() { return Load(); }

    virtual i32 Load();    // a file that cannot be read gives a silent sound
    virtual void Unload(); // stops it; whoever still holds it holds a silent sound
    virtual void Play();   // a playing sound goes on
    virtual void Stop();
    bool IsPlaying() const;
    void SetLooping(bool looping) { m_looping = looping; }
    void SetVolumeLevel(u32 level);   // 0 silent to 5 full
    static i32 VolumeToDb(i32 level); // hundredths of a decibel

private:
    std::string m_fileName;
    std::unique_ptr<ozu_SoundFormat> m_format;
    std::unique_ptr<plat::Voice> m_voice; // null: silent
    bool m_looping = false;
};
