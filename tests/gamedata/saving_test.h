// For what is written into the folder of its type.
#pragma once

#include "gamedata/game_files.h"
#include "media/resources/shell_resource_cache.h"
#include "support/machine_test.h"

#include <filesystem>
#include <optional>

// Gives vehicles, pilots and texts a folder each, so that tests can look into one folder or take
// it away.
class SavingTest : public MachineTest
{
protected:
    static constexpr char k_Vehicles[] = "cars";
    static constexpr char k_Pilots[] = "chars";
    static constexpr char k_Texts[] = "texts";

    SavingTest()
    {
        WriteGameFile("OUTPUTFP.TXT", "VAR = cars\\\nCHR = chars\\\nTXT = texts\\\n");
        WriteGameFile("where", "VAR=cars\nCHR=chars\nTXT=texts\n");
        // An empty file in each makes the folders exist.
        for (const std::string folder : { k_Vehicles, k_Pilots, k_Texts })
            WriteGameFile(folder + "\\keep", "");
        m_reader.emplace("", "");
        m_files.emplace();
    }

    // Nothing can be written there any more.
    void RemoveFolder(const char* folder) { std::filesystem::remove_all(m_gameFolder.GetPath() / folder); }

    // Both are optional because plain members would be constructed before the constructor's body
    // has written the folder settings.
    std::optional<ShellResourceCache> m_reader;
    std::optional<GameFiles> m_files;
};
