/*
 * Shows the rules of one game in a modal window and writes the player's changes back into the same
 * record. SetRecord has to come before the window is shown: it picks the record, works out how
 * much may be changed, enables the inputs accordingly and fills them. Changes then stay in the
 * controls until the OK button checks them, writes them and hands the record on to the list of
 * games or the other players. Only a new game type goes into the record at once, together with the
 * weapons and what depends on the type. The selection in the weapons list outlives a record and is
 * the starting point for the next new game.
 */
#include "multiplayer/game_edit_window.h"

#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/string_table.h"
#include "core/base/text.h"
#include "multiplayer/chat_box.h"
#include "multiplayer/choice_box.h"
#include "multiplayer/flow.h"
#include "multiplayer/game_kinds.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/list_items.h"
#include "shell/controls/shell_text_field.h"
#include "shell/controls/value_spinner.h"

using namespace game_kinds;

// Row n of the weapons list stands for weapon kind n of the setup, so "host.weapons" has to name
// the kinds in that order.
static constexpr i32 k_WeaponKinds = 6;

// Bits 1 to 4, which make 0x1E: each kind except the duel, which is bit 0. A label and its input
// are separate rows below and need the same set. The kill input has two labels instead: one for
// 0x0E and one for 0x10, together 0x1E again.
static constexpr u32 k_NoDuel = k_Alone | k_Beacons | k_Teams | k_Flags;

// All others are shown for every kind of game.
static constexpr ShownFor k_Rules[] = {
    { "playersstatictext", k_NoDuel },
    { "playersrangerbutton", k_NoDuel },
    { "conditionsstatictext", k_Duel },
    { "conditionsdropdown", k_Duel },
    { "killstatictext", k_Alone | k_Beacons | k_Teams },
    { "capturestatictext", k_Flags },
    { "killrangerbutton", k_NoDuel },
    { "stockstatictext", k_NoDuel },
    { "stockrangerbutton", k_NoDuel },
    { "scorestatictext", k_Beacons | k_Flags },
    { "scoretextfield", k_Beacons | k_Flags },
    { "livesstatictext", k_Teams },
    { "livesrangerbutton", k_Teams },
    { "friendlyfirestatictext", k_Teams | k_Flags },
    { "friendlyfirerangerbutton", k_Teams | k_Flags },
};

// ---- built ----------------------------------------------------------------------------------------------------------

GameEditWindow::GameEditWindow(i32* result)
    : NetWindow(result, "gameeditwindow")
{
    for (const char* label : { "titlestatictext", "gamenamestatictext", "typestatictext", "mapstatictext",
             "threatstatictext", "passwordstatictext", "briefingstatictext", "launchstatictext", "weaponsstatictext",
             "timestatictext", "playersstatictext", "conditionsstatictext", "killstatictext", "capturestatictext",
             "stockstatictext", "scorestatictext", "livesstatictext", "friendlyfirestatictext" })
        Add<ozu_Static>(result, label);
    Add<ChatBox>(result, "chatbox");
    m_briefing = Add<ozu_TextBox>(result, "briefingtextbox");

    // Builds an input, stores it in its member and notes the freedom it needs. An input that is
    // added without this would not be enabled or disabled by SetRecord.
    const auto add = [&]<class T>(T** control, const char* name, Freedom needed, ozu_ControlCallback act = nullptr) {
        *control = Add<T>(result, name, std::move(act));
        m_inputs.push_back({ *control, needed });
    };
    const auto onChosen = [](Act act) { return On(ChoiceBox::k_Chosen, std::move(act)); };
    // Entering in a text field does the same as the OK button, with the same checks.
    const ozu_ControlCallback onEntered = On(ShellTextField::k_Entered, [this] { Action_okbutton(); });
    add(&m_name, "gamenametextfield", Freedom::FromLaunchFile, onEntered);
    add(&m_type, "typedropdown", Freedom::FromLaunchFile, onChosen([this] { Action_typedropdown(); }));
    add(&m_map, "mapdropdown", Freedom::OpenGame, onChosen([this] { ShowBriefing(); }));
    add(&m_threat, "threattextfield", Freedom::FromLaunchFile, onEntered);
    add(&m_password, "passwordtextfield", Freedom::FromLaunchFile, onEntered);
    add(&m_time, "timerangerbutton", Freedom::OpenGame);
    add(&m_players, "playersrangerbutton", Freedom::All);
    add(&m_condition, "conditionsdropdown", Freedom::OpenGame, onChosen([this] {
        if (m_condition->GetChoice() != 0) // the first one needs the time
            m_time->SetValue(0);
    }));
    add(&m_kills, "killrangerbutton", Freedom::OpenGame);
    add(&m_stock, "stockrangerbutton", Freedom::FromLaunchFile);
    add(&m_score, "scoretextfield", Freedom::OpenGame, onEntered);
    add(&m_lives, "livesrangerbutton", Freedom::OpenGame);
    add(&m_friendlyFire, "friendlyfirerangerbutton", Freedom::OpenGame);
    add(&m_weapons, "weaponslistbox", Freedom::OpenGame);

    Add<ColorTextButton>(result, "cancelbutton", OnClick([this] { Action_cancelbutton(); }));
    Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    // One check serves for all controls above. The lists must not be filled when one of them may
    // be missing.
    if (*result != result::k_Ok)
        return;

    FillLists();
    m_players->SetMaxValue(nf_GameSetup::k_UsualMaxPlayers);
    SetModal(true);
}

// The position of a choice is its value: the second string of "host.types" stands for game type 1,
// and the third of "host.victoryconditions" for condition 2, k_OneIsDown. Changing the order of
// the strings changes what the records mean.
void GameEditWindow::FillLists()
{
    for (const std::string& type : ReadStrings("host.types"))
        m_type->AddChoice(type.c_str());
    for (const std::string& condition : ReadStrings("host.victoryconditions"))
        m_condition->AddChoice(condition.c_str());
    for (const std::string& kind : ReadStrings("host.weapons"))
        m_weapons->AddItem(MakeTextRow("gameeditwindow.weaponslistbox.item", kind.c_str()));
    m_weapons->SetMultiSelect(true);
}

GameEditWindow::~GameEditWindow()
{
    // Null when the constructor failed before it came to the list; the destructor runs then as
    // well.
    if (m_weapons != nullptr)
        m_weapons->Clear(true);
}

// ---- shown ----------------------------------------------------------------------------------------------------------

GameEditWindow::Freedom GameEditWindow::GetFreedom() const
{
    // Compares addresses, not contents: only g_GameSetup itself counts as the game where the
    // player is. A stored copy with the same rules gives full freedom.
    if (!IsCurrentGame())
        return Freedom::All;
    if (!g_pNETFunc->IsHost())
        return Freedom::None;
    return g_InGameSession ? Freedom::OpenGame : Freedom::FromLaunchFile;
}

void GameEditWindow::SetRecord(nf_GameSetup* setup)
{
    // Set first, because WriteWeapons, GetFreedom and ShowRecord all work on m_setup.
    m_setup = setup != nullptr ? setup : &m_newSetup;
    if (setup == nullptr) {
        m_newSetup = nf_GameSetup();
        m_newSetup.SetGameType(k_UsualGameType);
        WriteWeapons(); // those that the last game barred
    }
    m_freedom = GetFreedom();
    // Works by the order of the enum. A host in an open game has OpenGame, so the map and the time
    // can be changed, but not the name, which needs FromLaunchFile, nor the number of players,
    // which needs All.
    for (const Input& input : m_inputs)
        input.control->Enable(m_freedom >= input.needed, true);
    ShowRecord();
}

void GameEditWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
    // Only when it is put on the screen; a null parent means that it is taken off.
    if (parent != nullptr)
        m_name->TakeFocus();
}

void GameEditWindow::ShowRecord()
{
    // A type that this program does not know is shown as the usual one: 7 becomes 1. ShowType has
    // to follow before a mission is chosen, since it fills the list of missions anew.
    const i32 type = GetKnownGameType(m_setup->GetGameType());
    m_type->ShowChoice(type);
    ShowType(type);
    const i32 mission = FindNetMissionByCrc(m_setup->GetMissionCRC(), type);
    if (mission < 0 && m_freedom == Freedom::None)
        m_map->DeleteChoices(); // what is played is only on other machines
    m_map->ShowChoice(mission);
    ShowBriefing();

    m_name->SetText(m_setup->GetName().c_str());
    m_password->SetText(m_setup->GetPassword().c_str());
    m_threat->SetNumber(m_setup->GetMaxPlayerThreat());
    m_score->SetNumber(m_setup->GetScoreLimit());
    m_condition->ShowChoice(m_setup->GetVictoryCondition());
    m_players->SetValue(m_setup->GetMaxPlayers());
    m_time->SetValue(m_setup->GetTimeLimit());
    m_kills->SetValue(m_setup->GetKillLimit());
    m_lives->SetValue(m_setup->GetLives());
    // The input asks the opposite of the record: 1 means that other vehicles are allowed too.
    // WriteRecord turns it round again.
    m_stock->SetValue(!m_setup->GetStockVehiclesOnly());
    m_friendlyFire->SetValue(m_setup->GetFriendlyFire());
    for (i32 kind = 0; kind < k_WeaponKinds; ++kind) {
        if (m_setup->GetValidWeapon(kind))
            m_weapons->DeselectItem(kind);
        else
            m_weapons->SelectItem(kind);
    }
}

// The missions are added in the order in which GetNetMission counts them for this type, until it
// returns null. GetMission relies on this: the chosen position is also the index of the mission.
void GameEditWindow::ShowType(i32 type)
{
    ShowForGameType("gameeditwindow", k_Rules, type);
    m_map->DeleteChoices();
    for (i32 i = 0; const NetMission* mission = GetNetMission(i, type); ++i)
        m_map->AddChoice(mission->title.c_str());
}

const NetMission* GameEditWindow::GetMission() const
{
    // Right only while the list of missions belongs to the chosen type; after a change of type
    // ShowType has to run first.
    return GetNetMission(m_map->GetChoice(), m_type->GetChoice());
}

void GameEditWindow::ShowBriefing()
{
    const NetMission* mission = GetMission();
    m_briefing->SetText(mission != nullptr ? mission->briefing.c_str() : "");
    // Back to the top, since another mission's text may have been scrolled.
    m_briefing->GetVerticalRanger().SetValue(0, 0);
}

// ---- changed --------------------------------------------------------------------------------------------------------

// The record follows at once, and stays so when the player cancels.
void GameEditWindow::Action_typedropdown()
{
    const i32 type = m_type->GetChoice();
    // Choosing the same type again must not rebuild the list of missions, which would lose the
    // chosen one.
    if (static_cast<u32>(type) == m_setup->GetGameType())
        return;
    ShowType(type);
    ShowBriefing();
    // Condition 0 ends a duel by its time, and a time of 0 sets no end. The check runs for each
    // type, but WriteKind stores the condition for duels only.
    if (m_condition->GetChoice() == 0 && m_time->GetValue() == 0)
        m_condition->ShowChoice(k_OneIsDown); // a duel would never end
    // Needs the new list of missions from ShowType, because it stores the mission as well. The
    // other inputs still wait for the OK button.
    WriteKind();
    WriteWeapons();
}

static bool AreSame(const nf_GameSetup& one, const nf_GameSetup& other)
{
    // Lists of different length are unequal too.
    return one.GetBlock() == other.GetBlock() && std::ranges::equal(one.GetPacked(), other.GetPacked());
}

void GameEditWindow::Action_okbutton()
{
    if (m_freedom == Freedom::None) {
        TakeOff(*this);
        return;
    }
    if (const char* fault = FindFault()) {
        SayError(fault);
        m_name->TakeFocus(); // a blank must not press the button again
        return;
    }
    // A copy, because WriteRecord changes the record in place and nothing would be left to compare
    // with.
    const nf_GameSetup before = *m_setup;
    WriteRecord();
    TakeOff(*this);
    // Only the host of an open game can skip this when nothing has changed. Rules for a launch
    // file go out even when he accepts them as shown, since the others have none yet.
    if (m_freedom != Freedom::OpenGame || !AreSame(before, *m_setup)) // who has chosen need not choose again
        HandOn();
}

// Returns the first fault in this order, as the key of its text. A name of blanks alone counts as
// empty. The password, the score and the limits are not checked.
const char* GameEditWindow::FindFault() const
{
    if (TrimBlanks(m_name->GetValue()).empty())
        return "strings.system.nogamename";
    if (GetMission() == nullptr)
        return "strings.system.nomission";
    if (ParseInt(m_threat->GetValue()) == 0)
        return "strings.system.nothreat";
    // In an external session the input itself must say 2. Elsewhere any number passes, and
    // WriteKind stores 2 for a duel.
    if (IsOneOf(k_Duel, m_type->GetChoice()) && g_ExternalSession && m_players->GetValue() != 2)
        return "strings.system.noduel";
    return nullptr;
}

void GameEditWindow::WriteWeapons()
{
    for (i32 kind = 0; kind < k_WeaponKinds; ++kind)
        m_setup->SetValidWeapon(kind, m_weapons->GetSelection().Find(kind) == nullptr);
}

// Rules that do not apply to the type get a fixed value, so that nothing remains of an earlier
// type. Type 0, a duel, gets 2 players, the chosen condition and 0 lives; type 3 gets the players
// and lives from the inputs and condition 0.
void GameEditWindow::WriteKind()
{
    const i32 type = m_type->GetChoice();
    const bool isDuel = IsOneOf(k_Duel, type);
    const NetMission* mission = GetMission();
    // The number of teams stays as it is once the game is in session.
    if (!g_InGameSession)
        m_setup->SetTeamCount(IsOneOf(k_HaveTeams, type) ? 2 : 0);
    m_setup->SetGameType(static_cast<u32>(type));
    m_setup->SetMissionCRC(mission != nullptr ? mission->crc : 0);
    m_setup->SetMaxPlayers(static_cast<u16>(isDuel ? 2 : m_players->GetValue()));
    m_setup->SetVictoryCondition(isDuel ? m_condition->GetChoice() : 0);
    m_setup->SetLives(IsOneOf(k_Teams, type) ? m_lives->GetValue() : 0);
}

void GameEditWindow::WriteRecord()
{
    if (!g_InGameSession) {
        // From here on the rules count as settled, and Action_cancelbutton no longer takes the
        // game for one that waits for them.
        m_setup->SetLobby(false);
        g_pNETFunc->LeaveLobbyMark();
    }
    WriteKind();
    m_setup->SetName(m_name->GetValue());
    m_setup->SetPassword(m_password->GetValue());
    m_setup->SetMaxPlayerThreat(ParseInt(m_threat->GetValue()));
    m_setup->SetScoreLimit(ParseInt(m_score->GetValue()));
    m_setup->SetTimeLimit(m_time->GetValue());
    m_setup->SetKillLimit(m_kills->GetValue());
    m_setup->SetStockVehiclesOnly(m_stock->GetValue() == 0);
    m_setup->SetFriendlyFire(m_friendlyFire->GetValue() != 0);
    m_setup->SetDescription("");
    WriteWeapons();
    // Last, when all fields have their new values.
    m_setup->Write();
}

// To the list of games, and to those who are in this one.
void GameEditWindow::HandOn()
{
    // A new game goes to the list only; the steps below are for a record that existed before.
    if (m_setup == &m_newSetup) {
        AddGame(*m_setup);
        return;
    }
    KeepGame(*m_setup);
    if (!IsCurrentGame())
        return;
    // The session's own record is updated only before the game is in session, but the rules are
    // published in both cases.
    if (!g_InGameSession)
        g_pNETFunc->UpdateGameRecord(*m_setup);
    m_setup->Publish();
}

void GameEditWindow::Action_cancelbutton()
{
    if (g_ExternalSession && g_GameSetup.IsLobby()) { // everybody waits for rules that will never come
        // Only the host tells the others; a guest just closes his program.
        if (m_freedom == Freedom::FromLaunchFile)
            SendNetMessage(NetMessage(net_message::k_ConnectionLost), 0);
        CloseProgram();
    } else if (!IsCurrentGame()) {
        KeepGame(*m_setup); // its kind may have changed
    }
    // A later new game takes its barred weapons from this list, so a cancelled choice must not
    // stay in it.
    for (i32 kind = 0; kind < k_WeaponKinds; ++kind)
        m_weapons->DeselectItem(kind);
    TakeOff(*this);
}
