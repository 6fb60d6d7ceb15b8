// The file reader of the program: the resource cache over loose files, the project archive and the listed folders.
#pragma once

#include "media/resources/file_formats.h"

#include <string>
#include <vector>

class ShellResourceCache : public ozu_FileFormats
{
public:
    ShellResourceCache(const char* archive, const char* typeConfiguration);
    ~ShellResourceCache() override;

    u8* Load(const char* path, u32* size) override;
    void Free(u8** data) override;

private:
    // Files that the cache could mistake for others are read for their caller alone and kept here.
    struct Loaded
    {
        const u8* data = nullptr;
        std::string name, type;
        std::vector<u8> own;
    };
    static Loaded Read(std::string name, std::string type, u32* size); // no data: there is no such file

    std::vector<Loaded> m_loaded;
};
