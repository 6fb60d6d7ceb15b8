// The player's graphics and sound options. They live in the launch record, where the game reads them, and between runs
// in the text file "OPTIONS.CFG".
#pragma once

#include "core/base/types.h"
#include "kx3shell.h"

#include <string>
#include <string_view>

class GameFiles;

class OptionsRecord
{
public:
    static constexpr i32 k_Unreadable = 3;
    static constexpr i32 k_NotWritten = 7;

    explicit OptionsRecord(GameFiles& files) // which outlive it
        : m_files(files)
    { }

    static void SetDefaults(LaunchBlock* options);
    i32 ReadFile(LaunchBlock* options);   // what the file does not tell stays
    i32 Save(const LaunchBlock& options); // only what has changed since: the rest is as other programs have left it

    static void Parse(std::string_view text, LaunchBlock* options);
    static std::string Write(const LaunchBlock& options);

private:
    GameFiles& m_files;
    LaunchBlock m_known {}; // as it was last read or saved here
};
