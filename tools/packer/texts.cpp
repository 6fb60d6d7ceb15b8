/*
 * Checks the layout, then archives layout files and texts and copies the loose files. Both checks
 * start from KX3SHELL.LDL and run before PackTexts adds anything; the first is given the media
 * names that the game folder has by then, the second looks for the blocks that the shell's name
 * lists call for.
 */
#include "packer/texts.h"

#include "core/layout/parser.h"
#include "media/resources/project_archive_format.h"
#include "packer/layout_check.h"
#include "platform/headless/headless_machine.h"
#include "shell/layout_names.h"

namespace fs = std::filesystem;

static void AddArchived(const fs::path& file, GameFolder& game)
{
    const std::string name = file.stem(), type = file.extension();
    CheckName({ file, 0 }, name);
    // The type still has its dot here, so the limits are one more than its letters.
    if (type.size() < 2 || type.size() > k_PrjTypeLength + 1)
        throw SampleError({ file, 0 }, "needs one to four letters behind the dot");
    game.AddArchived(name, type.substr(1), ReadLetters(file));
}

// The shell leaves out what it finds no block for.
static void CheckBlocks(const fs::path& layout)
{
    plat::Install(std::make_unique<plat::HeadlessMachine>(plat::HeadlessMachine::Options { .root = layout }));
    const ldl_Parser parser("KX3SHELL.LDL", nullptr, true);
    const auto check = [&](const auto& names) {
        for (const std::string_view name : names) {
            // "A.B" is reported only when "A" exists, so that a missing parent doesn't bring a
            // warning for its children too. A name without a dot is its own parent.
            const std::string_view parent = name.substr(0, name.rfind('.'));
            if (!name.empty() && parser.FindDataBlock(name) == nullptr
                && (parent == name || parser.FindDataBlock(parent) != nullptr))
                Warn({ layout, 0 }, "has no block \"" + std::string(name) + "\": the shell shows nothing in its place");
        }
    };
    check(g_WindowNames);
    check(g_ControlPaths);
    check(g_ListItemNames);
}

void PackTexts(const fs::path& sample, GameFolder& game)
{
    LayoutCheck(sample / "layout", game.GetMediaNames()).Read("KX3SHELL.LDL");
    CheckBlocks(sample / "layout");
    for (const char* folder : { "layout", "texts" }) {
        for (const fs::path& file : ListFiles(sample / folder))
            AddArchived(file, game);
    }
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sample / "loose")) {
        if (entry.is_regular_file())
            game.AddFile(fs::relative(entry, sample / "loose"), ReadText(entry));
    }
}
