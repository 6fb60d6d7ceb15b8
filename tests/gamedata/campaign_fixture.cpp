/*
 * Sets up a small campaign on disk and in memory for the tests that derive from it. The
 * constructor writes the game files and then calls StartAgain, which builds a GameData whose
 * databases read them through one shared GameFiles. Calling StartAgain later stands for a new run
 * of the program: memory is rebuilt, and only what was saved to files comes back. The helpers
 * register a pilot, build a squad and turn its rows into text.
 */
#include "campaign_test.h"

GameData::GameData()
{
    gears.Load();
    // The constructor below writes no such table, so the first run begins without one; Register
    // saves it for later runs.
    roster.Load("CHINVTRY");
    characters.LoadGameCharacters("GAMECHRS");
    missions.LoadMissionDatabase("SPRMSNDB");
}

static std::string MakeVariant(int weapons)
{
    std::string text = "cccca\nHard_Point {\nAmount = " + std::to_string(weapons) + "\nMain_Weapon = 1\n";
    // The number sets both weapons and armour, so variants can be told apart: 3 gives HP1 to HP3
    // and an armour of 15.
    for (int i = 1; i <= weapons; ++i)
        text += "HP" + std::to_string(i) + " LAC LightAutoCanon lac 1.5\n";
    return text + "}\nStats {\nArmor = " + std::to_string(weapons * 5)
        + "\n}\nPerksFlaws \"0X00000C00\" \"0X00000000\" \"1\" ECM \n\n";
}

CampaignTest::CampaignTest()
{
    // The files refer to one another by name. Bo's C1 asks for Hunter Heavy, which the inventory
    // leads to V3, the variant with three weapons. Di names no variant and Ed no vehicle at all.
    // Mission First leads to itself, Side or Second depending on the result.
    const std::pair<const char*, std::string> k_Files[] = {
        { "GRINVTRY.TXT",
            "cccca\nCOUNTER\n"
            "* Hunter HUNT gear sms_none r_single grp_light p 0\n{ + Standard \"~V1\" + Heavy \"~V3\" }\n"
            "* Jaeger JAGR gear sms_none r_single grp_light p 0\n{ + Scout \"~V2\" }\n" },
        { "V1.VAR", MakeVariant(1) },
        { "V2.VAR", MakeVariant(2) },
        { "V3.VAR", MakeVariant(3) },
        { "PFINVTRY.PFI", "cccca\nECM a b 3 c\n" },
        { "GAMECHRS.TXT", "cccca\n0\n{ + Bo C1 + Cy C2 + Di C3 + Ed C4 }\n" },
        { "C1.CHR", "cccca\nname Bo dfltgear Hunter Heavy\n" },
        { "C2.CHR", "cccca\nname Cy dfltgear Jaeger Scout\n" },
        { "C3.CHR", "cccca\nname Di dfltgear Jaeger \"\"\n" },
        { "C4.CHR", "cccca\nname Ed\n" },
        { "SPRMSNDB.TXT", "mission First x M1\nmission Second x M2\nmission Side x M3\n" },
        { "M1.MSN",
            "cccca\ntitle First squad_limit 4 suspension_period 2\n"
            "mission_result fail First mission_result partial_success Side mission_result success Second\n" },
        { "M2.MSN", "cccca\ntitle Second squad_limit 3 mission_result success END\n" },
        { "M3.MSN",
            "cccca\ntitle Side squad_limit 3 squad_allowed 2 { Ed squad_cond_allow Bo squad_must_allow }\n"
            "mission_result success Second\n" },
    };
    for (const auto& [name, bytes] : k_Files)
        WriteGameFile(name, bytes);
    // Must come last, since the databases read the files as they are built.
    StartAgain();
}

void CampaignTest::Register(std::string_view name)
{
    m_game->roster.AddNewPilot()->defaultChassis = "Hunter";
    // The pilot is saved before the table, so that a later run finds both.
    ASSERT_EQ(m_game->roster.SavePilot(name, false), 0);
    ASSERT_EQ(m_game->roster.Save("CHINVTRY"), 0);
}

GearVariant& CampaignTest::GetVariant(const ConfigEntry& row)
{
    return *m_game->gears.variants.FindVariant(row.chassisName, row.variantName);
}

void CampaignTest::BuildSquad(std::string_view name)
{
    const MissionRecord* mission = m_game->missions.SelectMission(name);
    ASSERT_NE(mission, nullptr);
    m_game->characters.BuildSquad(*mission, &GetPilot(), m_game->gears, false);
    // Comes after BuildSquad, which leaves the first row free for the player. A current pilot is
    // needed, so call Register first.
    GetSquad(0) = { GetPilot().name, "Hunter", "HUNT", "Standard", "V1", 0, EntryState::InUse };
}

std::string CampaignTest::Describe(ConfigEntryArray& rows)
{
    std::string text;
    for (const ConfigEntry& row : rows) {
        text += text.empty() ? "" : " ";
        text += row.state == EntryState::Unused ? "-" : row.state == EntryState::Out ? '(' + row.name + ')' : row.name;
    }
    return text;
}
