/*
 * Finds the folder of the running test program and copies the packed game from there.
 */
#include "support/sample_game.h"

namespace fs = std::filesystem;

fs::path GetBuildFolder()
{
    // Linux links this path to the running program, so the current directory does not matter.
    static const fs::path k_Folder = fs::read_symlink("/proc/self/exe").parent_path();
    return k_Folder;
}

void CopySampleGame(const TempFolder& folder)
{
    fs::copy(GetBuildFolder() / "game", folder.GetPath(), fs::copy_options::recursive);
}
