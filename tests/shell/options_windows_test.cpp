// The windows for sound and picture, as a player uses them.
#include "support/page_test.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "core/base/text.h"
#include "media/audio/sound_manager.h"
#include "media/display/display_devices.h"
#include "shell/options_record.h"
#include "shell/screens/options.h"
#include "shell/shell_app.h"
#include "support/rows.h"
#include "ui/ui.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using namespace control_id;

// Plays the windows through scripts and compares three places: the launch record in memory, the
// options file and what the controls show.
class OptionsWindowsTest : public PageTest
{
protected:
    OptionsWindowsTest() { WriteGameFile("data/OPTIONS.CFG", ""); } // of a game that proposes nothing

    std::string GetFile() { return ReadGameFile("DATA\\OPTIONS.CFG"); }

    std::vector<std::string> GetRows(i32 dropDown)
    {
        // Reads the list inside the drop-down, so it need not be open.
        return GetRowTexts(GetApp().GetWindows().GetControl<ozu_DropDown>(dropDown)->GetListBox());
    }
    std::vector<std::string> GetModes() { return GetRows(k_EscapeGraphicsWindow_BkgndScreenResolutionDropdown); }
};

// ---- sound ----------------------------------------------------------------------------------------------------------

TEST_F(OptionsWindowsTest, OnlyAcceptedVolumesStay)
{
    Play("key Escape");
    // The case that accepts comes last, because each round expects the music to start from 0. The
    // second case closes everything with one Escape and opens the menu again with another, so that
    // all three end at the same place.
    const struct
    {
        const char* end;
        i32 music, menus;
    } k_Cases[] = {
        { "click escape_sound_window.bkgnd.cancel", 0, 5 },
        { "key Escape\nexpect hidden escape\nkey Escape", 0, 5 },
        { "click escape_sound_window.bkgnd.accept", 5, 3 },
    };
    for (const auto& c : k_Cases) {
        // The click moves the music from 0 to 5, and the drag takes the shell's volume from 5 down
        // to 3.
        Play(R"(
            click escape.bkgnd.sound
            expect text escape_sound_window.bkgnd.music_value 0
            click escape_sound_window.bkgnd.music_ranger    # its middle
            expect text escape_sound_window.bkgnd.music_value 5
            drag escape_sound_window.bkgnd.shell_volume_ranger.thumb by -80 0
        )");
        EXPECT_EQ(g_pUI->GetSoundManager()->GetVolumeLevel(), 3u) << "what is tried out is heard";
        Play(c.end);
        Play("expect hidden escape_sound_window\nexpect shown escape");
        EXPECT_EQ(m_record.launch.music, c.music) << c.end;
        EXPECT_EQ(m_record.launch.shellVolume, c.menus) << c.end;
        // After a cancel the sound manager must be back at 5, although it played at 3 while the
        // window was open.
        EXPECT_EQ(g_pUI->GetSoundManager()->GetVolumeLevel(), static_cast<u32>(c.menus)) << c.end;
    }
    // Read after the loop, so it holds what the one accepted round left.
    EXPECT_THAT(GetFile(), HasSubstr("Music\t5\nVoiceOver\t0\nSoundEffects\t0\nShellVolume\t3\n"));

    Play("click escape.bkgnd.exit\nagain\nexpect shown exit");
    EXPECT_EQ(m_record.launch.music, 5);
    EXPECT_EQ(g_pUI->GetSoundManager()->GetVolumeLevel(), 3u);
}

// ---- picture --------------------------------------------------------------------------------------------------------

TEST_F(OptionsWindowsTest, ThePictureFollowsTheVideoCard)
{
    // The shell is started before the table is replaced, so that nothing the start puts there can
    // take the place of these two cards.
    GetApp();
    // The second card has a single mode, so there is no resolution to choose, and its filtering
    // control is hidden. It is the one shown at first, since the record names no card yet.
    g_DisplayDeviceTable = {
        { "a", "Desktop", 0, true, 0, 64 << 20, { { 640, 480, 16 }, { 800, 600, 16 } } },
        { "b", "Old card", 1, false, 0, 64 << 20, { { 640, 480, 16 } } },
    };
    Play(R"(
        key Escape
        click escape.bkgnd.graphics
        expect text escape_graphics_window.bkgnd.run_profiler_dropdown "OLD CARD"
        expect disabled escape_graphics_window.bkgnd.screen_resolution_dropdown
        expect hidden escape_graphics_window.bkgnd.trilinear_filtering_ranger
        expect hidden escape_graphics_window.bkgnd.trilinear_filtering_title
        shot picture_old_card.png

        click escape_graphics_window.bkgnd.run_profiler_dropdown row 1
        click escape_graphics_window.bkgnd.screen_resolution_dropdown row 2
        expect shown escape_graphics_window.bkgnd.trilinear_filtering_ranger
        click escape_graphics_window.bkgnd.particles_on
        click escape_graphics_window.bkgnd.detail_texture_on
    )");
    // The choices made so far live in the window alone. The record changes with the accept below.
    EXPECT_STREQ(m_record.launch.videoCard, "");
    EXPECT_EQ(m_record.launch.displayWidth, 0);
    Play("click escape_graphics_window.bkgnd.accept");
    EXPECT_STREQ(m_record.launch.videoCard, "DESKTOP");
    // Rows are counted from 1 in the script and devices from 0, so row 1 is device 0.
    EXPECT_EQ(m_record.launch.nVideoCard, 0);
    EXPECT_EQ(m_record.launch.particles, 3);
    EXPECT_EQ(m_record.launch.detailTexture, 1);
    // The script never touched this control. The value comes with accepting a card that offers it.
    EXPECT_EQ(m_record.launch.trilinearFiltering, 1);
    EXPECT_THAT(GetFile(), HasSubstr("DefaultVideoCard\t\"DESKTOP\"\nScreenResolutionWH\t800\t600\n"));
    // The whole record as text, so that one comparison covers every option written to the file.
    const std::string accepted = OptionsRecord::Write(m_record.launch);

    // What was not accepted is gone at the next visit.
    for (const char* end : { "click escape_graphics_window.bkgnd.cancel", "key Escape\nkey Escape" }) {
        Play(R"(
            click escape.bkgnd.graphics
            expect text escape_graphics_window.bkgnd.run_profiler_dropdown "DESKTOP"
            expect text escape_graphics_window.bkgnd.screen_resolution_dropdown "800 X 600 X 16"
            click escape_graphics_window.bkgnd.particles_off
            click escape_graphics_window.bkgnd.run_profiler_dropdown row 2
        )");
        Play(end);
        // The particles and the card were changed in the window, and neither may have reached the
        // record.
        EXPECT_EQ(OptionsRecord::Write(m_record.launch), accepted) << end;
    }
    // Accepting an untouched window must not change anything either.
    Play("click escape.bkgnd.graphics\nclick escape_graphics_window.bkgnd.accept");
    EXPECT_EQ(OptionsRecord::Write(m_record.launch), accepted);
}

TEST_F(OptionsWindowsTest, OnlyUsefulScreenSizesAreOffered)
{
    // The list also holds 640 x 400 and 1280 x 1024, which appear in none of the results below.
    const std::vector<plat::Mode> k_Modes = { { 640, 400, 16 }, { 640, 480, 16 }, { 800, 600, 16 }, { 1024, 768, 16 },
        { 1024, 768, 32 }, { 1280, 1024, 16 }, { 1600, 1200, 16 } };
    Open(Action_escape_graphics);
    // Only the first device has memory and modes, and the modes are asked of it. The driver's name
    // goes to the second device, so the shorter list for "The RAGE PRO" comes from a card other
    // than the one asked about.
    const auto getModes = [&](const char* driver, u64 memory) {
        g_DisplayDeviceTable = { { "first", "", 0, true, 0, memory, k_Modes }, { driver, "", 1 } };
        FillDisplayModes(GetApp(), 0);
        return GetModes();
    };
    // The memory is in bytes: 4 << 20 is 4 MB, which leaves out 1024 X 768, while 8 MB allows it
    // in 16 bits but not in 32.
    EXPECT_THAT(getModes("", 4 << 20), ElementsAre("640 X 480 X 16", "800 X 600 X 16"));
    EXPECT_THAT(getModes("", 8 << 20), ElementsAre("640 X 480 X 16", "800 X 600 X 16", "1024 X 768 X 16"));
    // 5 GB do not fit into 32 bits, so the number must be a u64 before it is shifted.
    EXPECT_THAT(getModes("", u64 { 5 } << 30),
        ElementsAre("640 X 480 X 16", "800 X 600 X 16", "1024 X 768 X 16", "1024 X 768 X 32", "1600 X 1200 X 16"));
    EXPECT_THAT(getModes("The RAGE PRO", 64 << 20), ElementsAre("640 X 480 X 16", "800 X 600 X 16"));
    // With no memory reported one mode still remains, so the list does not end up empty.
    EXPECT_THAT(getModes("", 0), ElementsAre("640 X 480 X 16"));
}

TEST_F(OptionsWindowsTest, WithoutAVideoCardTheStoredOneStays)
{
    GetApp();
    // No device is left to ask, and the drop-down falls back to 640 X 480 X 16.
    g_DisplayDeviceTable.clear();
    SetField(m_record.launch.videoCard, "GONE");
    m_record.launch.displayWidth = 1024;
    Open(Action_escape_graphics);
    EXPECT_THAT(GetModes(), ElementsAre("640 X 480 X 16"));
    // The accept stores the shadows but must not put the fallback mode or an empty name over the
    // stored card and width.
    Play("click escape_graphics_window.bkgnd.shadows_full\nclick escape_graphics_window.bkgnd.accept");
    EXPECT_STREQ(m_record.launch.videoCard, "GONE");
    EXPECT_EQ(m_record.launch.displayWidth, 1024);
    EXPECT_EQ(m_record.launch.shadows, 3);
}
