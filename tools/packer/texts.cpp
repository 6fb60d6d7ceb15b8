#include "packer/texts.h"

#include "media/resources/project_archive_format.h"
#include "packer/layout_check.h"

namespace fs = std::filesystem;

static void AddArchived(const fs::path& file, GameFolder& game)
{
    const std::string name = file.stem(), type = file.extension();
    CheckName({ file, 0 }, name);
    if (type.size() < 2 || type.size() > k_PrjTypeLength + 1)
        throw SampleError({ file, 0 }, "needs one to four letters behind the dot");
    game.AddArchived(name, type.substr(1), ReadLetters(file));
}

void PackTexts(const fs::path& sample, GameFolder& game)
{
    LayoutCheck(sample / "layout", game.GetMediaNames()).Read("KX3SHELL.LDL");
    for (const char* folder : { "layout", "texts" }) {
        for (const fs::path& file : ListFiles(sample / folder))
            AddArchived(file, game);
    }
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sample / "loose")) {
        if (entry.is_regular_file())
            game.AddFile(fs::relative(entry, sample / "loose"), ReadText(entry));
    }
}
