// From the first page of the network to a lobby: connections, servers, and who plays.
#include "core/base/byte_writer.h"
#include "multiplayer/flow.h"
#include "multiplayer/net_shell_test.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"

#include <stdlib.h>

// The last message of one type.
class Heard : public NetListener
{
public:
    explicit Heard(u16 type)
        : m_type(type)
    { }

    bool OnNetMessage(const NetMessage& message) override
    {
        // A later message of the same type replaces the earlier one, so GetLast is empty only
        // until the first arrives.
        if (message.GetType() == m_type)
            m_last.emplace(message);
        return false;
    }
    const std::optional<NetMessage>& GetLast() const { return m_last; }

private:
    const u16 m_type;
    std::optional<NetMessage> m_last;
};

class WayInTest : public NetShellTest
{
protected:
    // Writes the profiles one behind the other, with only the name set. The tests call it before
    // they open the network, so the player page finds them there.
    void WriteProfiles(std::initializer_list<const char*> names)
    {
        ByteWriter file;
        for (const char* name : names) {
            NetPlayerProfile profile;
            profile.SetName(name);
            profile.WriteTo(file);
        }
        WriteGameFile("players.cfg", file.GetBytes());
    }

    // What the server keeps for the local player, as the others get it.
    void ShowWhatOthersSee(ProfileMode mode)
    {
        // The listener exists before the question is asked, so the answer cannot slip by unheard.
        Heard data(net_message::k_PlayerData);
        g_pNETFunc->MonitorPlayers(true, g_pNETFunc->GetCurrentSession().GetKeyData());
        // The request is tried again until it returns 0. The data itself comes later as a message,
        // which is why a second wait follows.
        ASSERT_TRUE(Await([] { return g_pNETFunc->GetPlayerData(g_pNETFunc->GetLocalPlayer()) == 0; }));
        ASSERT_TRUE(Await([&] { return data.GetLast().has_value(); }));
        ShowPeerProfile(g_pNETFunc->GetLocalPlayer(), *data.GetLast(), mode);
    }
};

TEST_F(WayInTest, AFirstVisitTakesAName)
{
    // Ben is in the lobby first, so that his side can later tell whether Ana's name has reached
    // the others.
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    OpenNetwork();
    // No profiles were written, so the editor opens by itself over the player page. The name goes
    // in without a click, and the double click on OK has to end in the lobby with the editor
    // closed.
    Play(R"(
        wait 100
        shot door_connect.png
        doubleclick connectionselectwindow.connectiontypelistbox row 1
        until shown playereditwindow 5000
        expect disabled playerselectwindow.okbutton
        expect hidden playereditwindow.playerthreattextfield
        type "Ana"
        click playereditwindow.playerinfotextfield
        type "Evenings after nine."
        wait 100
        shot door_first_profile.png
        doubleclick playereditwindow.okbutton
        expect shown lobbywindow
        expect hidden playereditwindow
    )");
    ASSERT_TRUE(Await([&] { return ben.FindPlayer("Ana") != nullptr; }));
    g_NetLocalProfile.SetMaxThreat(5000); // more than the last game allowed here
    g_NetLocalProfile.Publish();
    // In this mode the name and text that came back from the server are shown, but the text cannot
    // be changed.
    ShowWhatOthersSee(ProfileMode::View);
    Play(R"(
        expect text playereditwindow.playernametextfield "Ana"
        expect text playereditwindow.playerinfotextfield "Evenings after nine."
        expect disabled playereditwindow.playerinfotextfield
        wait 100
        shot door_peer.png
        click playereditwindow.okbutton
        expect hidden playereditwindow
    )");
}

TEST_F(WayInTest, ANewProfileNeedsAName)
{
    Connect();
    // A single blank is no name, so OK leaves the editor open. The blank stays in the field, which
    // is why "Ana" typed after it reads " Ana". Cancel then throws it all away: no row is added,
    // and there is nothing to edit or delete.
    Play(R"(
        until shown playereditwindow 5000
        click playereditwindow.okbutton
        expect shown playereditwindow
        type " "
        click playereditwindow.okbutton
        expect shown playereditwindow
        type "Ana"
        expect text playereditwindow.playernametextfield " Ana"
        click playereditwindow.cancelbutton
        expect rows playerselectwindow.playernamelistbox 0
        expect disabled playerselectwindow.editbutton
        expect disabled playerselectwindow.deletebutton
        click playerselectwindow.newbutton
        expect text playereditwindow.playernametextfield ""
    )");
}

TEST_F(WayInTest, ProfilesAreChangedDeletedAndKept)
{
    WriteProfiles({ "Ana", "Ben", "Cleo" });
    Connect();
    // "jamin" is typed without a click and lands behind "Ben", which gives "Benjamin". Of the
    // three profiles one is deleted: button1 of the question leaves 3 rows, button0 leaves 2. The
    // double click on delete must not answer the question with its second click.
    Play(R"(
        until shown playerselectwindow 5000
        expect hidden playereditwindow
        expect rows playerselectwindow.playernamelistbox 3
        wait 100
        shot door_players.png

        click playerselectwindow.playernamelistbox "Ben"
        click playerselectwindow.editbutton
        type "jamin"
        wait 100
        shot door_profile.png
        key Enter
        expect shown playerselectwindow
        expect shown playerselectwindow.playernamelistbox "Benjamin"

        click playerselectwindow.playernamelistbox "Ana"
        click playerselectwindow.deletebutton
        key Enter                                       # the button behind the question hears nothing
        wait 100
        shot door_delete.png
        click delplayermsgdialogboxwindow.button1
        expect rows playerselectwindow.playernamelistbox 3
        doubleclick playerselectwindow.deletebutton     # impatient, and still asked
        expect rows playerselectwindow.playernamelistbox 3
        click delplayermsgdialogboxwindow.button0
        expect hidden delplayermsgdialogboxwindow
        expect rows playerselectwindow.playernamelistbox 2
        expect enabled playerselectwindow.okbutton
        close
        again
        wait 100
    )");
    // The program has been closed and started again, so the two rows and the new name can only
    // come from what was saved.
    Connect();
    Play(R"(
        until shown playerselectwindow 5000
        expect rows playerselectwindow.playernamelistbox 2
        doubleclick playerselectwindow.playernamelistbox "Benjamin"
        expect shown lobbywindow
    )");
    EXPECT_EQ(g_NetLocalProfile.GetName(), "Benjamin");
    g_NetLocalProfile.SetDescription("Evenings after nine.");
    KeepProfile(g_NetLocalProfile);
    // The file is read while the program is still running, so KeepProfile has to write at once and
    // not wait for the end.
    EXPECT_TRUE(ReadGameFile("players.cfg").find("Evenings") != std::string::npos) << "the program may be killed";
}

TEST_F(WayInTest, APlayerIsFoundByHisName)
{
    WriteProfiles({ "Ana", "Ben" });
    OpenNetwork();
    NetPlayer player;
    player.SetName("Ben");
    NetPlayerProfile& ben = FindOrAddProfile(player);
    // The addresses are compared, not the contents: a name already known must give the very same
    // profile and no copy.
    EXPECT_EQ(&FindOrAddProfile(player), &ben);
    // Upper and lower case count, so "ben" becomes a profile of its own.
    player.SetName("ben");
    NetPlayerProfile& other = FindOrAddProfile(player);
    EXPECT_NE(&other, &ben);
    EXPECT_EQ(&FindOrAddProfile(player), &other);
    player.SetName("Somebody with a long name");
    NetPlayerProfile& longName = FindOrAddProfile(player);
    // The two long names share their first 23 characters, "Somebody with a long na", and differ
    // after that. They must find the same profile, so nothing beyond that point may count.
    player.SetName("Somebody with a long nation");
    EXPECT_EQ(&FindOrAddProfile(player), &longName);
    Connect();
    // The four rows are Ana, Ben, ben and one for both long names.
    Play("until shown playerselectwindow 5000\nexpect rows playerselectwindow.playernamelistbox 4");
}

// ---- the internet ---------------------------------------------------------------------------------------------------

class InternetWayInTest : public WayInTest
{
protected:
    // One profile is there from the start, so the player page opens without asking for a new name.
    InternetWayInTest() { WriteProfiles({ "Ana" }); }

    // A server where Ana has an account, beside one that is open to all.
    void StartHarbour(u32 offeredUpdate)
    {
        // The accounts come first because their server id is needed twice: Ana's key is made from
        // it, and the line in online.txt carries it. Both must be the same id for her password to
        // match.
        veln::Accounts accounts = veln::Accounts::Make();
        accounts.keys["Ana"] = *veln::MakePublicKey(accounts.serverId, "Ana", "sesame");
        // The port must agree with the one in online.txt below. With 0 as offeredUpdate the tests
        // meet no question about an update, with 7 they do.
        m_harbour.emplace(
            m_machine, m_machine.GetNetwork().Listen(40000, true), LocalServer::Options { accounts, offeredUpdate });
        WriteGameFile("veln/online.txt",
            "internet Internet\n127.0.0.1 0 Open house\nharbour:40000 " + veln::ToHex(accounts.serverId)
                + " Harbour\n");
    }

    // Leads from the first page to the list of servers, chooses Harbour and fills in the name. It
    // ends with the password field clicked, so a test can go on by typing the password at once.
    void FindServers()
    {
        OpenNetwork();
        Play(R"(
            click connectionselectwindow.connectiontypelistbox "INTERNET"
            click connectionselectwindow.okbutton
            until shown serverselectwindow 5000
            until rows serverselectwindow.selectserverlistbox 2 5000
            expect enabled serverselectwindow.okbutton
            click serverselectwindow.selectserverlistbox "Harbour"
            type "Ana"
            click serverselectwindow.passwordtextfield
        )");
    }

    // Optional, so that a test can start the server late and take it away with reset.
    std::optional<LocalServer> m_harbour;
};

TEST_F(InternetWayInTest, ARefusedPlayerMayTryAgain)
{
    StartHarbour(0);
    FindServers();
    // "sesam" lacks one letter and is refused. "sesame" is then typed whole without clearing the
    // field, so it has to replace the refused word; behind it, it would read "sesamsesame" and
    // fail again.
    Play(R"(
        type "sesam"
        wait 100
        shot door_servers.png
        doubleclick serverselectwindow.okbutton
        wait 500
        expect text serverselectwindow.passwordstatictext "The password does not match."
        expect enabled serverselectwindow.okbutton
        type "sesame"
    )");
    // The server is held still so that the time of waiting can be looked at: the complaint must be
    // gone, and OK must stay disabled until an answer comes.
    m_harbour->Freeze();
    Play(R"(
        key Enter
        wait 200
        expect text serverselectwindow.passwordstatictext "Password"
        expect disabled serverselectwindow.okbutton
    )");
    m_harbour->Thaw();
    // The three Backspaces take away "Ana", and Harbour then complains about the name while the
    // password label goes back to normal. Open house accepts the same player without one. The
    // cancel buttons lead back page by page to the splash screen.
    Play(R"(
        until shown playerselectwindow 5000

        click playerselectwindow.cancelbutton           # one step back at a time
        until rows serverselectwindow.selectserverlistbox 2 5000
        expect disabled serverselectwindow.okbutton     # the session layer rests a little
        until enabled serverselectwindow.okbutton 2000
        click serverselectwindow.selectserverlistbox "Harbour"
        click serverselectwindow.usernametextfield
        key Backspace
        key Backspace
        key Backspace
        key Enter
        wait 500
        expect text serverselectwindow.usernamestatictext "This server wants a name."
        expect text serverselectwindow.passwordstatictext "Password"
        click serverselectwindow.selectserverlistbox "Open house"
        click serverselectwindow.okbutton               # this one lets everybody in
        until shown playerselectwindow 5000
        click playerselectwindow.cancelbutton
        doubleclick serverselectwindow.cancelbutton
        until shown connectionselectwindow 5000
        click connectionselectwindow.backbutton
        expect shown splash_multi_player
    )");
}

TEST_F(InternetWayInTest, AServerThatHasGoneIsNotOfferedAgain)
{
    StartHarbour(0);
    FindServers();
    Play("key Escape\nclick escape.bkgnd.splash\nuntil shown splash_multi_player 5000");
    // The server ends only after the player has left the network page. On the next visit one of
    // the two rows must be missing, so the old list may not simply be shown again.
    m_harbour.reset();
    Play(R"(
        click splash_multi_player.enter
        click connectionselectwindow.connectiontypelistbox "INTERNET"
        click connectionselectwindow.okbutton
        until shown serverselectwindow 5000
        until rows serverselectwindow.selectserverlistbox 1 5000
        expect enabled serverselectwindow.okbutton
    )");
}

TEST_F(InternetWayInTest, AnUpdateCanWait)
{
    StartHarbour(7);
    FindServers();
    // The password is right, but the update is asked about first. Button1 puts it off, and the
    // login goes on to the player page without a second click on OK.
    Play(R"(
        type "sesame"
        click serverselectwindow.okbutton
        expect shown needupdatedialogboxwindow
        wait 100
        shot door_update.png
        click needupdatedialogboxwindow.button1
        expect hidden needupdatedialogboxwindow
        until shown playerselectwindow 5000
    )");
}

TEST_F(InternetWayInTest, AnUpdateEndsTheProgram)
{
    // Cleared first, so that the value found at the end was set during this test and not left over
    // from the surroundings.
    unsetenv("szUpdaterSkipIntro");
    StartHarbour(7);
    FindServers();
    // No password is typed here, and the question comes all the same. Button0 ends the program,
    // and the script starts it again.
    Play(R"(
        click serverselectwindow.okbutton
        click needupdatedialogboxwindow.button0
        again
        expect shown splash_multi_player
    )");
    EXPECT_STREQ(getenv("szUpdaterSkipIntro"), "true");
}

// ---- the connection goes --------------------------------------------------------------------------------------------

TEST_F(InternetWayInTest, ALostConnectionLeadsBackToTheFirstPage)
{
    StartHarbour(7);
    const char* const k_LocalPlayers = "click connectionselectwindow.connectiontypelistbox \"LOCAL NETWORK\"\n"
                                       "click connectionselectwindow.okbutton\n"
                                       "until shown playerselectwindow 5000\n";
    const std::string k_Servers = "click connectionselectwindow.connectiontypelistbox \"INTERNET\"\n"
                                  "click connectionselectwindow.okbutton\n"
                                  "until rows serverselectwindow.selectserverlistbox 2 5000\n"
                                  "click serverselectwindow.selectserverlistbox \"Harbour\"\n";
    // Each place has a way from the first page, the steps that open something further, and the
    // window that must be open when the connection goes. The same window must be hidden
    // afterwards.
    const struct
    {
        std::string way;
        const char *steps, *over;
    } k_Places[] = {
        { k_LocalPlayers, "", "playerselectwindow" },
        { k_LocalPlayers, "click playerselectwindow.newbutton", "playereditwindow" },
        { k_LocalPlayers, "click playerselectwindow.deletebutton", "delplayermsgdialogboxwindow" },
        { k_Servers, "", "serverselectwindow" },
        { k_Servers, "click serverselectwindow.okbutton", "needupdatedialogboxwindow" },
        { k_Servers, "click serverselectwindow.okbutton", "needupdatedialogboxwindow" }, // can be asked again
    };
    // The network is opened only once. Each round relies on the last one having led back to the
    // page of connections, where the next way begins.
    OpenNetwork();
    for (const auto& place : k_Places) {
        SCOPED_TRACE(place.over);
        Play(place.way + place.steps + "\nexpect shown " + place.over);
        plat::MemoryNetwork& network = m_machine.GetMemoryNetwork();
        // Goes through the connections by number, since the test does not ask which of them
        // carries the open page.
        for (std::size_t i = 0; i < network.CountConnections(); ++i)
            network.Cut(i);
        Play(std::string("until shown connectionselectwindow 5000\nexpect hidden ") + place.over);
        // Without the page of connections the next round could not begin, so the first failure
        // ends the test.
        ASSERT_FALSE(HasFailure());
    }
}

// ---- profiles in a game ---------------------------------------------------------------------------------------------

TEST_F(WayInTest, ACaptainGrantsNoMoreThanHisTeamHas)
{
    WriteProfiles({ "Ana" });
    Connect();
    Play("until shown playerselectwindow 5000\nclick playerselectwindow.okbutton");
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    // Listens through all the cases and keeps the last grant, so a refused case must not be judged
    // by its content.
    Heard granted(net_message::k_ThreatAllowance);
    // Without teams the limit is that of one player, here 1000. With teams it is multiplied by the
    // players of one team: 30 players in 2 teams are 15 each, and 15 times 1000 allows 15000 but
    // not 15001. In the last case 30,000 times 2,000,000,000 is far more than 32 bits hold, and a
    // limit that wrapped round could refuse the 9999999.
    const struct
    {
        const char* typed;
        i32 most;
        u16 players;
        u32 teams;
        std::optional<i32> sent; // none: refused
    } k_Cases[] = {
        { "1000", 1000, 10, 0, 1000 },
        { "1001", 1000, 10, 0, {} },
        { "12abc", 1000, 10, 0, 12 },
        { "", 1000, 10, 0, 0 },
        { "15000", 1000, 30, 2, 15000 },
        { "15001", 1000, 30, 2, {} },
        { "9999999", 2'000'000'000, 60'000, 2, 9999999 },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.typed);
        // The limits are set before the window is shown, so each case opens it under its own
        // rules.
        g_GameSetup.SetMaxPlayerThreat(c.most);
        g_GameSetup.SetMaxPlayers(c.players);
        g_GameSetup.SetTeamCount(c.teams);
        ShowWhatOthersSee(ProfileMode::Grant);
        Play("click playereditwindow.playerthreattextfield");
        // Clears the field by as many strokes as the limit of one player has digits: four for
        // 1000, ten for 2000000000. Digits left over would mix with what is typed next.
        for (std::size_t i = 0; i < std::to_string(c.most).size(); ++i)
            TapKey("Backspace");
        Type(c.typed);
        Play("wait 100\nshot door_allowance.png\nclick playereditwindow.okbutton");
        if (c.sent) {
            EXPECT_EQ(ByteReader(granted.GetLast()->GetData()).ReadI32(), *c.sent);
        }
        // A refusal shows only in the window staying open; an accepted grant closes it.
        Play(c.sent ? "expect hidden playereditwindow" : "expect shown playereditwindow");
    }
}
