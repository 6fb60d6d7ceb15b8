// Whatever somebody sends, the others play on.
#include "support/bytes.h"
#include "support/mutation.h"
#include "support/server_test.h"

#include <random>

using namespace veln;

// Two players in a game, who hear each other while somebody else misbehaves.
class HostileTest : public ServerTest
{
protected:
    HostileTest()
    {
        Enter(m_ana, MakeGame("Dawn"), "Ana");
        Enter(m_ben, ToBlock(m_ana.session), "Ben");
        dpEnableNewPlayers(m_ana, false);
        RunWith(20, { &m_ana, &m_ben });
    }
    ~HostileTest() override { ExpectPeace(); }

    void ExpectPeace()
    {
        RunWith(20, { &m_ana, &m_ben });
        m_ben.TakeNews();
        m_ana.Send(0, "ok");
        RunWith(20, { &m_ana, &m_ben });
        EXPECT_EQ(m_ben.TakeNews(), "6b6f");
    }

    std::unique_ptr<plat::Stream> Connect()
    {
        const plat::Address server { "127.0.0.1", k_DefaultPort };
        return std::move(m_machine.GetNetwork().Connect({ &server, 1 }, 1000).front());
    }
    std::unique_ptr<plat::Stream> ConnectAndGreet()
    {
        auto stream = Connect();
        FrameWriter hello;
        hello.Write(Frame::Hello, k_Protocol);
        stream->Send(hello.GetBytes());
        return stream;
    }
    static bool IsClosed(plat::Stream& stream)
    {
        u8 room[1000];
        std::optional<std::size_t> got;
        while ((got = stream.Receive(room)) && *got > 0) { }
        return !got;
    }

    Program m_ana, m_ben;
};

TEST_F(HostileTest, AConnectionThatSpeaksNoSenseIsClosed)
{
    const auto isClosedAfter = [&](std::string_view bytes, bool greets = true) {
        const auto stream = greets ? ConnectAndGreet() : Connect();
        stream->Send(Bytes(bytes));
        Run(30);
        return IsClosed(*stream);
    };
    const struct
    {
        const char* what;
        std::string bytes;
    } k_Cases[] = {
        { "an unknown kind", { '\0', '\0', '\x3f' } },
        { "what only a server says", { '\0', '\0', '\x40' } },
        { "a wrong size", { '\1', '\0', '\x7', '\0' } },
        { "more than a frame holds", { '\xff', '\x7f', '\x7' } },
        { "a second greeting", { '\4', '\0', '\0', '\1', '\x4b', '\x58', '\x31' } },
    };
    for (const auto& c : k_Cases)
        EXPECT_TRUE(isClosedAfter(c.bytes)) << c.what;
    EXPECT_TRUE(isClosedAfter({ "\0\0\7", 3 }, false)) << "no greeting first";
    EXPECT_TRUE(isClosedAfter("GET / HTTP/1.1\r\n\r\n", false));
    EXPECT_FALSE(isClosedAfter({ "\0\0\7", 3 })) << "a good frame";
}

TEST_F(HostileTest, WhoeverSaysNothingIsClosedInTime)
{
    const auto silent = Connect(), deaf = ConnectAndGreet();
    RunWith(4000, { &m_ana, &m_ben });
    EXPECT_FALSE(IsClosed(*silent));
    RunWith(2500, { &m_ana, &m_ben });
    EXPECT_TRUE(IsClosed(*silent));
    RunWith(50'000, { &m_ana, &m_ben });
    EXPECT_FALSE(IsClosed(*deaf));
    RunWith(10'000, { &m_ana, &m_ben });
    EXPECT_TRUE(IsClosed(*deaf)) << "it answered no ping";
}

TEST_F(HostileTest, AFloodWaitsInItsSender)
{
    const auto flood = ConnectAndGreet();
    FrameWriter frames;
    for (int i = 0; i < 1000; ++i)
        frames.Write(Frame::Close);
    bool isTaken = true;
    for (int step = 0; step < 300; ++step) {
        isTaken = isTaken && flood->Send(frames.GetBytes());
        if (step % 50 == 0)
            ExpectPeace();
        Run(10);
    }
    EXPECT_FALSE(isTaken) << "the server reads only a little of it at a time";
}

// Good frames with any content, in any order.
TEST_F(HostileTest, RandomFramesHarmNobodyElse)
{
    std::minstd_rand random(1);
    const auto pick = [&](u32 count) { return static_cast<u32>(random() % count); };
    constexpr u16 k_Sizes[] = { 4, 70, 7, 7, 0, 95, 32, 0, 95, 1, 24, 2, 24, 5, 200, 50, 0 };
    std::vector<std::unique_ptr<plat::Stream>> guests(6);
    for (int round = 0; round < 4000; ++round) {
        auto& guest = guests[pick(6)];
        if (!guest || IsClosed(*guest) || pick(200) == 0)
            guest = ConnectAndGreet();
        const u32 kind = 1 + pick(std::size(k_Sizes) - 1);
        std::vector<u8> body(k_Sizes[kind]);
        for (u8& byte : body)
            byte = static_cast<u8>(pick(4) == 0 ? random() : pick(4));
        FrameWriter frame;
        frame.Write(static_cast<Frame>(kind), std::span<const u8>(body));
        guest->Send(frame.GetBytes());
        if (round % 8 == 0)
            Run(10);
        if (round % 500 == 0)
            ExpectPeace();
    }
}

// What a player sends in a short life, damaged in every way.
TEST_F(HostileTest, DamagedFramesHarmNobodyElse)
{
    FrameWriter frames;
    frames.Write(Frame::Hello, k_Protocol);
    frames.Write(Frame::Watch, u16 { 1 }, k_ClassSession);
    frames.Write(Frame::Open, MakeGame("Noon"));
    frames.Write(Frame::CreatePlayer, std::array<char, k_NameSize> { "Cleo" });
    frames.Write(Frame::SetBlob, u8 { 1 });
    frames.Write(Frame::Send, u16 { 0 }, u32 { 7 });
    frames.Write(Frame::Close);
    ReadDamaged(frames.GetBytes(), [&](std::span<const u8> bytes) {
        const auto stream = Connect();
        stream->Send(bytes);
        Run(20);
    });
}

TEST_F(HostileTest, WhatOnlyTheLibrarySaysCannotBeForged)
{
    Program target;
    target.Open(nullptr);
    RunWith(20, { &target });
    target.CreatePlayer("Cleo");
    RunWith(20, { &target });
    target.TakeNews();

    const auto forger = ConnectAndGreet();
    FrameWriter frames;
    frames.Write(Frame::OpenAny);
    frames.Write(Frame::CreatePlayer, std::array<char, k_NameSize> { "Mallory" });
    frames.Write(Frame::Send, u16 { 0 }, u16 { 0x3764 });
    frames.Write(Frame::Send, u16 { 0 }, u16 { 0x6863 });
    forger->Send(frames.GetBytes());
    RunWith(30, { &target });
    EXPECT_EQ(target.TakeNews(), "6863");
}

// A server that sends whatever it likes to whoever connects.
TEST_F(HostileTest, ADamagedServerHarmsNoProgram)
{
    WriteGameFile("veln/bad.txt", "lan Bad\n127.0.0.1:40000 Bad\n");
    GreetingBody greeting { k_Protocol };
    greeting.playerId = 7;
    SessionFields session = ToFields(MakeGame("Noon"));
    session.SetKey(5);
    PlayerFields player;
    player.id = 8;
    player.blobLength = 200;
    FrameWriter frames;
    frames.Write(Frame::Greeting, greeting);
    frames.Write(Frame::Ping, PingBody { 1, 2 });
    frames.Write(Frame::Session, u16 { 1 }, Change::Created, session);
    frames.Write(Frame::Opened, u16 { 8 }, session);
    frames.Write(Frame::PlayerCreated, std::array<char, k_NameSize> { "Cleo" });
    frames.Write(Frame::Player, u16 { 2 }, Change::Created, u16 { 1 }, player);
    frames.Write(Frame::Data, u16 { 8 }, u32 { 1 });
    frames.Write(Frame::Packet, u16 { 8 }, u16 { 0 }, u32 { 1 });
    frames.Write(Frame::Host, u16 { 7 });
    frames.Write(Frame::Removed);

    std::vector<u8> answer;
    std::vector<std::unique_ptr<plat::Stream>> guests;
    const auto listener = m_machine.GetNetwork().Listen(40000, false);
    const auto ticker = m_machine.GetClock().Every(10, [&] {
        if (auto guest = listener->Accept()) {
            guest->Send(answer);
            guests.push_back(std::move(guest));
        }
    });
    std::string news;
    ReadDamaged(frames.GetBytes(), [&](std::span<const u8> bytes) {
        answer.assign(bytes.begin(), bytes.end());
        Program program("veln/bad.txt");
        program.Watch(k_SessionsKey);
        program.session = session;
        program.WatchPlayers();
        program.Open(nullptr);
        program.Receive();
        program.CreatePlayer("Cleo");
        program.Receive();
        for (const PlayerFields& heard : program.players)
            EXPECT_LE(heard.blobLength, sizeof heard.blob);
        if (news.empty())
            news = program.TakeNews();
        guests.clear();
        m_ana.Receive(); // pings want an answer
        m_ben.Receive();
    });
    EXPECT_EQ(news, "+Noon open +!@ 0001 3764") << "undamaged, until a player is created";
}
