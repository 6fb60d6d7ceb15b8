// Reads whole files. Layout texts, pictures and sounds come through one of these.
#pragma once

#include "core/base/types.h"

class ozu_FileLoader
{
public:
    virtual ~ozu_FileLoader() = default;

    // The bytes of the file and, behind them, a NUL that size does not count; null and size 0 when it cannot be read.
    virtual u8* Load(const char* path, u32* size) = 0;
    virtual void Free(u8** data) = 0; // clears the pointer
};

// From the game's folder.
class ldl_DefaultLoader : public ozu_FileLoader
{
public:
    u8* Load(const char* path, u32* size) override;
    void Free(u8** data) override;
};
