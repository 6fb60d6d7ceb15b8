/*
 * Writes a tiny game into the test's folder before a test body starts: a layout made from text,
 * settings, credits and a few sounds. The samples of three sounds are their own names, so a test
 * can read back from the machine what was played and in which order. Tests may overwrite or remove
 * these files as long as they do so before entering the shell.
 */
#include "shell/small_game_test.h"

#include "shell/layout_names.h"

SmallGameTest::SmallGameTest(plat::HeadlessMachine::Options options)
    : MachineTest(std::move(options))
{
    WriteGameFile("KX3SHELL.LDL", MakeLayout());
    WriteGameFile("kx3shell.cfg", "exclusive false");
    WriteGameFile("ACCEPT.WAV", "RIFF");
    WriteGameFile("MUSIC.WAV", MakeSound("music"));
    WriteGameFile("TOUCH.WAV", MakeSound("touch"));
    WriteGameFile("PRESS.WAV", MakeSound("press"));
    WriteGameFile("CREDIT.TXT", "somebody\n");
}

std::string SmallGameTest::MakeSound(const std::string& samples)
{
    // The length as four bytes, lowest first; music gives 5, 0, 0, 0. Only the lowest is filled
    // in, so samples must stay under 256 bytes.
    const char size[] = { static_cast<char>(samples.size()), 0, 0, 0 };
    // The size is passed along because the string would otherwise end at the first zero byte.
    return "RIFFdata" + std::string(size, sizeof size) + samples;
}

std::vector<std::string> SmallGameTest::GetHeard() const
{
    std::vector<std::string> heard;
    for (const plat::HeadlessSound::Play& play : m_machine.GetSound().GetPlays())
        heard.emplace_back(play.samples->begin(), play.samples->end());
    return heard;
}

// A column of windows with a button each.
std::string SmallGameTest::MakeLayout()
{
    std::string text = "kx3_strings {\nint\tnumstrings\t1\n}\n"
                       "kx3_asset_strings {\nint\tnumstrings\t7\nstring\tstring5\t\"MUSIC.WAV\"\n}\n"
                       "loadscrn {\nint\twidthpix\t100\nint\theightpix\t10\n}\n"
                       "movie {\nint\twidthpix\t640\nint\theightpix\t480\nscreen {\n}\n}\n"
                       "dbrf_body {\nbody {\nint\twidthpix\t200\nint\theightpix\t100\n}\n}\n"
                       "character_listbox_text {\nint\twidthpix\t50\nint\theightpix\t10\n}\n";
    const std::string look = "string\tactivatesound\t\"TOUCH.WAV\"\nstring\texecutesound\t\"PRESS.WAV\"\n"
                             "color0 {\nint\tfontcolorred\t255\n}\n";
    const std::string size = "int\twidthpix\t100\nint\theightpix\t20\n";
    i32 y = 0;
    for (const i32 control : { control_id::k_Exit_Exit, control_id::k_SplashAllSingles_Btn,
             control_id::k_SplashMultiPlayer_Enter, control_id::k_SplashOptions_Escape, control_id::k_SplashCredit_Btn,
             control_id::k_CreditBack_Btn, control_id::k_CreditBox_Cb, control_id::k_Back_Back }) {
        // A path is cut at its first dot into window and button: exit.exit becomes a window exit
        // with a button exit in it.
        const std::string path = g_ControlPaths[control];
        const std::size_t dot = path.find('.');
        text += path.substr(0, dot) + " {\n" + size + "int\typix\t" + std::to_string(y) + "\n" + path.substr(dot + 1)
            + " {\n" + size + look + "}\n}\n";
        // Buttons are 20 high and 30 apart, so none covers another and a click hits the one that
        // is meant.
        y += 30;
    }
    text += "escape {\nint\txpix\t200\nint\twidthpix\t200\nint\theightpix\t200\nbkgnd {\nint\twidthpix\t200\n"
            "int\theightpix\t200\n";
    // Starts again at 0, since these buttons lie inside bkgnd. The fifth ends at 140, within its
    // height of 200.
    y = 0;
    for (const char* button : { "splash", "graphics", "sound", "control_config", "exit" }) {
        text += std::string(button) + " {\nint\typix\t" + std::to_string(y) + "\n" + size + look + "}\n";
        y += 30;
    }
    return text + "}\n}\n";
}
