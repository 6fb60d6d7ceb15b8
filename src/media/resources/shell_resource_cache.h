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

    // The bytes of NAME.TYPE, with a NUL behind them that size does not count; null and size 0 when there is no such
    // file. Valid until Release; the next GetData reads the file anew.
    const u8* GetData(const char* name, const char* type, u32* size);
    void Release(const char* name, const char* type);

private:
    // What Load has given out, and the files that the cache could mistake for others: those are read for their caller
    // alone and kept here.
    struct Loaded
    {
        const u8* data = nullptr;
        std::string name, type;
        std::vector<u8> own;
    };
    static Loaded Read(const std::string& name, const std::string& type, u32* size); // no data: there is no such file
    static void GiveBack(const Loaded& loaded);

    std::vector<Loaded> m_loaded; // by Load
    std::vector<Loaded> m_own;    // by GetData
};
