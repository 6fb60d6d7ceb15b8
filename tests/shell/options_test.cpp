/*
 * Checks how the options are parsed, written, read back and merged with what another program
 * saved, and how the shell's own configuration is parsed. The fixture fills the global table of
 * display devices and sets defaults in m_options, which the tests then change and pass through
 * OptionsRecord. Whole records are compared by their bytes or by the text written from them. The
 * configuration test needs no fixture, as its parser takes plain text.
 */
#include "shell/options_record.h"
#include "shell/shell_config.h"

#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "kx3shell.h"
#include "media/display/display_devices.h"
#include "support/machine_test.h"

#include <cstring>

class OptionsTest : public MachineTest
{
protected:
    OptionsTest()
    {
        // The size is read before the entry is added, so each device gets its own position as its
        // number: 0, 1 and 2.
        for (const char* name : { "Desktop", "Second", "Third" })
            g_DisplayDeviceTable.push_back({ name, name, static_cast<u32>(g_DisplayDeviceTable.size()) });
        OptionsRecord::SetDefaults(&m_options);
    }
    // The table is global and would otherwise reach the tests that follow.
    ~OptionsTest() override { g_DisplayDeviceTable.clear(); }

    // Starts from zeros, because records are compared with memcmp, unused bytes included.
    LaunchBlock m_options {};
};

TEST_F(OptionsTest, WhatIsSavedIsReadAgain)
{
    WriteGameFile("OUTPUTFP.TXT", "CFG = SETTINGS\\\n");
    GameFiles files;
    OptionsRecord record(files);
    EXPECT_EQ(record.ReadFile(&m_options), 3); // there is none yet

    // This file is only there so that the folder exists when Save writes into it.
    WriteGameFile("SETTINGS\\KEEP", "");
    m_options.music = 7;
    m_options.displayWidth = 800;
    m_options.displayHeight = 600;
    std::strcpy(m_options.videoCard, "Third");
    ASSERT_EQ(record.Save(m_options), 0);
    EXPECT_EQ(ReadGameFile("SETTINGS\\OPTIONS.CFG"),
        "OPTIONS {\nParticles\t0\nShadows\t0\nSpecularLighting\t0\nDetailTexture\t0\nClippingPlane\t-1\n"
        "TrilinearFiltering\t0\nColorDepth\t16\nMusic\t7\nVoiceOver\t0\nSoundEffects\t0\nShellVolume\t5\nSoundQuality\t"
        "0\n"
        "DefaultVideoCard\t\"Third\"\nScreenResolutionWH\t800\t600\n}\n");

    LaunchBlock read {};
    OptionsRecord::SetDefaults(&read);
    ASSERT_EQ(record.ReadFile(&read), 0);
    // Only the name was changed above. Reading looks "Third" up in the table and finds device 2,
    // so the expected record needs that number, too.
    m_options.nVideoCard = 2; // the file only knows the name
    EXPECT_EQ(std::memcmp(&read, &m_options, sizeof read), 0);
}

TEST_F(OptionsTest, TwoProgramsKeepEachOthersOptions)
{
    GameFiles files;
    OptionsRecord mine(files), theirs(files);
    LaunchBlock other = m_options;
    // Both read before either saves, so neither has seen the changes of the other.
    mine.ReadFile(&m_options);
    theirs.ReadFile(&other);

    other.music = 3;
    other.displayWidth = 800;
    SetField(other.videoCard, "Third");
    ASSERT_EQ(theirs.Save(other), 0);
    // The second round saves on top of a file this record wrote itself, and the other program's
    // changes must survive that as well.
    for (const i32 shadows : { 2, 3 }) {
        m_options.shadows = shadows;
        ASSERT_EQ(mine.Save(m_options), 0);
    }

    // The expected file is the other program's record with the one field that was changed on this
    // side.
    other.shadows = 3;
    EXPECT_EQ(ReadGameFile("OPTIONS.CFG"), OptionsRecord::Write(other));
}

TEST_F(OptionsTest, WhatAHandWroteIsUnderstood)
{
    // Numbers may be hexadecimal or octal: 0x3 is 3 and 010 is 8. Shadows has no number and keeps
    // its 0, and what follows the closing brace does not count.
    OptionsRecord::Parse("noise options { ShellVolume 0x3 Music 010 Unknown 4 Shadows } Particles 9", &m_options);
    EXPECT_EQ(m_options.shellVolume, 3);
    EXPECT_EQ(m_options.music, 8);
    EXPECT_EQ(m_options.shadows, 0);
    EXPECT_EQ(m_options.particles, 0);

    // None of these opens a block that counts. Music is 8 by now, so a 1 taken from the third text
    // would be noticed.
    for (const char* nothing : { "", "}", "} OPTIONS { Music 1 }", "OPTIONS" }) {
        LaunchBlock options = m_options;
        OptionsRecord::Parse(nothing, &options);
        EXPECT_EQ(std::memcmp(&options, &m_options, sizeof options), 0) << nothing;
    }
}

TEST_F(OptionsTest, ACardThatIsGoneIsReplaced)
{
    // The name is found whatever its case.
    OptionsRecord::Parse("OPTIONS { DefaultVideoCard \"third\" }", &m_options);
    EXPECT_EQ(m_options.nVideoCard, 2);
    // A long name that no device has: the choice falls on device 1, and its name replaces the
    // stored one.
    OptionsRecord::Parse("OPTIONS { DefaultVideoCard \"" + std::string(500, 'x') + "\" }", &m_options);
    EXPECT_EQ(m_options.nVideoCard, 1);
    EXPECT_STREQ(m_options.videoCard, "Second");
}

TEST(ShellConfig, ReadsWhatItKnows)
{
    const auto plain = ParseShellConfig("");
    EXPECT_FALSE(plain.hasExclusive || plain.hasAspect || plain.hasPlayTitleMovie || plain.hush || plain.missionCheat);

    // Words are known in any case, braces do no harm, and a word of 5000 letters at the end must
    // not spoil what was read before it.
    const auto config = ParseShellConfig(
        "mouse { exclusive TRUE }\nASPECT 800X600 hush true\nplaytitlemovie false mission_cheat true "
        + std::string(5000, 'x'));
    EXPECT_TRUE(config.hasExclusive && config.exclusive && config.hush && config.missionCheat);
    EXPECT_TRUE(config.hasPlayTitleMovie && !config.playTitleMovie);
    EXPECT_TRUE(config.hasAspect);
    EXPECT_EQ(config.width, 800u);
    EXPECT_EQ(config.height, 600u);

    // The value of a word is the next one that is known, whatever it is.
    const auto odd = ParseShellConfig("exclusive hush true playtitlemovie");
    // The word hush is used up as the value of exclusive, and since it is not "true" the result is
    // false. So hush itself is never set. The last word has no value after it and still ends as
    // true.
    EXPECT_TRUE(odd.hasExclusive && !odd.exclusive && !odd.hush && odd.playTitleMovie);

    // Zero, overflow, a sign, a missing height and a word are all refused, and the width keeps its
    // default of 640.
    for (const char* size :
        { "aspect 0x0", "aspect 99999999999x480", "aspect -640x480", "aspect 640", "aspect true" }) {
        const auto refused = ParseShellConfig(size);
        EXPECT_FALSE(refused.hasAspect) << size;
        EXPECT_EQ(refused.width, 640u) << size;
    }
}
