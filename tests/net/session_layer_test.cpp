// What the session layer makes of refusals, faults and forged messages.
#include "net/dp/login.h"
#include "net/window.h"
#include "support/bytes.h"
#include "support/server_test.h"

using namespace net_state;

// Adds the two steps that most tests here begin with. Both drive only the given window. A Peer
// that has to move as well must be handed to PlayUntil by the test itself.
class SessionLayerTest : public ServerTest
{
protected:
    // The window in a game of its own.
    void CreateGame(Window& window, const NetGameRecord& game)
    {
        // The lobby comes first, and the game is asked for only from there. A failed ASSERT leaves
        // just this helper and not the calling test, which runs on with a window that is in no
        // game.
        window.EnterLobby();
        ASSERT_TRUE(PlayUntil(window, {}, [&] { return window.IsInLobby(); }));
        EXPECT_EQ(window->CreateGame(game), 0);
        ASSERT_TRUE(PlayUntil(window, {}, [&] { return window.IsInGame(); }));
    }

    void Play(Window& window, u32 ms)
    {
        // The condition is only that time has passed, so the result of PlayUntil says nothing and
        // is dropped. The unsigned difference stays right even if the clock wraps around.
        const u32 start = plat::NowMs();
        PlayUntil(window, {}, [&] { return plat::NowMs() - start >= ms; });
    }
};

// ---- the end of a connection ----------------------------------------------------------------------------------------

TEST_F(SessionLayerTest, ALostConnectionIsToldOnceWhereverThePlayerIs)
{
    enum Fault { Killed, Cut, Frozen };
    enum Place { Lobby, Game, OnTheWay };
    for (const Fault fault : { Killed, Cut, Frozen }) {
        for (const Place place : { Lobby, Game, OnTheWay }) {
            SCOPED_TRACE(testing::Message() << "fault " << fault << ", place " << place);
            // Each of the nine rounds needs a server of its own, because the round before has
            // killed, cut off or frozen the last one. Ana is declared after it and is gone again
            // before the next round replaces it.
            m_server.reset();
            m_server.emplace(m_machine);
            Window ana("Ana");
            if (place == Game) {
                CreateGame(ana, MakeGameRecord("Dawn"));
            } else {
                ana.EnterLobby();
                ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.IsInLobby(); }));
            }
            // Arrival in the game is not waited for. Only 500 ms pass between the request and the
            // fault, and nothing checks how far the request has come.
            if (place == OnTheWay) {
                ana->CreateGame(MakeGameRecord("Dawn"));
                Play(ana, 500);
            }
            // The counts below must begin at the fault, without the messages of the way here.
            ana.Forget();

            const u32 start = plat::NowMs();
            if (fault == Killed)
                m_server.reset();
            else if (fault == Cut)
                CutLastConnection();
            else
                m_server->Freeze();
            ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana->GetState() == k_Idle; }));
            // One limit holds for all three faults, measured from just before the fault. It is an
            // upper bound only, so a loss noticed at once passes too.
            EXPECT_LE(plat::NowMs() - start, 20'100u);
            // Three more seconds after the state has become idle, so that a second report of the
            // same loss would still be counted.
            Play(ana, 3000);
            EXPECT_EQ(ana.Count(net_message::k_ConnectionLost), 1u);
            EXPECT_EQ(ana->GetState(), k_Idle);
            EXPECT_FALSE(g_InGameSession || ana->IsHost());
            EXPECT_EQ(ana->LeaveGame(), 0);
            EXPECT_EQ(ana->GetState(), k_Idle) << "there is nothing to leave";
        }
    }
}

TEST_F(SessionLayerTest, WhoTurnsBackWhileConnectingIsNotConnected)
{
    // Two ways in which a connection does not come about: the player turns back, or there is no
    // server. Nothing steps the window between the first three calls, so the second Connect and
    // LeaveServer both meet the first attempt while it is under way.
    Window ana("Ana");
    const NetTransport& lan = *ana->GetTransports().GetAt(0);
    EXPECT_EQ(ana->Connect(lan), 0);
    EXPECT_EQ(ana->Connect(lan), NETFunc::k_Refused) << "a second click";
    EXPECT_EQ(ana->LeaveServer(), 0);
    ana->WaitUntilIdle();
    // The attempt that was given up must not leave a session behind when it ends.
    EXPECT_EQ(ana->GetSession(), nullptr);

    m_server.reset();
    // Connect returns 0 even without a server, as it only starts the attempt. The failure comes
    // later, as the idle state and a message.
    EXPECT_EQ(ana->Connect(lan), 0);
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana->GetState() == k_Idle; }));
    // Nothing was forgotten since the start of the test, so this one message also shows that
    // turning back was not reported as a loss.
    EXPECT_EQ(ana.Count(net_message::k_ConnectionLost), 1u);
}

TEST_F(SessionLayerTest, WhatCannotBeSentIsNotToldHereEither)
{
    Window ana("Ana");
    CreateGame(ana, MakeGameRecord("Dawn"));
    Play(ana, 100);
    ana.Forget();
    // The three calls follow the cut without a step between them, so each must report the failure
    // through its own return value.
    CutLastConnection();
    EXPECT_NE(ana->SendSessionDescription(MakeGameRecord("Noon")), 0);
    EXPECT_NE(ana->SendGameRules(MakeGameRecord("Noon")), 0);
    EXPECT_NE(ana->SendAIPlayer({}), 0);
    // One step lets messages that the calls might have queued for the window reach its counts.
    // They must stay at 0, or the host would see a change that nobody else has received.
    ana.Step();
    EXPECT_EQ(ana.Count(net_message::k_Description), 0u);
    EXPECT_EQ(ana.Count(net_message::k_Rules), 0u);
    EXPECT_EQ(ana->GetAIPlayers().GetCount(), 0u);
}

// ---- what others may say --------------------------------------------------------------------------------------------

TEST_F(SessionLayerTest, OthersAreHeardOnlyWithWhatTheyMaySay)
{
    Window ana("Ana");
    CreateGame(ana, MakeGameRecord("Dawn", 2));
    // Ben is a Program and not a Peer, so the test itself writes every byte that he sends.
    Program ben;
    Enter(ben, ana->GetCurrentSession().GetBlock(), "Ben");
    Play(ana, 100);
    ASSERT_EQ(ana.CountPlayers(), 2u);

    const std::string block(95, '\0');
    // Both are 55 bytes, zero except for the first. That is the low byte of Ben's id in own and
    // one more in other: for id 2 they begin with 2 and 3. The second byte stays zero, so this
    // fits only ids below 256.
    std::string own(55, '\0'), other(own);
    own[0] = other[0] = static_cast<char>(ben.id);
    ++other[0];
    // Payloads with zero bytes are given with their length, since a plain literal would end at the
    // first zero. "phello" is six bytes without an end and is not heard; the same text with length
    // 7 brings its zero along and is.
    const struct
    {
        u16 type;
        std::string payload;
        // A running total for the type and not the result of one row, because Forget is called
        // only once before the loop. The repeated introduction leaves it at 1, and the last chat
        // line takes it from 1 to 2. Rows of one type therefore depend on their order.
        std::size_t heard;
    } k_Cases[] = {
        { net_message::k_Description, block, 0 }, // only the host's
        { net_message::k_Rules, "a", 0 },
        { net_message::k_Captain, "\1", 0 },
        { net_message::k_NewTeam, "\1", 0 },
        { net_message::k_AIPlayer, "\1\1\1", 0 },
        { net_message::k_ConnectionLost, "", 0 },
        { net_message::k_SetData, "a", 0 }, // also his captain's, who is not Ben
        { net_message::k_CaptainKicks, "", 0 },
        { net_message::k_Launch, "", 0 }, // only her own
        { net_message::k_LoggedIn, "", 0 },
        { net_message::k_Kicked, "", 0 },
        { net_message::k_IsHostNow, "", 0 },
        { net_message::k_Introduction, own.substr(1), 0 }, // too short
        { net_message::k_Introduction, other, 0 },
        { net_message::k_Introduction, own, 1 },
        { net_message::k_Introduction, own, 1 }, // once
        { net_message::k_Statistics, std::string("\0\0", 2) + other.substr(0, 4), 0 },
        { net_message::k_Statistics, std::string("\0\0", 2) + own.substr(0, 4), 1 },
        { net_message::k_FirstCamouflage, "blue", 0 }, // without its end
        { net_message::k_SecondCamouflage, std::string("blue\0", 5), 1 },
        { net_message::k_ThreatAllowance, std::string("\x20\3\0\0", 4), 0 }, // he is not her captain
        { net_message::k_Chat, std::string("serror\0e", 8), 0 },
        { net_message::k_Chat, "phello", 0 },
        { net_message::k_Chat, std::string("phello\0", 7), 1 },
        { net_message::k_Chat, std::string("?again\0", 7), 2 },
    };
    ana.Forget();
    const auto say = [&](u16 type, std::string_view payload) {
        // The type goes in front of the payload with its low byte first, so 0x1F6E is sent as 6E
        // 1F.
        const std::string start { static_cast<char>(type), static_cast<char>(type >> 8) };
        EXPECT_EQ(ben.Send(0, start + std::string(payload)), 0);
        Play(ana, 50);
    };
    for (const auto& c : k_Cases) {
        say(c.type, c.payload);
        EXPECT_EQ(ana.Count(c.type), c.heard) << std::hex << c.type << " " << c.payload;
    }
    // The first character of a chat payload, here 'p' or '?', does not belong to the text shown.
    // The two refused payloads have left no line either.
    EXPECT_THAT(ana.GetLines(), testing::ElementsAre("Ben: hello", "Ben: again"));
    EXPECT_TRUE(ana.IsInGame());
    // The description Ben sent was all zeros. Had it been taken, the name would be gone.
    EXPECT_EQ(ana->GetCurrentSession().GetName(), "Dawn");

    // Her captain may do more, and that is Ben now.
    const auto setFlags = [&](u8 flags) {
        // A Program does not act on what it is told, so the test has to publish Ben's team and
        // mark for him.
        EXPECT_EQ(veln::dpSetPlayerBlob(ben, ben.id, { &flags, 1 }), 0);
        Play(ana, 50);
    };
    // The order matters: Ben enters team 1, Ana names him its captain, and only then does he carry
    // the mark. Now the k_CaptainKicks that was refused in the table gets through, and it reaches
    // Ana as k_Kicked.
    setFlags(1);
    EXPECT_EQ(ana->SetTeamCaptain(*ana.FindPlayer("Ben")), 0);
    setFlags(1 | veln::k_IsCaptain);
    say(net_message::k_CaptainKicks, "");
    EXPECT_EQ(ana.Count(net_message::k_Kicked), 1u);
    EXPECT_FALSE(ana.IsInGame());
}

TEST_F(SessionLayerTest, AServerCannotSpeakForThePlayerHere)
{
    Window ana("Ana");
    CreateGame(ana, MakeGameRecord("Dawn", 2));
    // The gatekeeper is asked directly here, without a packet crossing the network.
    NetGatekeeper gatekeeper(ana->GetTeams(), g_NetLocalPlayer, g_hNetSession);
    const NetMessage own(net_message::k_Kicked);
    EXPECT_TRUE(gatekeeper.Admits(own));
    // The same bytes are admitted when built here and refused when they come from a packet, even
    // one that bears Ana's own id or none. What counts is where a message comes from, not which
    // sender it names.
    for (const u16 sender : { g_NetLocalPlayer.GetId(), k_NoPlayer }) {
        EXPECT_FALSE(gatekeeper.Admits(NetMessage::FromPacket(own.GetBuffer(), sender))) << sender;
        // Well formed, with its kind in front and its zero at the end, so only the sender can be
        // the reason for refusing it.
        const NetMessage line(net_message::k_Chat, std::array<u8, 3> { 'p', 'a', 0 });
        EXPECT_FALSE(gatekeeper.Admits(NetMessage::FromPacket(line.GetBuffer(), sender))) << sender;
    }
}

TEST_F(SessionLayerTest, WhoWasThrownOutOfAGameStaysOut)
{
    Peer ben("Ben");
    ben.EnterLobby();
    Window ana("Ana");
    ana.EnterLobby();
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.IsInLobby() && ana.CountPlayers() == 2; }));
    ben.CreateGame("Dusk");
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.FindGame("Dusk") != nullptr; }));
    EXPECT_EQ(ana->JoinGame(*ana.FindGame("Dusk"), ""), 0);
    // Ben must be in Ana's list before the next lines, which dereference what FindPlayer returns.
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.IsInGame() && ana.FindPlayer("Ben") != nullptr; }));

    // Ana is a guest here. Throwing out and naming captains are the host's, and the calls say so
    // at once instead of sending anything.
    EXPECT_EQ(ana->KickPlayer(*ana.FindPlayer("Ben")), NETFunc::k_Refused);
    EXPECT_EQ(ana->SetTeamCaptain(*ana.FindPlayer("Ben")), NETFunc::k_Refused);
    ana.Forget();
    ben.Kick("Ana");
    // Being thrown out leads back to the lobby. The game must be listed there again before its
    // mark can be read.
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.IsInLobby() && ana.FindGame("Dusk") != nullptr; }));
    EXPECT_EQ(ana.Count(net_message::k_Kicked), 1u);
    EXPECT_TRUE(ana.FindGame("Dusk")->IsKicked());
    EXPECT_EQ(ana->JoinGame(*ana.FindGame("Dusk"), ""), NETFunc::k_Refused);

    // The server ends, and another one begins: its games are others.
    m_server.reset();
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana->GetState() == k_Idle; }));
    m_server.emplace(m_machine);
    Peer cleo("Cleo");
    cleo.EnterLobby();
    ana.EnterLobby();
    // Ben still exists but is stepped no more, so the two who are counted are Ana and Cleo.
    ASSERT_TRUE(PlayUntil(ana, { &cleo }, [&] { return ana.IsInLobby() && ana.CountPlayers() == 2; }));
    cleo.CreateGame("Tea");
    ASSERT_TRUE(PlayUntil(ana, { &cleo }, [&] { return ana.FindGame("Tea") != nullptr; }));
    // What Ana remembers of the kick must not bar her from a game on the new server.
    EXPECT_EQ(ana->JoinGame(*ana.FindGame("Tea"), ""), 0);
}

TEST_F(SessionLayerTest, ATeamHasTheCaptainWhomItsHostNamedLast)
{
    Window ana("Ana");
    CreateGame(ana, MakeGameRecord("Dawn", 2));
    Peer ben("Ben"), cleo("Cleo");
    // "1*2*1" means that Ana leads team 1, Ben leads team 2 and Cleo is in team 1. Somebody whom
    // Cleo does not see yet appears as 0, so the string has a place for each of the three either
    // way.
    const auto getTeams = [&] { // as Cleo sees them: captains with an asterisk
        std::string teams;
        for (const char* name : { "Ana", "Ben", "Cleo" }) {
            const veln::PlayerFields* const player = cleo.FindPlayer(name);
            const u8 flags = player != nullptr ? player->GetFlags() : 0;
            teams += std::to_string(flags & veln::k_TeamBits) + ((flags & veln::k_IsCaptain) != 0 ? "*" : "");
        }
        return teams;
    };
    const auto play = [&](const std::function<bool()>& holds) { return PlayUntil(ana, { &ben, &cleo }, holds); };
    ben.JoinGame("Dawn");
    ASSERT_TRUE(play([&] { return ana.CountPlayers() == 2; }));
    cleo.JoinGame("Dawn");
    ASSERT_TRUE(play([&] { return ana.CountPlayers() == 3; }));

    // Ana has not heard yet that Cleo has followed her.
    for (i32 step = 0; step < 100 && getTeams() != "1*2*1"; ++step) {
        m_machine.GetClock().Wait(10);
        // Only Cleo is stepped, for at most 100 times 10 ms. PlayUntil would step Ana as well, and
        // she would learn the team that she must not know yet.
        cleo.Step();
    }
    ASSERT_EQ(getTeams(), "1*2*1");
    ASSERT_EQ(ana.FindPlayer("Cleo")->GetTeam(), 0);
    // Ana's own list still has Cleo in team 0. The order must nevertheless reach team 1, where
    // Cleo gets the asterisk and Ana loses hers.
    EXPECT_EQ(ana->SetTeamCaptain(*ana.FindPlayer("Cleo")), 0);
    EXPECT_TRUE(play([&] { return getTeams() == "12*1*"; })) << getTeams();

    // A copy, so it keeps team 1 when Cleo changes to team 2. Ana is then alone in team 1 and
    // leads it again.
    const NetPlayer formerly = *ana.FindPlayer("Cleo");
    cleo.SetTeam(2);
    ASSERT_TRUE(play([&] { return getTeams() == "1*2*2"; })) << getTeams();
    // The outdated copy must count for the team Cleo is in now: she takes the place of Ben in team
    // 2, and Ana keeps hers in team 1.
    EXPECT_EQ(ana->SetTeamCaptain(formerly), 0);
    EXPECT_TRUE(play([&] { return getTeams() == "1*22*"; })) << getTeams();
}

TEST_F(SessionLayerTest, TheLaunchWaitsUntilEverybodyIsReady)
{
    Window ana("Ana");
    NetGameRecord game = MakeGameRecord("Dawn");
    game.SetReadyCheck(true);
    CreateGame(ana, game);
    EXPECT_EQ(ana->Launch(), NETFunc::k_Refused) << "she is alone";
    Peer ben("Ben");
    ben.JoinGame("Dawn");
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ben.CountPlayers() == 2 && ana.CountPlayers() == 2; }));
    // Ben is there but not ready. A whole second without a launch shows that the number of players
    // alone does not start it.
    Play(ana, 1000);
    EXPECT_EQ(ana.Count(net_message::k_Launch), 0u);
    // Launch is not called again after the refusal above. With the ready check set, Ben's word is
    // enough to bring the message.
    ben.SetReady(true);
    ASSERT_TRUE(PlayUntil(ana, { &ben }, [&] { return ana.Count(net_message::k_Launch) == 1; }));

    Peer late("Late");
    late.JoinGame("Dawn");
    Play(ana, 100);
    const u32 start = plat::NowMs();
    // Late gets three seconds of steps to find the game. Checked at once, he would be outside only
    // because he had not had the time.
    PlayUntil(ana, { &ben, &late }, [&] { return plat::NowMs() - start > 3000; });
    EXPECT_FALSE(late.IsInGame()) << "the game has begun";
}

TEST_F(SessionLayerTest, WhoDidNotFollowALaunchHostsAGameThatHasNotBegun)
{
    // Held by pointer, so that Ben can vanish in the middle of the test.
    auto ben = std::make_unique<Peer>("Ben");
    ben->CreateGame("Dusk");
    Window ana("Ana");
    ana.EnterLobby();
    ASSERT_TRUE(PlayUntil(ana, { ben.get() }, [&] { return ana.IsInLobby() && ana.FindGame("Dusk"); }));
    EXPECT_EQ(ana->JoinGame(*ana.FindGame("Dusk"), ""), 0);
    ASSERT_TRUE(PlayUntil(ana, { ben.get() }, [&] { return ana.IsInGame() && ana->IsNewGame(); }));
    ben->Launch();
    // Ana must have seen the launch before Ben goes. Otherwise she would inherit a game that was
    // never marked as launched, and the last check would prove nothing.
    ASSERT_TRUE(PlayUntil(ana, { ben.get() }, [&] { return g_CurrentGame.IsLaunched(); }));
    ben.reset();
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana->IsHost(); }));
    Play(ana, 100);

    Program newcomer;
    newcomer.Watch(k_SessionsKey);
    Play(ana, 100);
    newcomer.Receive();
    // An ASSERT, because the next line reads the first entry.
    ASSERT_EQ(newcomer.sessions.size(), 1u);
    EXPECT_FALSE(NetGame(newcomer.sessions[0], {}, 0).IsLaunched()) << "he would go into an empty game at once";
}

// ---- the internet ---------------------------------------------------------------------------------------------------

TEST_F(SessionLayerTest, TheInternetAsksForAServerAndALogin)
{
    veln::Accounts accounts = veln::Accounts::Make();
    // Ana is the only one with an account. Her key is made from the server's id, her name and her
    // password, so another password gives another key.
    accounts.keys["Ana"] = *veln::MakePublicKey(accounts.serverId, "Ana", "secret");
    LocalServer harbour(
        m_machine, m_machine.GetNetwork().Listen(40000, true), LocalServer::Options { accounts, /* update */ 7 });
    WriteGameFile(
        "veln/online.txt", "internet Internet\nharbour:40000 " + veln::ToHex(accounts.serverId) + " Harbour\n");
    // Only the name is filled in, so that is all SelectServer gets to tell which server is meant.
    veln::ServerFields fields;
    veln::TakeText(fields.name, "Harbour");

    Window ana("Ana");
    const auto reach = [&](i32 state) { return PlayUntil(ana, {}, [&] { return ana->GetState() == state; }); };
    const NetTransport& internet = *ana->GetTransports().GetAt(1);
    EXPECT_EQ(internet.GetKind(), NetTransport::k_Internet);
    EXPECT_EQ(ana->Connect(internet), 0);
    ASSERT_TRUE(reach(k_ServerList));
    EXPECT_NE(ana->Login("Ana", "secret"), 0) << "to whom?";
    EXPECT_EQ(ana->SelectServer(NetServer(fields, {})), 0);
    EXPECT_TRUE(ana->CheckForUpdate());

    // Login returns 0 because the request went out; the refusal comes later as a message. An empty
    // login is refused here, where there are accounts, but is enough for the servers of the next
    // test, which have none.
    EXPECT_EQ(ana->Login("", ""), 0);
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.Count(net_message::k_LoginRefused) == 1; }));
    EXPECT_EQ(ana->Login("Ana", "guess"), 0);
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.Count(net_message::k_LoginRefused) == 2; }));
    // A refusal keeps the chosen server, so the next attempt needs no new selection.
    EXPECT_EQ(ana->GetState(), k_ServerChosen);
    EXPECT_EQ(ana->Login("Ana", "secret"), 0);
    ASSERT_TRUE(reach(k_Ready));
    EXPECT_EQ(ana->EnterLobby(), 0);
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.IsInLobby(); }));

    // LeaveServer goes back one stage at a time: from the lobby to k_Ready, then to the server
    // list. The third call comes while the second is still under way and gets k_NotNow.
    EXPECT_EQ(ana->LeaveServer(), 0);
    ASSERT_TRUE(reach(k_Ready));
    EXPECT_EQ(ana->LeaveServer(), 0);
    EXPECT_EQ(ana->LeaveServer(), NETFunc::k_NotNow);
    ASSERT_TRUE(reach(k_ServerList));
    EXPECT_EQ(ana->SelectServer(NetServer(fields, {})), 0);
    EXPECT_TRUE(ana->CheckForUpdate());
    // Must come last, since it ends the connection even when there is no update to load.
    EXPECT_EQ(ana->DownloadUpdate(), 0) << "there is nothing to load";
    EXPECT_EQ(ana->GetState(), k_Idle);
}

// Their names are in a file that another program in the same folder writes, too.
TEST_F(SessionLayerTest, AfterAGameThePlayerIsWhoAndWhereHeWas)
{
    LocalServer harbour(m_machine, 40000, true), quay(m_machine, 40001, true);
    WriteGameFile("veln/online.txt", "internet Internet\nharbour:40000 0 Harbour\nquay:40001 0 Quay\n");
    veln::ServerFields fields;
    veln::TakeText(fields.name, "Harbour");
    auto ana = std::make_unique<Window>("Ana");
    const auto reach = [&](i32 state) { return PlayUntil(*ana, {}, [&] { return (*ana)->GetState() == state; }); };
    (*ana)->Connect(*(*ana)->GetTransports().GetAt(1));
    ASSERT_TRUE(reach(k_ServerList));
    (*ana)->SelectServer(NetServer(fields, {}));
    (*ana)->Login("", "");
    ASSERT_TRUE(reach(k_Ready));
    CreateGame(*ana, MakeGameRecord("Dawn"));
    // Takes the session out of the window, so that it outlives the window and can be handed to the
    // next one.
    veln::dp_s* const session = (*ana)->ReleaseSession();
    ana.reset();

    std::string names(120, '\0');
    // The server's name is at 0 and the player's at 64, as the test of the damaged file shows.
    // Both are now wrong for this session.
    names.replace(0, 4, "Quay").replace(64, 3, "Ben");
    WriteGameFile("netf.def", names);
    ana = std::make_unique<Window>("Ana");
    EXPECT_EQ((*ana)->Resume(session, nullptr, false, "Ana"), 0);
    (*ana)->StopPump();
    // The name comes from Resume and not from the file, which says Ben. The game's name comes from
    // the session.
    EXPECT_EQ((*ana)->GetLocalPlayer().GetName(), "Ana");
    EXPECT_EQ((*ana)->GetCurrentSession().GetName(), "Dawn");
    EXPECT_EQ((*ana)->LeaveGame(), 0);
    EXPECT_TRUE(PlayUntil(*ana, {}, [&] { return ana->IsInLobby(); }));
}

// ---- files ----------------------------------------------------------------------------------------------------------

TEST_F(SessionLayerTest, TheLastNamesAreKeptAlsoOverADamagedFile)
{
    WriteGameFile("netf.def", std::string(200, 'x'));
    {
        // The inner block destroys the window before the file is read.
        Window ana("Ana");
        CreateGame(ana, MakeGameRecord("Dawn"));
    }
    const std::string file = ReadGameFile("netf.def");
    ASSERT_EQ(file.size(), 120u);
    // The 200 bytes become a record of 64 + 24 + 32 = 120. The first field is kept from the old
    // file, only with a zero forced into its last byte. The other two are new and filled up with
    // zeros.
    EXPECT_EQ(file.substr(0, 64), std::string(63, 'x') + '\0');
    EXPECT_EQ(file.substr(64, 24), "Ana" + std::string(21, '\0'));
    EXPECT_EQ(file.substr(88), "Dawn" + std::string(28, '\0'));
}

TEST_F(SessionLayerTest, ALaunchFileLeadsIntoItsSession)
{
    WriteGameFile("duel.veln517", "server 127.0.0.1\nsession Duel\nplayer Ana\n");
    Window ana("Ana");
    // A file that cannot be read must leave the state untouched, so that the next attempt starts
    // from idle.
    EXPECT_NE(ana->Thaw("missing.veln517"), 0);
    EXPECT_EQ(ana->GetState(), k_Idle);
    EXPECT_EQ(ana->Thaw("duel.veln517"), 0);
    // No session called Duel exists yet, so Ana opens it and is its host. The two who come with
    // the same session name afterwards join hers.
    EXPECT_TRUE(ana->IsHost());
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.Count(net_message::k_InGame) == 1; }));

    WriteGameFile("guest.veln517", "server 127.0.0.1\nsession Duel\nplayer Ben\n");
    const auto ben = Program::FromLaunchFile("guest.veln517"), cleo = Program::FromLaunchFile("guest.veln517");
    ASSERT_TRUE(ben != nullptr && cleo != nullptr);
    ASSERT_TRUE(PlayUntil(ana, {}, [&] { return ana.CountPlayers() == 3; }));

    // With a second team in the game the guests are shared out: Ben goes to team 2 and Cleo to
    // team 1.
    EXPECT_EQ(ana->UpdateGameRecord(MakeGameRecord("Duel", 2)), 0);
    Play(ana, 100);
    const auto expectTeam = [](Program& guest, u8 team) {
        guest.Receive();
        // The type with its low byte first, then the team as a single byte. Other packets may lie
        // around it.
        EXPECT_THAT(guest.packets, testing::Contains(std::vector<u8> { 0x6E, 0x1F, team }));
    };
    expectTeam(*ben, 2);
    expectTeam(*cleo, 1);
}

// ---- ways to connect ------------------------------------------------------------------------------------------------

TEST_F(SessionLayerTest, TransportsTakeOnlyTheSettingsOfTheirKind)
{
    const struct
    {
        u16 capsA, capsB;
        NetTransport::Kind kind;
        i32 option, port, number;
        u32 status;
    } k_Cases[] = {
        { 0x21, 0x00, NetTransport::k_Internet, NetTransport::k_Changed, 13, 13, NetTransport::k_Made },
        { 0x01, 0x00, NetTransport::k_Lan, 13, 13, 13, NetTransport::k_Ready },
        { 0x01, 0x84, NetTransport::k_Modem, 13, 0, 0, NetTransport::k_Ready },
        { 0x01, 0x04, NetTransport::k_Serial, 13, 0, 13, NetTransport::k_Made },
    };
    // Each kind is offered all three settings. Only the modem and serial rows expect 0 from the
    // port, and only the modem row expects it from the dial string. The LAN is ready without
    // having taken any.
    for (const auto& c : k_Cases) {
        veln::dpDriverInfo driver {};
        driver.capsA = c.capsA;
        driver.capsB = c.capsB;
        EXPECT_EQ(NetTransport::Classify(driver), c.kind);
        NetTransport transport(c.kind, {}, driver);
        EXPECT_EQ(transport.SetOption(5), c.option);
        EXPECT_EQ(transport.SetPort(NetCommPort({ 2, "" }, 9600, "ATZ")), c.port);
        const NetStringPair home("home", "555");
        EXPECT_EQ(transport.SetDialString(&home), c.number);
        EXPECT_EQ(transport.GetStatus(), c.status);
        if (c.kind == NetTransport::k_Modem) {
            // The copy is made before the original loses its dial string. It must own its text, or
            // it would change or dangle along with the original.
            const NetTransport copy = transport;
            transport.SetDialString(nullptr);
            EXPECT_STREQ(copy.GetParams().dialString, "555");
        }
    }
}
