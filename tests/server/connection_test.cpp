// Ways to a server, logins, and what happens when it is gone.
#include "net/dp/login.h"
#include "support/bytes.h"
#include "support/server_test.h"

using namespace veln;

static constexpr i32 k_Lost = 12, k_NothingNow = 1;

TEST_F(ServerTest, TransportsAreTheTextsOfTheirFolder)
{
    WriteGameFile("veln/a.txt", "# ours\r\n\r\ninternet Internet # for all\r\n");
    WriteGameFile("veln/b.txt", "pigeon Pigeons\n");
    WriteGameFile("veln/c.cfg", "lan Other\n");
    std::string found;
    const auto onTransport = [](const dpFileInfo& file, const dpDriverInfo& driver, void* context) {
        auto& text = *static_cast<std::string*>(context);
        text += std::string(file.path) + " " + driver.name + " " + std::to_string(driver.capsA) + "\n";
    };
    EXPECT_EQ(dpEnumTransports("veln", onTransport, &found), 0);
    EXPECT_EQ(found, "veln/a.txt Internet 33\nveln/lan.txt Local network 1\n");
}

TEST_F(ServerTest, ALocalNetworkTakesAnotherMachineBeforeThisOne)
{
    WriteGameFile("veln/far.txt", "lan Far\n10.0.0.2:40000 There\n");
    WriteGameFile("veln/both.txt", "lan Both\n127.0.0.1 Here\n10.0.0.2:40000 There\n10.0.0.3 Nobody\n");
    const auto getLobby = [&](const char* transport) {
        Program program(transport);
        program.Open(nullptr);
        RunWith(20, { &program });
        return std::string(GetText(program.session.name));
    };
    auto far = std::make_unique<LocalServer>(m_machine, 40000, true);
    Program first("veln/far.txt");
    Enter(first, MakeLobby("Far"), "Ana");
    EXPECT_EQ(getLobby("veln/both.txt"), "Far");
    far.reset();
    EXPECT_EQ(getLobby("veln/both.txt"), "Lobby");
    EXPECT_EQ(getLobby("veln/far.txt"), "") << "no server";
    EXPECT_EQ(getLobby("veln/none.txt"), "");
}

// ---- the end of a connection ----------------------------------------------------------------------------------------

TEST_F(ServerTest, ALostConnectionIsToldAfterEverythingThatCameBefore)
{
    Program host, guest;
    Enter(host, MakeGame("Dawn"), "Ana");
    Enter(guest, ToBlock(host.session), "Ben");
    guest.TakeNews();
    host.Send(0, "ab");
    Run(20);
    m_machine.GetMemoryNetwork().Cut(1);
    EXPECT_EQ(guest.Receive(), k_Lost);
    EXPECT_EQ(guest.TakeNews(), "6261");
    EXPECT_EQ(guest.Receive(), k_Lost) << "and stays so";
    EXPECT_NE(guest.Send(0, "ab"), 0);
    EXPECT_EQ(dpReadyToFreeze(guest), 0);
    EXPECT_EQ(dpDownloadUpdate(nullptr, {}), 2);
    u32 size = 0;
    EXPECT_EQ(dpReceive(nullptr, nullptr, nullptr, nullptr, &size), k_Lost);
}

TEST_F(ServerTest, ASilentServerIsGivenUpAfterTwentySeconds)
{
    Program frozen;
    RunWith(10'000, { &frozen });
    m_server->Freeze();
    RunWith(15'000, { &frozen });
    EXPECT_EQ(frozen.Receive(), k_NothingNow);
    RunWith(5'000, { &frozen });
    EXPECT_EQ(frozen.Receive(), k_Lost);
}

TEST_F(ServerTest, AProgramThatWasBusyFindsItsConnectionAsItWas)
{
    Program busy;
    Run(50'000);
    EXPECT_EQ(busy.Receive(), k_NothingNow);
    RunWith(5'000, { &busy });
    Run(70'000); // a game that no longer answers has crashed
    EXPECT_EQ(busy.Receive(), k_Lost);
}

// ---- the internet ---------------------------------------------------------------------------------------------------

class InternetTest : public ServerTest
{
protected:
    InternetTest()
    {
        m_accounts.keys["Ana"] = *MakePublicKey(m_accounts.serverId, "Ana", k_Password);
        m_harbour.emplace(
            m_machine, m_machine.GetNetwork().Listen(40000, true), LocalServer::Options { m_accounts, 7 });
        WriteGameFile("veln/online.txt",
            "internet Internet\n"
            "127.0.0.1 0 Open house\n"
            "harbour:40000 "
                + ToHex(m_accounts.serverId)
                + " Harbour\n"
                  "impostor:40000 5f0c2a7b9d3e4f108c6b7a5d4e3f2a1b Impostor\n"
                  "nobody:40001 0 Nobody\n");
    }

    std::string LogIn(Program& program, const char* user, const char* password)
    {
        EXPECT_EQ(_dala(program, user, password), 0);
        RunWith(20, { &program });
        const auto& answer = program.packets.back();
        return program.TakeNews() + (answer[6] == 0 ? " accepted" : " refused");
    }

    static constexpr const char* k_Password = "tr0ub4dor";
    Accounts m_accounts = Accounts::Make();
    std::optional<LocalServer> m_harbour;
};

TEST_F(InternetTest, ListsTheServersThatAnswerAndAreWhoTheyShouldBe)
{
    Program program("veln/online.txt");
    const u8 servers[] = { k_ClassServer, 5, 2 };
    program.Watch(servers);
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "+Open house +Harbour");
    EXPECT_EQ(program.heads.back().set.length, 1);
    RunWith(5000, { &program });
    EXPECT_NE(program.TakeNews().find("=Harbour"), std::string::npos);
    EXPECT_GE(+program.heads.back().ping, 0);

    m_harbour.reset();
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "-Harbour");
    EXPECT_NE(dpSetGameServerEx(program, "Harbour"), 0);
    EXPECT_EQ(dpSetGameServerEx(program, "Open house"), 0);
    program.Open(nullptr);
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "open");
    EXPECT_EQ(dpSetGameServerEx(program, "Open house"), 0);
    EXPECT_EQ(dpClose(program), 0) << "the same name again changed nothing";
    program.Watch(servers, false);
    m_server.reset();
    EXPECT_EQ(program.Receive(), k_Lost);
}

TEST_F(InternetTest, ServersOfOneNameCanBothBeChosen)
{
    WriteGameFile("veln/online.txt",
        "internet Internet\n127.0.0.1 0 debian 2\n127.0.0.1 0 debian\nharbour:40000 " + ToHex(m_accounts.serverId)
            + " debian\n");
    Program program("veln/online.txt");
    const u8 servers[] = { k_ClassServer, 5, 2 };
    program.Watch(servers);
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "+debian 2 +debian +debian 3");
    dpVersion version {};
    EXPECT_EQ(dpSetGameServerEx(program, "debian 3"), 0);
    EXPECT_EQ(dpGetAppVersion(program, &version), 0);
    EXPECT_EQ(version.offered, 7u);
}

TEST_F(InternetTest, AServerWithAccountsLetsInWhoeverKnowsHisPassword)
{
    std::string wire;
    m_machine.GetMemoryNetwork().OnSend([&](std::span<const u8> bytes) { wire.append(bytes.begin(), bytes.end()); });
    Program program("veln/online.txt");
    EXPECT_EQ(dpSetGameServerEx(program, "Harbour"), 0);
    dpVersion version {};
    EXPECT_EQ(dpGetAppVersion(program, &version), 0);
    EXPECT_EQ(version.offered, 7u);

    program.Open(nullptr);
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "failed") << "he has not logged in";
    EXPECT_EQ(LogIn(program, "Ana", "wrong"), "2d64 refused");
    EXPECT_EQ(LogIn(program, "Ben", k_Password), "2d64 refused");
    EXPECT_EQ(LogIn(program, "Ana", k_Password), "2d64 accepted");
    program.Open(nullptr);
    RunWith(20, { &program });
    EXPECT_EQ(program.TakeNews(), "open");

    EXPECT_NE(wire.find("Ana"), wire.npos);
    EXPECT_EQ(wire.find(k_Password), wire.npos);
    EXPECT_EQ(m_accounts.Format().find(k_Password), std::string::npos);
    EXPECT_NE(m_accounts.keys["Ana"], MakePublicKey(Accounts::Make().serverId, "Ana", k_Password))
        << "of no use on another server";
}

TEST_F(InternetTest, TenRefusalsEndTheConnection)
{
    Program program("veln/online.txt");
    dpSetGameServerEx(program, "Harbour");
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(LogIn(program, "Ana", "guess"), "2d64 refused");
    EXPECT_EQ(program.Receive(), k_Lost);
}

TEST_F(InternetTest, AServerWithoutAccountsWelcomesEverybody)
{
    Program program("veln/online.txt");
    dpSetGameServerEx(program, "Open house");
    EXPECT_EQ(LogIn(program, "Ana", "anything"), "2d64 accepted");
    EXPECT_EQ(program.packets.back()[2], 1) << "no login is needed";
}

TEST(AccountsText, IsReadAsItWasWritten)
{
    Accounts accounts = Accounts::Make();
    accounts.keys["Ana of the Harbour"][0] = 7;
    const auto read = Accounts::Parse(accounts.Format());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->serverId, accounts.serverId);
    EXPECT_EQ(read->keys, accounts.keys);
    const std::string nameless = ToHex(accounts.serverId) + "\n" + ToHex(PublicKey {}) + "\n";
    EXPECT_EQ(Accounts::Parse(nameless + accounts.Format().substr(nameless.find('\n') + 1))->keys, accounts.keys);
    for (const char* damaged : { "", "0", "xyz", "12 34 Ana", "5f0c2a7b9d3e4f108c6b7a5d4e3f2a1b\nnokey Ana\n" })
        EXPECT_FALSE(Accounts::Parse(damaged)) << damaged;
}

// ---- launch files ---------------------------------------------------------------------------------------------------

TEST_F(ServerTest, ALaunchFileLeadsIntoItsSession)
{
    WriteGameFile("ana.veln517", "server 127.0.0.1\nsession Friday evening\nplayer Ana\n");
    WriteGameFile("ben.veln517", "server 127.0.0.1\nsession Friday evening\nplayer Ben\n");
    WriteGameFile("bad.veln517", "server 127.0.0.1\n");
    EXPECT_EQ(Program::FromLaunchFile("bad.veln517"), nullptr);
    EXPECT_EQ(Program::FromLaunchFile("missing.veln517"), nullptr);

    const auto ana = Program::FromLaunchFile("ana.veln517");
    const auto ben = Program::FromLaunchFile((m_gameFolder.GetPath() / "ben.veln517").c_str());
    Program other;
    ASSERT_TRUE(ana && ben);
    SessionBlock block;
    dpCaps caps;
    ASSERT_EQ(dpGetSessionDesc(*ben, &block), 0);
    EXPECT_EQ(GetText(ToFields(block).name), "Friday evening");
    dpGetCaps(*ben, &caps);
    EXPECT_EQ(caps.flags, 0u);
    dpGetCaps(*ana, &caps);
    EXPECT_EQ(caps.flags, 1u) << "who comes first hosts";

    ben->session = ToFields(block);
    ben->WatchPlayers();
    other.Watch(k_SessionsKey);
    RunWith(1500, { ben.get(), &other });
    EXPECT_EQ(ben->TakeNews().substr(0, 12), "+Ana!@ +Ben*");
    EXPECT_EQ(other.TakeNews(), "") << "it is in nobody's list";
    other.Open(&block);
    RunWith(20, { &other });
    EXPECT_EQ(other.TakeNews(), "failed");
}
