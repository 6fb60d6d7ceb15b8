/*
 * Turns the configuration text into a ShellConfig by taking one known keyword after another until
 * none is left. What the text does not name keeps its default, and the "has" fields tell a value
 * that was given from a default.
 */
#include "shell/shell_config.h"

#include "core/base/text.h"
#include "gamedata/keywords.h"

#include <cstdio>
#include <string>

namespace {

// Starts at 1, because 0 from NextKeyword ends the loop in ParseShellConfig.
enum : i32 { k_Exclusive = 1, k_MissionCheat, k_Hush, k_True, k_False, k_Aspect, k_PlayTitleMovie };

constexpr KeywordEntry k_ShellConfigKeywords[] = {
    { "exclusive", k_Exclusive },
    { "mission_cheat", k_MissionCheat },
    { "hush", k_Hush },
    { "true", k_True },
    { "false", k_False },
    { "aspect", k_Aspect },
    { "playtitlemovie", k_PlayTitleMovie },
};

} // namespace

// Takes "800x600" when it is a size that the screen can have.
static bool ReadAspect(std::string_view text, ShellConfig* config)
{
    constexpr std::size_t k_Longest = 32;
    i32 width = 0, height = 0;
    // sscanf needs a terminated string, which a view does not promise; the limit keeps the copy
    // short.
    const std::string word(SkipBlanks(text).substr(0, k_Longest));
    // The skipped x is not counted, so "800x600" gives 2, while "800 600" stops after 800, gives 1
    // and is refused.
    const bool fits = std::sscanf(word.c_str(), "%d%*[xX]%d", &width, &height) == 2 && width >= 320 && width <= 8192
        && height >= 200 && height <= 8192;
    if (fits) {
        config->width = static_cast<u32>(width);
        config->height = static_cast<u32>(height);
    }
    return fits;
}

ShellConfig ParseShellConfig(std::string_view text)
{
    ShellConfig config;
    // A value is the next word of the table, whatever it is. One that stands there as a value does nothing else.
    const auto next = [&] { return NextKeyword(k_ShellConfigKeywords, text); };
    while (const i32 keyword = next()) {
        switch (keyword) {
        case k_Exclusive:
            config.exclusive = next() == k_True;
            config.hasExclusive = true;
            break;
        case k_MissionCheat: config.missionCheat = next() == k_True; break;
        case k_Hush: config.hush = next() == k_True; break;
        case k_PlayTitleMovie:
            // Only "false" turns the film off, whereas the other switches need "true" to go on.
            config.playTitleMovie = next() != k_False;
            config.hasPlayTitleMovie = true;
            break;
        // A later size that is refused leaves an earlier good one in force.
        case k_Aspect: config.hasAspect = ReadAspect(text, &config) || config.hasAspect; break;
        default: break;
        }
    }
    return config;
}
