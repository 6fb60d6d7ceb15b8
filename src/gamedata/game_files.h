// The game's files as the data model reads and writes them.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string>
#include <string_view>

class ShellResourceCache;

// What the reader finds as NAME.TYPE, for as long as this lives.
class GameResource
{
public:
    GameResource(ShellResourceCache* reader, std::string_view name, std::string_view type);
    ~GameResource();
    GameResource(const GameResource&) = delete;
    GameResource& operator=(const GameResource&) = delete;

    explicit operator bool() const { return m_data != nullptr; }
    std::span<const u8> GetBytes() const { return { m_data, m_size }; }

private:
    ShellResourceCache* m_reader;
    std::string m_name, m_type;
    const u8* m_data = nullptr;
    u32 m_size = 0;
};

// Names in files and indexes come from outside. One that would lead out of its folder is refused.
bool IsPlainFileName(std::string_view name);

// Vehicles, pilots and chassis name their files by a number: 26 is 0000001A.
std::string FormatFileNumber(u32 number);

// The old file or the new one, never half. A file that was not there before is registered for uninstall.
bool SaveGameFile(std::string_view path, std::span<const u8> bytes);

// 0: there is no log of installed files here.
i32 RegisterFileForUninstall(std::string_view path);
