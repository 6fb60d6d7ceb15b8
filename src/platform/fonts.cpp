/*
 * Finds the installed font file for a face that game data names by its file name. A name from the
 * table is looked up as its Liberation counterpart first, and the name itself is searched for only
 * if that gives nothing. Each search goes through a fixed list of folders on the disk, and no
 * result is kept between calls.
 */
#include "platform/fonts.h"

#include <strings.h>

#include <cstdlib>
#include <filesystem>

namespace plat {

namespace fs = std::filesystem;

// Letters of both are equally wide, so texts break at the same places.
static constexpr struct
{
    const char* face;
    const char* twin;
} k_Twins[] = {
    { "arial.ttf", "LiberationSans-Regular.ttf" },
    { "arialbd.ttf", "LiberationSans-Bold.ttf" },
    { "ariali.ttf", "LiberationSans-Italic.ttf" },
    { "arialbi.ttf", "LiberationSans-BoldItalic.ttf" },
    { "arialn.ttf", "LiberationSansNarrow-Regular.ttf" },
    { "arialnb.ttf", "LiberationSansNarrow-Bold.ttf" },
    { "arialni.ttf", "LiberationSansNarrow-Italic.ttf" },
    { "arialnbi.ttf", "LiberationSansNarrow-BoldItalic.ttf" },
    { "micross.ttf", "LiberationSans-Regular.ttf" },
    { "times.ttf", "LiberationSerif-Regular.ttf" },
    { "timesbd.ttf", "LiberationSerif-Bold.ttf" },
    { "timesi.ttf", "LiberationSerif-Italic.ttf" },
    { "timesbi.ttf", "LiberationSerif-BoldItalic.ttf" },
    { "cour.ttf", "LiberationMono-Regular.ttf" },
    { "courbd.ttf", "LiberationMono-Bold.ttf" },
    { "couri.ttf", "LiberationMono-Italic.ttf" },
    { "courbi.ttf", "LiberationMono-BoldItalic.ttf" },
};

static std::string FindInstalled(const std::string& name)
{
    const char* home = std::getenv("HOME");
    const fs::path homeFolder = home ? home : "/nonexistent";
    const fs::path k_Folders[] = { "/usr/share/fonts/truetype/liberation", "/usr/share/fonts/truetype/liberation2",
        "/usr/share/fonts", "/usr/local/share/fonts", homeFolder / ".local/share/fonts", homeFolder / ".fonts" };

    // The first folder with a match wins, so the order of the list counts for more than the order
    // of paths.
    for (const fs::path& folder : k_Folders) {
        std::error_code error;
        if (fs::is_regular_file(folder / name, error))
            return folder / name;
        // The order of a folder is arbitrary: of several, the first by path.
        std::string first;
        const auto options = fs::directory_options::skip_permission_denied;
        // A missing folder sets the error, so the loop does not start and the next folder gets its
        // turn.
        for (fs::recursive_directory_iterator i(folder, options, error), end; !error && i != end; i.increment(error)) {
            const std::string path = i->path();
            if (strcasecmp(i->path().filename().c_str(), name.c_str()) == 0 && (first.empty() || path < first)
                && i->is_regular_file(error))
                first = path;
        }
        if (!first.empty())
            return first;
    }
    return {};
}

std::string FindFont(std::string_view face)
{
    const std::string name(face);
    // A separator could lead out of the folders, and an absolute name would replace the folder
    // when joined to it. The length 3 is needed because the literal holds a zero byte. Such a byte
    // in a name would end the comparisons early.
    if (name.empty() || name.find_first_of(std::string_view("/\\\0", 3)) != name.npos)
        return {};

    for (const auto& pair : k_Twins)
        if (strcasecmp(pair.face, name.c_str()) == 0)
            if (std::string twin = FindInstalled(pair.twin); !twin.empty())
                return twin;
    return FindInstalled(name);
}

} // namespace plat
