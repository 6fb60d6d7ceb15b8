// The rules of a game, over the page that asks for them: of one that is kept on this machine, or of that where the
// player is. Who does not host that one can only look.
#pragma once

#include "multiplayer/net_window.h"
#include "net/game_setup.h"

class ChoiceBox;
class ShellTextField;
class ValueSpinner;
class ozu_ListBox;
class ozu_TextBox;
struct NetMission;

class GameEditWindow : public NetWindow
{
public:
    explicit GameEditWindow(i32* result);
    ~GameEditWindow() override;

    void SetRecord(nf_GameSetup* setup); // before it is shown. The caller's, changed in place; null: a new one

    void SetParent(ozu_Region* parent) override;

private:
    // How much the player can change. Each allows all that the one before does.
    enum class Freedom {
        None,           // a guest
        OpenGame,       // its host: the others have come for the rest
        FromLaunchFile, // the same, before the others know any rules
        All             // a game that is not open
    };
    struct Input
    {
        ozu_Control* control;
        Freedom needed;
    };

    void FillLists();
    void Action_typedropdown();
    void Action_okbutton();
    void Action_cancelbutton();

    Freedom GetFreedom() const;
    bool IsCurrentGame() const { return m_setup == &g_GameSetup; }
    void ShowRecord();
    void ShowType(i32 type); // what its rules are, and its missions
    void ShowBriefing();
    const NetMission* GetMission() const;

    const char* FindFault() const; // the text that tells it; null: there is none
    void WriteRecord();
    void WriteKind(); // with what depends on it
    void WriteWeapons();
    void HandOn();

    nf_GameSetup m_newSetup;
    nf_GameSetup* m_setup = &m_newSetup;
    Freedom m_freedom = Freedom::All;

    std::vector<Input> m_inputs;
    ShellTextField *m_name = nullptr, *m_password = nullptr, *m_threat = nullptr, *m_score = nullptr;
    ChoiceBox *m_type = nullptr, *m_map = nullptr, *m_condition = nullptr;
    ValueSpinner *m_players = nullptr, *m_time = nullptr, *m_kills = nullptr, *m_lives = nullptr, *m_stock = nullptr,
                 *m_friendlyFire = nullptr;
    ozu_ListBox* m_weapons = nullptr; // a chosen one is barred
    ozu_TextBox* m_briefing = nullptr;
};
