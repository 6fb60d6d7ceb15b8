// What a program may rely on when it uses the network library.
#include "support/server_test.h"

using namespace veln;

// ---- sets of objects ------------------------------------------------------------------------------------------------

TEST_F(ServerTest, ASetComesWholeInTheOrderOfTheRequestsAndEndsAtOnce)
{
    Program host, guest;
    Enter(host, MakeGame("Dawn"), "Ana");
    guest.Watch(k_SessionsKey);
    // The guest never opens the session. He only takes over its description, so that the next call
    // asks for the players of that game.
    guest.session = host.session;
    guest.WatchPlayers();
    RunWith(20, { &guest });
    EXPECT_EQ(guest.TakeNews(), "+Dawn +Ana");
    // The key of the set is one byte followed by the four bytes of the session's key, which makes
    // 5. Players of different games thus belong to different sets.
    const ObjectKey& players = guest.heads.back().set;
    EXPECT_EQ(players.length, 5);
    EXPECT_TRUE(std::equal(players.bytes + 1, players.bytes + 5, host.session.key));

    // Off and on again: the old answer is on its way, and only the new one is heard.
    dpSetPlayerName(host, host.id, "Anna");
    // Run lets time pass without handing anything to the guest, so the new name is still waiting
    // when he stops watching.
    Run(20);
    guest.WatchPlayers(false);
    guest.WatchPlayers();
    RunWith(20, { &guest });
    // One plus and no equals sign: the set begins afresh, and the change that belonged to the old
    // request is dropped.
    EXPECT_EQ(guest.TakeNews(), "+Anna");
    dpSetPlayerName(host, host.id, "Ana");
    Run(20);
    guest.WatchPlayers(false);
    RunWith(20, { &guest });
    // The change had arrived before the guest stopped watching, yet he must not hear of it
    // afterwards.
    EXPECT_EQ(guest.TakeNews(), "");

    const u8 others[] = { k_ClassOther };
    // A class that has nothing to show may be watched all the same, while an empty key is refused.
    EXPECT_EQ(guest.Watch(others), 0);
    EXPECT_NE(guest.Watch({}), 0);
}

TEST_F(ServerTest, MembersHearOfAChangeAtOnceAndOthersWithinASecond)
{
    Program host, guest, other;
    for (Program* program : { &host, &guest, &other })
        program->Watch(k_SessionsKey);
    Enter(host, MakeGame("Dawn"), "Ana");
    RunWith(1000, { &host, &guest, &other });
    host.TakeNews();
    EXPECT_EQ(guest.TakeNews(), "+Dawn");

    SessionFields changed = host.session;
    changed.mostPlayers = 5;
    changed.flags = 0;
    EXPECT_EQ(dpSetSessionDesc(host, ToBlock(changed)), 0);
    // Twenty milliseconds are enough for the host, who is a member. The guest only watches the
    // list of sessions and is given the full second below.
    RunWith(20, { &host });
    EXPECT_EQ(host.TakeNews(), "=Dawn@");
    RunWith(1000, { &guest });
    EXPECT_EQ(guest.TakeNews(), "=Dawn");
    EXPECT_EQ(+guest.sessions.back().mostPlayers, 5);
    EXPECT_EQ(guest.sessions.back().flags, k_AdmitsPlayers) << "the flags are the server's";

    dpClose(host);
    RunWith(1000, { &host, &guest });
    EXPECT_EQ(guest.TakeNews(), "-Dawn");
    // The host has left his game but still watches the list, so he hears of its end like any
    // outsider.
    EXPECT_EQ(host.TakeNews(), "-Dawn");
    Enter(host, MakeGame("Noon"), "Ana");
    dpClose(host);
    RunWith(1000, { &host, &guest });
    EXPECT_EQ(guest.TakeNews(), "") << "it was over before anybody heard of it";
}

// ---- sessions -------------------------------------------------------------------------------------------------------

TEST_F(ServerTest, ANewcomerGetsTheFullestLobbyWithRoomOrANewOne)
{
    Program first, second, third, fourth;
    // Opening without a block leaves the choice of the lobby to the server. The session is
    // returned as a copy, so it can still be compared after the program has moved on.
    const auto open = [&](Program& program) {
        program.Open(nullptr);
        RunWith(20, { &program });
        EXPECT_EQ(program.TakeNews(), "open");
        return program.session;
    };
    const SessionFields lobby = open(first);
    EXPECT_EQ(GetText(lobby.name), "Lobby");
    EXPECT_EQ(+lobby.players, 1) << "he counts from the opening on";
    EXPECT_EQ(+lobby.flags, k_AdmitsPlayers | k_IsLobby);
    EXPECT_EQ(+lobby.type, k_SessionType);

    const SessionBlock small = MakeLobby("Small", 2);
    second.Open(&small);
    RunWith(20, { &second });
    // Lobby and Small hold one player each, so age decides between them.
    EXPECT_EQ(open(third).GetKey(), lobby.GetKey()) << "equally full: the older one";
    dpCaps caps;
    EXPECT_EQ(dpGetCaps(first, &caps), 0);
    EXPECT_EQ(caps.host, 0) << "a lobby has no host";
    dpClose(third);
    RunWith(20, { &third });
    // This block is made from the session that the second program got, so it carries a key and
    // leads into Small. Using the first block again would ask for another lobby of that name.
    const SessionBlock known = ToBlock(second.session);
    third.Open(&known);
    RunWith(20, { &third });
    // Small now has 2 of 2 players and Lobby has 1. Small is fuller, but room comes first.
    EXPECT_EQ(open(fourth).GetKey(), lobby.GetKey()) << "the other one is full";
}

TEST_F(ServerTest, ABlockNamesASessionOrWishesForANewOne)
{
    Program host, guest;
    const SessionBlock wish = MakeGame("Dawn", 2);
    Enter(host, wish, "Ana");
    // Both blocks carry the same name. Only this one has a key, and the lengths below tell them
    // apart: 4 for a session that exists, 0 for a wish.
    const SessionBlock dawn = ToBlock(host.session);
    u8 key[4];
    i32 length = 0;
    dpGetSessionId(guest, dawn, key, &length);
    EXPECT_EQ(length, 4);
    dpGetSessionId(guest, wish, key, &length);
    EXPECT_EQ(length, 0);

    // Makes one complete attempt: open, wait for the answer, close, wait for the end. It returns
    // the news of all that, so the attempts do not disturb one another.
    const auto tryOpen = [&](const SessionBlock& block) {
        EXPECT_EQ(guest.Open(&block), 0);
        EXPECT_NE(guest.Open(&block), 0) << "one at a time";
        RunWith(20, { &guest });
        dpClose(guest);
        // Only an attempt that got a session has something to close. After a failure the key is 0
        // and the close is over at once.
        EXPECT_EQ(guest.IsClosing(), guest.session.GetKey() != 0);
        RunWith(20, { &guest });
        EXPECT_FALSE(guest.IsClosing());
        return guest.TakeNews();
    };
    EXPECT_EQ(tryOpen(wish), "open") << "another one of the same name";
    EXPECT_NE(guest.session.GetKey(), host.session.GetKey());
    EXPECT_EQ(tryOpen(dawn), "open");
    dpEnableNewPlayers(host, false);
    RunWith(20, { &host });
    EXPECT_EQ(tryOpen(dawn), "failed") << "closed";
    // Opened again before the next case, so that the following refusal can only come from the
    // number of players.
    dpEnableNewPlayers(host, true);
    SessionFields full = host.session;
    // The host himself takes the one place that is left.
    full.mostPlayers = 1;
    dpSetSessionDesc(host, ToBlock(full));
    RunWith(20, { &host });
    EXPECT_EQ(tryOpen(dawn), "failed") << "full";
    dpClose(host);
    RunWith(20, { &host });
    EXPECT_EQ(tryOpen(dawn), "failed") << "gone";
}

TEST_F(ServerTest, AfterTheCloseNothingOfThatSessionIsHeard)
{
    Program host, guest;
    Enter(host, MakeGame("Dawn"), "Ana");
    Enter(guest, ToBlock(host.session), "Ben");
    // Throws away the news of his entry, so that whatever is found below came later.
    guest.TakeNews();

    // It has arrived, but was not handed out.
    host.Send(0, "late");
    dpSetPlayerName(host, host.id, "Anna");
    Run(20);
    dpClose(guest);
    RunWith(20, { &guest });
    EXPECT_EQ(guest.TakeNews(), "") << "nor his own end";

    // The same for a callback that waits.
    const SessionBlock dawn = ToBlock(host.session);
    guest.Open(&dawn);
    // The answer to the opening arrives here but is not handed to the guest before he closes.
    Run(20);
    dpClose(guest);
    const SessionBlock noon = MakeGame("Noon");
    // The new opening is accepted although the guest has not yet run since his close.
    EXPECT_EQ(guest.Open(&noon), 0);
    RunWith(20, { &guest });
    // Two openings, but one answer. The name below shows that it belongs to the second.
    EXPECT_EQ(guest.TakeNews(), "open");
    EXPECT_EQ(GetText(guest.session.name), "Noon");
}

// ---- hosts and captains ---------------------------------------------------------------------------------------------

TEST_F(ServerTest, TheLongestMemberInheritsTheGameBeforeHeHearsWhoLeft)
{
    // The order of entry matters: Ben comes before Cleo and is therefore the heir.
    Program host, heir, third;
    Enter(host, MakeGame("Dawn"), "Ana");
    Enter(heir, ToBlock(host.session), "Ben");
    Enter(third, ToBlock(host.session), "Cleo");
    RunWith(20, { &heir, &third });
    heir.TakeNews();
    third.TakeNews();
    dpCaps caps;
    dpGetCaps(third, &caps);
    EXPECT_EQ(caps.host, host.id);

    dpClose(host);
    RunWith(20, { &heir, &third });
    // The message comes first, then Ben as host, then Ana's end, so there is no moment without a
    // host. In this notation the star marks the listener's own player and the exclamation mark the
    // host. Messages are read low byte first: 3764 is "d7".
    EXPECT_EQ(heir.TakeNews(), "3764 =Ben*!@ -Ana@");
    // Cleo sees the same two changes in the same order, but the message goes to the heir alone.
    EXPECT_EQ(third.TakeNews(), "=Ben!@ -Ana@");
    dpGetCaps(heir, &caps);
    EXPECT_EQ(caps.flags & 1, 1u);
    EXPECT_EQ(caps.host, heir.id);
    EXPECT_EQ(dpEnableNewPlayers(heir, false), 0);
    EXPECT_NE(dpEnableNewPlayers(third, false), 0);

    // One who vanishes is reported by another message, too.
    m_machine.GetMemoryNetwork().Cut(1);
    RunWith(20, { &third });
    EXPECT_EQ(third.TakeNews(), "3764 =Cleo*!@ -Ben@ 3264");
}

TEST_F(ServerTest, OnlyTheRemovedPlayerHearsOfHisOwnEnd)
{
    Program host, guest, third;
    Enter(host, MakeGame("Dawn"), "Ana");
    Enter(guest, ToBlock(host.session), "Ben");
    Enter(third, ToBlock(host.session), "Cleo");
    guest.WatchPlayers(false); // he hears it all the same
    RunWith(20, { &host, &guest, &third });
    for (Program* program : { &host, &guest, &third })
        program->TakeNews();

    EXPECT_NE(dpDestroyPlayer(third, guest.id), 0) << "that is for the host";
    // The host can remove others, but not himself.
    EXPECT_NE(dpDestroyPlayer(host, host.id), 0);
    EXPECT_EQ(dpDestroyPlayer(host, guest.id), 0);
    RunWith(20, { &host, &guest, &third });
    EXPECT_EQ(guest.TakeNews(), "-Ben*@");
    EXPECT_EQ(third.TakeNews(), "-Ben@");
    // The removed player is still in the library's session but can no longer send. He has to close
    // it like any other before he opens the next one.
    EXPECT_NE(guest.Send(0, "still here"), 0);
    dpClose(guest);
    RunWith(20, { &guest });
    EXPECT_EQ(dpReadyToFreeze(guest), 0);
    guest.Open(nullptr);
    RunWith(20, { &guest });
    EXPECT_EQ(guest.TakeNews(), "open");
}

TEST_F(ServerTest, OnlyTheHostMakesCaptainsAndForOneTeam)
{
    Program host, guest;
    Enter(host, MakeGame("Dawn"), "Ana");
    Enter(guest, ToBlock(host.session), "Ben");
    // The player claims the rank in his own flags, and the answer is what the host then sees. It
    // reads the last player reported to the host, so each call must lead to a report before the
    // next one.
    const auto seesCaptain = [&](Program& player, u8 team) {
        const u8 flags = static_cast<u8>(team | k_IsCaptain);
        EXPECT_EQ(dpSetPlayerBlob(player, player.id, { &flags, 1 }), 0);
        RunWith(20, { &host, &guest });
        return (host.players.back().GetFlags() & k_IsCaptain) != 0;
    };
    // The lengths are given because the second message ends in a zero byte, which would otherwise
    // be lost.
    const std::string_view mark("\x6E\x08\x01", 3), noMark("\x6E\x08\0", 3);
    // The host needs no mark to be a captain.
    EXPECT_TRUE(seesCaptain(host, 1));
    EXPECT_FALSE(seesCaptain(guest, 2));
    guest.Send(0, mark);
    EXPECT_FALSE(seesCaptain(guest, 2)) << "not by his own word";
    // The same bytes that did nothing from the guest count when they come from the host and are
    // addressed to him.
    host.Send(guest.id, mark);
    RunWith(20, { &host });
    EXPECT_TRUE(seesCaptain(guest, 2));
    EXPECT_FALSE(seesCaptain(guest, 1)) << "another team";
    // A change of team uses the mark up: he has it in team 2, loses it in team 1, and going back
    // does not restore it.
    EXPECT_FALSE(seesCaptain(guest, 2)) << "and back";
    host.Send(guest.id, mark);
    // The later message wins, so the mark is gone before the guest makes his claim.
    host.Send(guest.id, noMark);
    RunWith(20, { &host });
    EXPECT_FALSE(seesCaptain(guest, 2));
}

// ---- players and their messages -------------------------------------------------------------------------------------

TEST_F(ServerTest, MessagesReachOneOrAllOthersUnderTheirSendersName)
{
    Program host, guest, third;
    Enter(host, MakeGame("Dawn"), "Ana");
    EXPECT_EQ(host.Send(0, "xx"), 0) << "nobody there is success";
    Enter(guest, ToBlock(host.session), "Ben");
    Enter(third, ToBlock(host.session), "Cleo");
    RunWith(20, { &host, &guest, &third });
    for (Program* program : { &host, &guest, &third })
        program->TakeNews();

    // Send takes the sender from this field. The receivers must still see the real id, since the
    // server knows who is speaking.
    const u16 ownId = std::exchange(guest.id, host.id); // he gives another's
    EXPECT_EQ(guest.Send(0, "ab"), 0);
    EXPECT_EQ(guest.Send(third.id, "cd"), 0);
    RunWith(20, { &host, &guest, &third });
    // The bytes of "ab" are 61 and 62, read low byte first as 6261.
    EXPECT_EQ(host.TakeNews(), "6261");
    EXPECT_EQ(host.lastFrom, ownId);
    EXPECT_EQ(guest.TakeNews(), "");
    EXPECT_EQ(third.TakeNews(), "6261 6463");

    // Messages of the library begin with a "d", like the 3764 that an heir receives, so a player's
    // message may not look like one. An empty text and one of 256 characters are refused as well.
    EXPECT_NE(guest.Send(0, "d+ forged"), 0) << "only the library itself says such things";
    EXPECT_NE(guest.Send(0, ""), 0);
    EXPECT_NE(guest.Send(0, std::string(256, 'x')), 0);
}

TEST_F(ServerTest, WhatIsKeptForAPlayerIsThereAtOnceForOldAndNewMembers)
{
    Program host, guest;
    const u8 data[] = { 1, 2, 3 };
    Enter(host, MakeGame("Dawn"), "Ana");
    EXPECT_EQ(dpSetPlayerData(host, host.id, data), 0);
    Enter(guest, ToBlock(host.session), "Ben");
    // The size goes in as the room available and comes out as the length stored. A failed call
    // becomes the single byte 0xff, which none of the data here contains.
    const auto read = [](Program& program, u16 id) {
        u8 room[255];
        i32 size = sizeof room;
        const i32 result = dpGetPlayerData(program, id, room, &size);
        return result == 0 ? std::vector<u8>(room, room + size) : std::vector<u8> { 0xff };
    };
    // No time passes between entering and reading: the data set before he came must arrive
    // together with the entry.
    EXPECT_THAT(read(guest, host.id), testing::ElementsAre(1, 2, 3));
    EXPECT_THAT(read(guest, guest.id), testing::ElementsAre(0xff)) << "nothing yet";
    EXPECT_NE(dpSetPlayerData(guest, host.id, data), 0) << "not his own";
    dpSetPlayerData(guest, guest.id, { data, 2 });
    // His own change can be read back at once, and only the first two bytes were given. The host
    // gets his 20 milliseconds first.
    EXPECT_THAT(read(guest, guest.id), testing::ElementsAre(1, 2));
    RunWith(20, { &host });
    EXPECT_THAT(read(host, guest.id), testing::ElementsAre(1, 2));
}

TEST_F(ServerTest, EveryPingIsReportedWithTheWholePlayer)
{
    Program host;
    Enter(host, MakeGame("Dawn"), "Ana");
    const u8 blob[] = { 1 | k_IsReady, 7 };
    dpSetPlayerBlob(host, host.id, blob);
    RunWith(5000, { &host });
    // Starts the count afresh, so that the two reports below fall within the 8 seconds that
    // follow.
    host.heads.clear();
    host.players.clear();
    RunWith(8000, { &host });
    ASSERT_EQ(host.heads.size(), 2u);
    EXPECT_GE(+host.heads.back().ping, 1);
    EXPECT_EQ(host.players.back().GetFlags(), blob[0]);
    // The second byte of the blob shows that a report about the ping carries the player's other
    // fields too, and does not blank them.
    EXPECT_EQ(host.players.back().blob[1], 7);
}

TEST_F(ServerTest, NamesAreCutToTheirFieldsAndKeepToOneLine)
{
    Program host, guest;
    Enter(host, MakeGame("Dawn\nNoon"), "An\x01na with a name that is too long");
    host.Watch(k_SessionsKey);
    RunWith(20, { &host });
    EXPECT_EQ(GetText(host.session.name), "Dawn Noon");
    // The control character becomes a space, and the name ends after 23 characters, here with the
    // space behind "that".
    EXPECT_EQ(GetText(host.players.back().name), "An na with a name that ");
}
