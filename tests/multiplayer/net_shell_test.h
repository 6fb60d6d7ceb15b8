// Pages of the network as a player uses them, with others on the same server. A test goes straight to the page that it
// is about, plays lines of a script there, and looks at what the player and the others see.
//
//     TEST_F(NetShellTest, WhatIsTypedInTheLobbyIsSaid)
//     {
//         Peer& ben = Invite("Ben");
//         ben.EnterLobby();
//         EnterLobby("Ana");
//         Play(R"(
//             type "hello"
//             key Enter
//         )");
//         EXPECT_TRUE(Await([&] { return !ben.GetLines().empty(); }));
//     }
#pragma once

#include "play/peer.h"
#include "support/page_test.h"

#include <functional>

class nf_GameSetup;

class NetShellTest : public PageTest
{
protected:
    Peer& Invite(std::string name); // somebody else

    void OpenNetwork();                         // the first page
    void Connect();                             // to the local network: the page of the players comes next
    void EnterLobby(const char* name);          // the lobby's page, as that player
    void CreateGame(const nf_GameSetup& setup); // from the lobby: the page of that game, as its host
    // From the lobby: the same as a guest, as soon as there is such a game. Hosts that are no shells tell no rules.
    void JoinGame(const char* name, bool hearsRules = true);

    // Lets everybody play until something holds. False: it did not, for 30 s.
    bool Await(const std::function<bool()>& holds);

    static nf_GameSetup MakeSetup(std::string_view name, u32 type = 1); // with a mission of the sample game

private:
    std::vector<std::unique_ptr<Peer>> m_peers;
};
