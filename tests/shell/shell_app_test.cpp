// What pages rely on: windows by their numbers, rows of lists, page steps and the way back, missions in a folder.
#include "shell/shell_app.h"

#include "controls/list_box.h"
#include "gamedata/mission_database.h"
#include "gamedata/pilot_roster.h"
#include "media/input/mouse.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/page_loading.h"
#include "shell/small_game_test.h"
#include "ui/app.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <gmock/gmock.h>

#include <cstring>

class ShellAppTest : public SmallGameTest
{
protected:
    ShellAppTest()
    {
        g_pShellApp = &m_app;
        m_app.ReadShellConfig("kx3shell.cfg");
        if (m_app.Initialize() != 0)
            throw std::runtime_error("the shell does not start");
    }
    ~ShellAppTest() override
    {
        m_app.Cleanup();
        g_pShellApp = nullptr;
    }

    void Run(u32 ms) override
    {
        for (const u32 start = plat::NowMs(); plat::NowMs() - start < ms;)
            m_app.GetApp()->RunFrame();
    }

    IdList GetShown()
    {
        IdList shown;
        for (i32 id = 0; id < window_id::k_Count; ++id) {
            if (m_app.GetWindows().IsWindowShown(id))
                shown.push_back(id);
        }
        return shown;
    }

    // All that a step back needs to know.
    static auto GetSteps() { return std::pair { g_Pages, g_OpenWindows }; }

    void GoBack() { Action_back(m_app); }

    i32 m_result = 0;
    ShellApp m_app { &m_result, 0, "kx3shell", 640, 480, 16, &m_record };
};

// ---- the registry ---------------------------------------------------------------------------------------------------

TEST_F(ShellAppTest, AWindowIsBuiltWhenItIsFirstShown)
{
    m_app.GetWindows().HideWindowById(window_id::k_Escape);
    EXPECT_TRUE(m_app.GetWindows().IsWindowHidden(window_id::k_Escape));
    EXPECT_EQ(m_app.GetWindows().GetWindow(window_id::k_Escape), nullptr);

    m_app.GetWindows().ShowWindowById(window_id::k_Escape);
    const ozu_Window* window = m_app.GetWindows().GetWindow(window_id::k_Escape);
    ozu_Control* button = m_app.GetWindows().GetControl(control_id::k_Escape_BkgndExit);
    ASSERT_NE(button, nullptr);

    // The whole tree goes and comes: what hides with its window must not stay behind.
    m_app.GetWindows().HideWindowById(window_id::k_Escape);
    EXPECT_TRUE(button->IsHidden());
    m_app.GetWindows().ShowWindowById(window_id::k_Escape);
    EXPECT_FALSE(button->IsHidden());
    EXPECT_EQ(m_app.GetWindows().GetWindow(window_id::k_Escape), window);

    m_app.GetWindows().DestroyAllWindows();
    EXPECT_EQ(m_app.GetWindows().GetWindow(window_id::k_Escape), nullptr);
    EXPECT_EQ(m_app.GetWindows().GetControl(control_id::k_Escape_BkgndExit), nullptr);
}

TEST_F(ShellAppTest, NumbersAndBlocksThatNothingHasDoNoHarm)
{
    const i32 k_Windows[] = { -1, 204, window_id::k_Count, 100000, window_id::k_SmLogo };
    for (const i32 id : k_Windows) { // the layout has no logo
        m_app.GetWindows().ShowWindowById(id);
        m_app.GetWindows().RaiseWindowById(id);
        m_app.GetWindows().HideWindowById(id);
        EXPECT_EQ(m_app.GetWindows().GetWindow(id), nullptr) << id;
        EXPECT_FALSE(m_app.GetWindows().IsWindowShown(id)) << id;
    }
    EXPECT_EQ(m_app.GetWindows().GetControl(-1), nullptr);
    EXPECT_EQ(m_app.GetWindows().GetControl(control_id::k_Count), nullptr);
    Run(20);
}

TEST_F(ShellAppTest, RowsAreFoundByTheirWholeText)
{
    constexpr i32 k_List = control_id::k_DbrfBody_Body;
    const auto add = [&](const char* text, i32* row = nullptr, bool asCell = false) {
        return m_app.GetWindows().AddListItem(row, k_List, list_item_id::k_CharacterListboxText, text, nullptr, asCell);
    };
    EXPECT_EQ(add("nowhere"), -1);
    m_app.GetWindows().ShowWindowById(window_id::k_DbrfBody);
    const i32 before = g_nLiveObjects;
    for (const char* text : { "Alphabet", "beta", "Alpha" })
        EXPECT_EQ(add(text), 0);
    const auto& list = *m_app.GetWindows().GetControl<ozu_ListBox>(k_List);

    m_app.GetWindows().RemoveListItem(k_List, "alpha");
    m_app.GetWindows().RemoveListItem(k_List, "Alphabets");
    EXPECT_EQ(list.GetRowCount(), 3);
    m_app.GetWindows().RemoveListItem(k_List, "Alphabet");
    ASSERT_EQ(list.GetRowCount(), 2);
    EXPECT_STREQ(list.GetItem(0)->GetText(), "beta");
    EXPECT_EQ(list.GetSelectedIndex(), 1);

    i32 row = 0;
    add("Gamma", &row);
    i32 cell = row;
    add("a cell of the last row", &cell, true);
    EXPECT_EQ(list.GetRowCount(), 3);
    EXPECT_EQ(list.GetItem(2)->GetChildCount(), 1u);
    m_app.GetWindows().ClearListItems(k_List);
    EXPECT_EQ(list.GetRowCount(), 0);
    EXPECT_EQ(g_nLiveObjects, before); // cells, too
}

// ---- page steps -----------------------------------------------------------------------------------------------------

TEST_F(ShellAppTest, EachStepBackUndoesOneStep)
{
    ShowFirstPage(m_app, false);
    const auto menuSteps = GetSteps();
    const IdList menu = GetShown();
    Action_splash_credit(m_app);
    const auto creditSteps = GetSteps();
    const IdList credits = GetShown();
    EXPECT_EQ(credits, (IdList { window_id::k_CreditBox, window_id::k_CreditBack }));

    ToggleEscapeWindow(m_app);
    OpenShellWindow(m_app, window_id::k_Back, 2); // as the sound page would
    g_OpenPopupWindowId = window_id::k_BackCharacterScrn;
    EXPECT_EQ(GetShown().size(), credits.size() + 2);
    ToggleEscapeWindow(m_app); // closes both
    EXPECT_EQ(GetSteps(), creditSteps);
    EXPECT_EQ(GetShown(), credits);
    EXPECT_EQ(g_OpenPopupWindowId, -1);
    EXPECT_FALSE(IsEscapeOpen());

    GoBack();
    EXPECT_EQ(GetSteps(), menuSteps);
    EXPECT_EQ(GetShown(), menu);
}

// It may have left with a step back.
TEST_F(ShellAppTest, EscapeUnwindsOnlyWhatTheEscapeWindowOpened)
{
    ShowFirstPage(m_app, false);
    const auto menuSteps = GetSteps();
    ToggleEscapeWindow(m_app);
    Action_back(m_app);
    EXPECT_EQ(GetSteps(), menuSteps);
    ToggleEscapeWindow(m_app);
    EXPECT_TRUE(IsEscapeOpen());
    ToggleEscapeWindow(m_app);
    EXPECT_EQ(GetSteps(), menuSteps);
}

TEST_F(ShellAppTest, AStepMayKeepAPartOfThePage)
{
    ShowFirstPage(m_app, false);
    Action_splash_credit(m_app);
    const auto creditSteps = GetSteps();
    const IdList credits = GetShown();

    ChangePage(m_app, 0, { window_id::k_CreditBox }, { window_id::k_Back });
    EXPECT_EQ(g_OpenWindows, (IdList { window_id::k_CreditBack, window_id::k_Back }));
    EXPECT_EQ(GetShown(), (IdList { window_id::k_Back, window_id::k_CreditBack }));
    RecordWindow(m_app, window_id::k_Exit);
    RecordWindow(m_app, window_id::k_Exit);
    RecordWindow(m_app, window_id::k_DbrfBody);
    UnrecordWindow(m_app, window_id::k_DbrfBody);
    EXPECT_EQ(GetShown(), (IdList { window_id::k_Exit, window_id::k_Back, window_id::k_CreditBack }));

    GoBack();
    EXPECT_EQ(GetShown(), credits);
    EXPECT_EQ(GetSteps().first, creditSteps.first);
    EXPECT_THAT(g_OpenWindows, testing::UnorderedElementsAreArray(credits));
}

TEST_F(ShellAppTest, WithoutAPageThereIsNoWayBack)
{
    RecordWindow(m_app, window_id::k_Back);
    UnrecordWindow(m_app, window_id::k_Back);
    GoBack();
    EXPECT_EQ(GetShown(), IdList {});
}

TEST_F(ShellAppTest, TheMainMenuIsReachedFromAnywhere)
{
    ShowFirstPage(m_app, false);
    const auto menuSteps = GetSteps();
    const IdList menu = GetShown();
    Action_splash_credit(m_app);
    m_app.SetFlag(app_flag::k_InstantAction, true);
    ToggleEscapeWindow(m_app);
    Action_MainMenu(m_app);
    EXPECT_EQ(GetSteps(), menuSteps);
    EXPECT_EQ(GetShown(), menu);
    EXPECT_FALSE(m_app.GetFlag(app_flag::k_InstantAction));
    EXPECT_EQ(m_app.GetMusic().GetTrack(), asset::k_MenuMusic);
}

TEST_F(ShellAppTest, MultiplayerLeavesOneMainMenuBehind)
{
    ShowFirstPage(m_app, false);
    const IdList menu = GetShown();
    Action_splash_credit(m_app);
    for (i32 i = 0; i < 2; ++i) {
        TakeStep(m_app, { 0, {}, g_OpenWindows, {} }); // as the button that leads there does
        SetNetShellActive();
        EXPECT_TRUE(m_app.GetFlag(app_flag::k_Multiplayer));
        ReturnToMainShell();
        EXPECT_FALSE(m_app.GetFlag(app_flag::k_Multiplayer));
        EXPECT_EQ(GetShown(), menu);
        EXPECT_EQ(g_Pages.size(), 1u);
        EXPECT_EQ(m_app.GetMusic().GetTrack(), asset::k_MenuMusic);
    }
}

TEST_F(ShellAppTest, PagesArePutTogetherBehindTheLoadingScreen)
{
    constexpr i32 k_Windows[] = { window_id::k_Exit, window_id::k_Back, window_id::k_CreditBack, -1 };
    m_app.GetWindows().ShowWindowById(window_id::k_Back);
    PrebuildWindows(m_app, k_Windows);
    EXPECT_NE(m_app.GetWindows().GetWindow(window_id::k_CreditBack), nullptr);
    EXPECT_EQ(GetShown(), IdList { window_id::k_Back }); // was there before
    EXPECT_EQ(g_pUI->GetMouse()->GetSuspendDepth(), 0);
}

TEST_F(ShellAppTest, APopupOpensAtThePointerAsFarAsItFits)
{
    const struct
    {
        POINT pointer;
        i32 width, height;
        RECT place;
    } k_Cases[] = {
        { { 100, 50 }, 200, 100, { 100, 50, 300, 150 } },
        { { 600, 400 }, 200, 100, { 440, 380, 640, 480 } },
        { { 600, 400 }, 100, 900, { 540, 0, 640, 480 } },
        { { 10, 20 }, 900, 100, { 0, 20, 640, 120 } },
    };
    for (const auto& c : k_Cases) {
        i32 result = 0;
        const std::unique_ptr<ozu_Window> window(
            Make<ozu_Window>(&result, ozu_UniqueId(), 0, 0, c.width, c.height, 0u, 4u));
        g_pUI->AddWindow(window.get());
        g_pUI->GetMouse()->SetPosition(&c.pointer);
        FitPopupOnScreen(window.get());
        EXPECT_EQ(window->GetRect(), c.place);
        g_pUI->RemoveWindow(window->GetId());
    }
}

TEST_F(ShellAppTest, OnePopupIsOpenAtATime)
{
    OpenPopup(m_app, window_id::k_Back);
    OpenPopup(m_app, window_id::k_CreditBack);
    EXPECT_EQ(GetShown(), IdList { window_id::k_CreditBack });
    ClosePopup(m_app);
    EXPECT_EQ(GetShown(), IdList {});
}

// ---- music ----------------------------------------------------------------------------------------------------------

TEST_F(ShellAppTest, ATrackIsPlayedByItsNumber)
{
    m_app.GetMusic().StopTrack();
    m_app.GetMusic().PlayTrack(asset::k_MenuMusic, false);
    EXPECT_EQ(GetHeard().size(), 0u);
    m_app.GetMusic().PlayTrack(asset::k_MissionMusic, true); // the game has none
    EXPECT_EQ(m_app.GetMusic().GetTrack(), asset::k_MenuMusic);
    m_app.GetMusic().ChangeTrack(asset::k_MenuMusic);
    ASSERT_EQ(GetHeard(), std::vector<std::string> { "music" });
    EXPECT_TRUE(m_machine.GetSound().GetPlays()[0].looped);
    m_app.GetMusic().StopTrack();
    EXPECT_EQ(m_app.GetMusic().GetTrack(), Music::k_NoTrack);
    EXPECT_FALSE(m_machine.GetSound().GetPlays()[0].playing);
}

// ---- missions in a folder -------------------------------------------------------------------------------------------

TEST_F(ShellAppTest, MissionsForOnePlayerAreListed)
{
    const auto write = [&](const std::string& name, u32 offset, char flags) {
        std::string file(12 + offset, '\0');
        std::memcpy(file.data() + 8, &offset, sizeof offset);
        file.resize(offset + 8);
        file += "Title of " + name + '\0' + "more" + '\0' + std::string(65, 'x') + flags + std::string(300, '\0');
        WriteGameFile("mission/" + name + ".ann", file);
    };
    for (const char* name : { "one", "two", "short", "wild", "long" })
        WriteGameFile(std::string(name) + ".MSN", "any");
    write("one", 4, 3);
    write("two", 100, 1);      // for several players
    write("unfinished", 4, 2); // without its mission
    WriteGameFile("mission/short.ann", "short");
    WriteGameFile("mission/wild.ann", std::string(400, '\xFF')); // points far behind itself
    WriteGameFile("mission/long.ann",
        std::string("\0\0\0\0\0\0\0\0\4\0\0\0", 12) + std::string(400, '\xFF')); // names that do not end

    m_app.GetData().LoadMissionData();
    const auto& missions = m_app.GetData().GetMissionList()->GetEntries();
    ASSERT_EQ(missions.size(), 1u);
    EXPECT_EQ(missions[0].key, "one");
    EXPECT_EQ(missions[0].displayName, "Title of one");
    EXPECT_EQ(missions[0].resourceName, "one");
}

// ---- files of the player

TEST_F(ShellAppTest, ThePlayerIsToldThatHisListOfPilotsIsNotWrittenOver)
{
    const std::string damaged = "cannot be read";
    WriteGameFile("CHINVTRY.TXT", damaged);
    WriteGameFile("CHINVTRY.BAK\\in the way", "");
    m_app.GetData().LoadCharacterData();
    PilotRoster& roster = *m_app.GetData().GetRoster();
    roster.AddNewPilot();
    EXPECT_EQ(roster.SavePilot("Ana", false), 0);
    EXPECT_EQ(roster.Save("CHINVTRY"), PilotRoster::k_NotWritten);
    m_app.TellWhatWasNotSaved();

    const auto boxes = m_machine.GetWindows().GetBoxes();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_THAT(boxes[0].text, testing::StartsWith("CHINVTRY.TXT is damaged"));
    EXPECT_EQ(ReadGameFile("CHINVTRY.TXT"), damaged);
}
