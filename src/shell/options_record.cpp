/*
 * Reads and writes the OPTIONS file that holds the game's settings, with one table tying the plain
 * number keys to their fields. Reading lays the file's values over what the caller passes in and
 * remembers the result. Saving reads the file again under a lock, puts in only what differs from
 * the remembered values, and writes the whole text anew.
 */
#include "shell/options_record.h"

#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/keywords.h"
#include "gamedata/text_values.h"
#include "kx3shell.h"
#include "media/display/display_devices.h"

#include <algorithm>
#include <iterator>

namespace {

// In the order of the file.
constexpr struct
{
    const char* name;
    // Defaults, reading, writing and merging all run over this table, so a further number needs
    // only a row here.
    i32 LaunchBlock::*field;
} k_Numbers[] = {
    { "Particles", &LaunchBlock::particles },
    { "Shadows", &LaunchBlock::shadows },
    { "SpecularLighting", &LaunchBlock::specularLighting },
    { "DetailTexture", &LaunchBlock::detailTexture },
    { "ClippingPlane", &LaunchBlock::clippingPlane },
    { "TrilinearFiltering", &LaunchBlock::trilinearFiltering },
    { "ColorDepth", &LaunchBlock::colorDepth },
    { "Music", &LaunchBlock::music },
    { "VoiceOver", &LaunchBlock::voiceOver },
    { "SoundEffects", &LaunchBlock::soundEffects },
    { "ShellVolume", &LaunchBlock::shellVolume },
    { "SoundQuality", &LaunchBlock::soundQuality },
};

enum : i32 { k_Options = keyword::k_Open + 1, k_VideoCard, k_Resolution, k_FirstNumber };

constexpr auto k_OptionKeywords = [] {
    std::array<KeywordEntry, std::size(k_Numbers) + 5> table { {
        { "}", keyword::k_Close },
        { "{", keyword::k_Open },
        { "OPTIONS", k_Options },
        { "DefaultVideoCard", k_VideoCard },
        { "ScreenResolutionWH", k_Resolution },
    } };
    // The first five places are taken above: Shadows, row 1, gets place 6 and the keyword
    // k_FirstNumber + 1.
    for (std::size_t i = 0; i < std::size(k_Numbers); ++i)
        table[i + 5] = { k_Numbers[i].name, k_FirstNumber + static_cast<i32>(i) };
    return table;
}();

} // namespace

static constexpr char k_Name[] = "OPTIONS";
static constexpr char k_Type[] = "CFG";

// ---- reading --------------------------------------------------------------------------------------------------------

void OptionsRecord::SetDefaults(LaunchBlock* options)
{
    for (const auto& number : k_Numbers)
        options->*number.field = 0;
    options->nVideoCard = g_DisplayDeviceTable.empty() ? 0 : static_cast<i32>(g_DisplayDeviceTable.front().index);
    SetField(options->videoCard, "");
    options->displayWidth = options->displayHeight = 0;
    options->colorDepth = 16;
    options->clippingPlane = -1;
    options->shellVolume = 5;
}

i32 OptionsRecord::ReadFile(LaunchBlock* options)
{
    const auto text = plat::Current().GetFiles().ReadText(m_files.GetPath(k_Name, k_Type));
    if (text)
        Parse(*text, options);
    // Remembered even when the file could not be read; then it is what the caller passed in.
    m_known = *options;
    return text && !text->empty() ? result::k_Ok : k_Unreadable;
}

static void SetVideoCard(const DisplayDevice& device, LaunchBlock* options)
{
    SetField(options->videoCard, device.description);
    options->nVideoCard = static_cast<i32>(device.index);
}

// A card that is gone is replaced by the second one: the first is the desktop's own.
static void ReadVideoCard(std::string_view& cursor, LaunchBlock* options)
{
    const std::string name = ReadTextValue(cursor, sizeof options->videoCard);
    SetField(options->videoCard, name);

    const DisplayDeviceTable& devices = g_DisplayDeviceTable;
    // An empty name matches no card and so leads to the replacement, too. With a single card,
    // min(1, 0) picks that one; with none, the name stays and the number is left alone.
    const auto found = std::ranges::find_if(
        devices, [&](const DisplayDevice& device) { return !name.empty() && EqualsNoCase(device.description, name); });
    if (found != devices.end())
        options->nVideoCard = static_cast<i32>(found->index);
    else if (!devices.empty())
        SetVideoCard(devices[std::min<std::size_t>(1, devices.size() - 1)], options);
}

void OptionsRecord::Parse(std::string_view text, LaunchBlock* options)
{
    const auto next = [&] { return NextInBlock(k_OptionKeywords, text); };
    // Text before OPTIONS is skipped; without that word the options stay as they were.
    for (i32 keyword = next(); keyword != k_Options; keyword = next()) {
        if (keyword == keyword::k_End)
            return;
    }
    next(); // the opening brace

    while (const i32 keyword = next()) {
        if (keyword >= k_FirstNumber) {
            ReadInt(text, &(options->*k_Numbers[keyword - k_FirstNumber].field));
        } else if (keyword == k_VideoCard) {
            ReadVideoCard(text, options);
        } else if (keyword == k_Resolution) {
            if (ReadInt(text, &options->displayWidth))
                ReadInt(text, &options->displayHeight);
        }
    }
}

// ---- writing --------------------------------------------------------------------------------------------------------

std::string OptionsRecord::Write(const LaunchBlock& options)
{
    std::string text = "OPTIONS {\n";
    for (const auto& number : k_Numbers)
        text += FormatText("%s\t%d\n", number.name, options.*number.field);
    text += "DefaultVideoCard\t\"" + GetField(options.videoCard) + "\"\n";
    text += FormatText("ScreenResolutionWH\t%d\t%d\n", options.displayWidth, options.displayHeight);
    return text + "}\n";
}

// What the player has changed, and the rest as the file has it.
static void Merge(const LaunchBlock& before, const LaunchBlock& options, LaunchBlock* file)
{
    // If Music was 1 when read, is still 1 here and the file now has 0, the 0 stays; if the player
    // has set it to 2, the file gets 2.
    for (const auto& number : k_Numbers) {
        if (options.*number.field != before.*number.field)
            file->*number.field = options.*number.field;
    }
    if (GetField(options.videoCard) != GetField(before.videoCard))
        SetField(file->videoCard, GetField(options.videoCard));
    // Taken as a pair, so that a new width is not joined to the file's old height.
    if (options.displayWidth != before.displayWidth || options.displayHeight != before.displayHeight) {
        file->displayWidth = options.displayWidth;
        file->displayHeight = options.displayHeight;
    }
}

i32 OptionsRecord::Save(const LaunchBlock& options)
{
    // Held until the file is written, so reading and writing are one step for others that take
    // this lock.
    const auto lock = plat::Current().GetFiles().Lock();
    // Copied because ReadFile overwrites m_known.
    const LaunchBlock before = m_known;
    // Keys that the file lacks keep the present values.
    LaunchBlock file = options;
    ReadFile(&file);
    Merge(before, options, &file);
    const bool isSaved = m_files.Save(k_Name, k_Type, AsBytes(Write(file)));
    // Not the merged values: a 0 that came from the file would differ from the player's 1 at the
    // next save and be overwritten. After a failure the changes still count as unsaved.
    m_known = isSaved ? options : before;
    return isSaved ? result::k_Ok : k_NotWritten;
}
