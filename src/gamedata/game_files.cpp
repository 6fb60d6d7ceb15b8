#include "gamedata/game_files.h"

#include "core/base/text.h"
#include "media/resources/shell_resource_cache.h"
#include "platform/platform.h"

#include <algorithm>

GameResource::GameResource(ShellResourceCache* reader, std::string_view name, std::string_view type)
    : m_reader(reader)
    , m_name(name)
    , m_type(type)
{
    if (reader != nullptr)
        m_data = reader->GetData(m_name.c_str(), m_type.c_str(), &m_size);
}

GameResource::~GameResource()
{
    if (m_data != nullptr)
        m_reader->Release(m_name.c_str(), m_type.c_str());
}

bool IsPlainFileName(std::string_view name)
{
    const auto leadsAway
        = [](char c) { return c == '\\' || c == '/' || c == ':' || static_cast<unsigned char>(c) < ' '; };
    return !name.empty() && name != "." && name != ".." && std::ranges::none_of(name, leadsAway);
}

std::string FormatFileNumber(u32 number)
{
    return FormatText("%08X", number);
}

bool SaveGameFile(std::string_view path, std::span<const u8> bytes)
{
    plat::Files& files = plat::Current().GetFiles();
    const bool isNew = !files.Exists(path);
    if (!files.Replace(path, bytes))
        return false;
    if (isNew)
        RegisterFileForUninstall(path);
    return true;
}

i32 RegisterFileForUninstall(std::string_view)
{
    return 0;
}
