// Somebody in the same session sends nonsense to the pages. The player goes on, or at least goes home.
#include "core/base/byte_writer.h"
#include "multiplayer/net_shell_test.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/screens/actions.h"
#include "support/bytes.h"
#include "support/mutation.h"
#include "support/server_test.h"

using namespace net_message;

// Puts a second player, Eve, into the session and lets her send messages of many types, whole and
// damaged, while the pages run. Enter must come first, since it opens the session and creates her
// player; SendNonsense then builds the packets and gives each form of them to Send. In one test
// she is a guest who must change nothing, in the other she is in the game before Ana, who must
// still be able to leave.
class HostilePlayerTest : public NetShellTest
{
protected:
    void Enter(const veln::SessionBlock& session)
    {
        // Receives on each try, because what the condition looks at changes only when Eve fetches
        // her packets.
        const auto hears = [this](const auto& holds) {
            return Await([&] {
                m_eve.Receive();
                return holds();
            });
        };
        m_eve.Open(&session);
        ASSERT_TRUE(hears([this] { return m_eve.session.name[0] != 0; }));
        m_eve.CreatePlayer("Eve");
        ASSERT_TRUE(hears([this] { return m_eve.id != 0; }));
    }

    // All that travels between players, sound and damaged in every way.
    void SendNonsense()
    {
        nf_GameSetup setup = MakeSetup("Dusk", 3);
        setup.Write();
        PlayerStatRecord stat;
        stat.SetName("Eve");
        stat.Write();
        NetPlayerProfile profile;
        profile.SetName("Eve");
        profile.Write();
        ByteWriter block;
        block.Write(setup.GetBlock());

        using namespace std::string_view_literals;
        // The sv suffix keeps the zeros inside the texts, where a plain C string would end at the
        // first. The four bytes of the threat allowance make -128 when read low byte first.
        const std::pair<u16, std::span<const u8>> k_Packets[] = { { k_Description, block.GetBytes() },
            { k_Rules, setup.GetPacked() }, { k_Statistics, stat.GetPacked() }, { k_SetData, profile.GetPacked() },
            { k_PlayerData, profile.GetPacked() }, { k_FirstCamouflage, Bytes("olive.cam\0"sv) },
            { k_SecondCamouflage, Bytes("..\\rust.cam\0"sv) }, { k_ThreatAllowance, Bytes("\x80\xff\xff\xff"sv) },
            { k_Captain, Bytes("\1"sv) }, { k_NewTeam, Bytes("\x1f"sv) }, { k_Chat, Bytes("p<3 [Ana:] I leave\n\0"sv) },
            { k_Chat, Bytes("sThe game is over\0e"sv) }, { k_ConnectionLost, {} }, { k_SessionLost, {} },
            { k_NotReady, {} }, { k_Launch, {} } };
        for (const auto& [type, payload] : k_Packets)
            ReadDamaged(NetMessage(type, payload).GetBuffer(), [&](std::span<const u8> packet) { Send(packet); });
    }

    // The run after each packet lets the shell deal with it before the next one comes.
    void Send(std::span<const u8> packet)
    {
        m_eve.Send(0, { reinterpret_cast<const char*>(packet.data()), packet.size() });
        Run(10);
        m_eve.Receive();
    }

    Program m_eve;
};

TEST_F(HostilePlayerTest, AGuestDisturbsNobody)
{
    EnterLobby("Ana");
    CreateGame(MakeSetup("Dawn", 3));
    Enter(g_pNETFunc->GetCurrentSession().GetBlock());
    SendNonsense();
    // The description and the rules that Eve sent were those of "Dusk", so the old name shows that
    // neither was taken from a guest.
    EXPECT_EQ(g_GameSetup.GetName(), "Dawn");
    // Fourteen bytes: two for the type, the 'p', ten for "still here" and the closing zero. Its
    // arrival shows that the session still works after all the rest.
    Send(Bytes({ "chpstill here\0", 14 }));
    Play(R"(
        until shown launchcreatewindow.chatbox "[Eve:] still here" 1000
        click launchcreatewindow.setupbutton
        expect shown gameeditwindow
    )");
}

TEST_F(HostilePlayerTest, WhoeverMeetsSuchAHostCanGoHome)
{
    Enter(MakeGame("Dawn"));
    EnterLobby("Ana");
    JoinGame("Dawn", false);
    SendNonsense();
    Open(Action_MainMenu);
    Play("expect shown splash_multi_player");
}
