/*
 * Formats developers' lines and sends each to the one place that the mode selects. Mode, box
 * settings, file name and the text screen share one global record, which the setters change and
 * DebugLog reads. MonoPrint and DebugFileAppend can also be called directly, and then they ignore
 * the mode.
 */
#include "core/base/debug_log.h"

#include "core/base/run_reset.h"
#include "core/base/text.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace {

constexpr std::size_t k_MostLine = 255;
constexpr std::size_t k_MostTitle = 79;
constexpr std::size_t k_MostFileName = 255;
// Two bytes a cell: the character first, then its attribute.
constexpr std::size_t k_RowBytes = k_DebugColumns * 2;

struct DebugSettings
{
    i32 mode = k_DebugOff;
    plat::WindowId owner = 0;
    u32 boxStyle = k_BoxNote;
    std::string title = "DEBUG Message";
    std::string fileName = "debug.log";
    std::array<u8, k_RowBytes * k_DebugRows> screen {};
};

DebugSettings g_Debug;
const RunReset k_Reset { [] { g_Debug = {}; } };

void ShowBox(const std::string& line)
{
    // Without an owner the line is dropped.
    if (g_Debug.owner == 0)
        return;
    // The style packs two choices: 0x31 splits into icon 0x30, a warning, and 0x01, a cancel
    // button. An icon of no known value falls back to a note.
    const u32 icon = g_Debug.boxStyle & 0xF0;
    const auto alert = icon == k_BoxStop ? plat::Alert::Stop
        : icon == k_BoxWarning           ? plat::Alert::Warning
                                         : plat::Alert::Note;
    const bool withCancel = (g_Debug.boxStyle & 0x0F) == k_BoxWithCancel;
    plat::Current().GetWindows().Ask(g_Debug.owner, alert, g_Debug.title, line, withCancel);
}

} // namespace

i32 SetDebugMode(i32 mode)
{
    // A refused mode leaves the current one in force.
    if (mode < k_DebugOff || mode > k_DebugFile)
        return 2;
    g_Debug.mode = mode;
    return 0;
}

i32 GetDebugMode()
{
    return g_Debug.mode;
}

plat::WindowId SetDebugOwner(plat::WindowId owner)
{
    return g_Debug.owner = owner;
}

u32 SetDebugBoxStyle(u32 style)
{
    return g_Debug.boxStyle = style;
}

void SetDebugTitle(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    g_Debug.title = FormatTextV(format, arguments).substr(0, k_MostTitle);
    va_end(arguments);
}

void SetDebugLogFile(const char* name)
{
    g_Debug.fileName = std::string_view(name).substr(0, k_MostFileName);
}

void DebugLog(const char* format, ...)
{
    // Tested before the formatting, so that a switched-off log costs next to nothing.
    if (g_Debug.mode == k_DebugOff)
        return;

    std::va_list arguments;
    va_start(arguments, format);
    const std::string line = FormatTextV(format, arguments).substr(0, k_MostLine);
    va_end(arguments);

    switch (g_Debug.mode) {
    case k_DebugScreen: MonoPrint(line.c_str()); break;
    // The line goes in as an argument, never as the format, because it may contain percent signs
    // of its own. A line break is added only where it lacks one.
    case k_DebugOutput: std::fprintf(stderr, line.ends_with('\n') ? "%s" : "%s\n", line.c_str()); break;
    case k_DebugBox: ShowBox(line); break;
    case k_DebugFile: DebugFileAppend(line.c_str()); break;
    }
}

void DebugFileAppend(const char* text)
{
    plat::Current().GetFiles().Append(g_Debug.fileName, text);
}

void MonoPrint(const char* text)
{
    auto& screen = g_Debug.screen;
    const auto lastRow = screen.end() - k_RowBytes;
    // Each turn takes up to 80 characters, so a text of 100 scrolls twice and fills 80 cells, then
    // 20. An empty text does not scroll.
    for (std::string_view rest = text; !rest.empty();
         rest.remove_prefix(std::min<std::size_t>(rest.size(), k_DebugColumns))) {
        // Copying forwards is right for this overlap, as the target lies before the source.
        std::copy(screen.begin() + k_RowBytes, screen.end(), screen.begin());
        // Clears the cells behind the text, or the old bottom row would show through. Attributes
        // are left alone.
        for (std::size_t column = 0; column < k_DebugColumns; ++column)
            lastRow[static_cast<std::ptrdiff_t>(column * 2)] = column < rest.size() ? static_cast<u8>(rest[column]) : 0;
    }
}

std::span<const u8> GetDebugScreen()
{
    return g_Debug.screen;
}
