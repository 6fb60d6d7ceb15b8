#include "packer/texts.h"

#include "packer/layout_check.h"

#include <algorithm>

namespace fs = std::filesystem;

static std::string ToUpper(std::string text)
{
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::toupper(c); });
    return text;
}

static void AddArchived(const fs::path& file, GameFolder& game)
{
    const std::string name = ToUpper(file.stem()), type = ToUpper(file.extension());
    if (name.size() > k_PrjNameLength || type.size() < 2 || type.size() > k_PrjTypeLength)
        throw SampleError({ file, 0 }, "needs a name of at most eight characters and three behind the dot");
    game.AddArchived(name, type.substr(1), ReadText(file));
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
