/*
 * Tests how a message gets from BroadcastAll to the listeners, and what chat, the shared player
 * list and timers make of it. Listeners are in line from construction to destruction, so the order
 * in which a test creates and destroys its objects is part of what it checks. The shared list, the
 * mute list and the local player are global state that must be set up before a chat line is heard.
 */
#include "core/base/text.h"
#include "net/chat_listener.h"
#include "net/net_test.h"
#include "net/timer.h"

#include <gmock/gmock.h>

namespace {

class Ear : public NetListener
{
public:
    explicit Ear(std::string* heard, char name, bool takes = false)
        : m_heard(*heard)
        , m_name(name)
        , m_takes(takes)
    { }
    bool OnNetMessage(const NetMessage&) override
    {
        m_heard += m_name;
        // Destroys another listener in the middle of the broadcast. Without a leaver this does
        // nothing.
        leaver.reset();
        return m_takes;
    }

    std::unique_ptr<Ear> leaver; // goes while this one hears

private:
    std::string& m_heard;
    const char m_name;
    const bool m_takes;
};

const NetMessage k_SomeMessage(net_message::k_Launch);

class Chat : public NetChatListener
{
public:
    void AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError) override
    {
        lines += (sender != nullptr ? sender->GetName() : "") + " " + static_cast<char>(kind) + " ";
        lines += std::string(text) + (isError ? "!" : "") + "\n";
    }
    // The old lines are cleared first, so an empty result means that this message was not shown.
    // The message must be taken even then.
    std::string Hear(u16 sender, std::string_view payload)
    {
        lines.clear();
        EXPECT_TRUE(OnNetMessage(NetMessage(net_message::k_Chat, AsBytes(payload), sender)));
        return lines;
    }

    std::string lines;
};

} // namespace

using ListenerTest = NetTest;

TEST_F(ListenerTest, AllHearAMessageInOrderWhoeverTakesIt)
{
    EXPECT_FALSE(NetListener::BroadcastAll(k_SomeMessage));

    std::string heard;
    Ear a(&heard, 'a', true);
    auto b = std::make_unique<Ear>(&heard, 'b');
    const Ear c(&heard, 'c');
    // The first listener takes the message, yet b and c still hear it. The result only says that
    // somebody took it.
    EXPECT_TRUE(NetListener::BroadcastAll(k_SomeMessage));
    EXPECT_EQ(heard, "abc");

    heard.clear();
    // Now a owns b and destroys it while hearing, before b has had its turn. The broadcast must
    // skip b and still reach c.
    a.leaver = std::move(b);
    NetListener::BroadcastAll(k_SomeMessage);
    EXPECT_EQ(heard, "ac");
}

TEST_F(ListenerTest, OneTooManyHearsNothingAndLeavesWithoutTrace)
{
    std::string heard;
    std::vector<std::unique_ptr<Ear>> ears;
    // The last two come when all places are taken. One of them is destroyed at once, which must
    // not free a place of somebody else, and the other must not move up when the sixth listener
    // goes.
    for (std::size_t i = 0; i < NetListener::k_MostListeners + 2; ++i)
        ears.push_back(std::make_unique<Ear>(&heard, i < NetListener::k_MostListeners ? '.' : 'x'));
    ears.pop_back();
    ears.erase(ears.begin() + 5);
    NetListener::BroadcastAll(k_SomeMessage);
    EXPECT_EQ(heard, std::string(NetListener::k_MostListeners - 1, '.'));
}

TEST_F(ListenerTest, ChatShowsWhatThePlayerWantsToRead)
{
    g_NetLocalPlayer = MakePlayer(1, "Ana", 1);
    Chat chat;
    // Must come before the reports below, which are told for this session's players and would not
    // fit otherwise.
    NetSharedPlayerList::SetSession(&k_SomeSession);
    for (const NetPlayer& player : { MakePlayer(2, "Ben", 1), MakePlayer(3, "Cleo", 2), MakePlayer(4, "Dan", 1) })
        NetListener::BroadcastAll(MakePlayerDelta(veln::Change::Created, player));
    g_MuteList.Add(NetKeyData::OfPlayer(4));

    using namespace std::literals;
    // A payload is one character for the kind, the text up to a zero, and a style behind it, where
    // 'e' marks an error. The literals need the sv suffix because a plain C string would end at
    // that zero. Sender 0 is the local player, so his line bears the name Ana.
    const struct
    {
        u16 sender;
        std::string_view payload, line;
    } k_Cases[] = {
        { 2, "phello\0"sv, "Ben p hello\n" }, { 0, "pmine\0"sv, "Ana p mine\n" }, { 3, "rpsst\0"sv, "Cleo r psst\n" },
        { 2, "gattack\0"sv, "Ben g attack\n" }, { 3, "gattack\0"sv, "" }, // another team's
        { 9, "gattack\0"sv, "" },                                         // nobody knows him
        { 4, "phello\0"sv, "" },                                          // muted
        { k_NoPlayer, "swelcome\0s"sv, " s welcome\n" }, { k_NoPlayer, "slost\0e"sv, " s lost!\n" },
        { 2, "slost\0e"sv, "" },                  // only this machine speaks for the system
        { k_NoPlayer, "sshort"sv, " s short\n" }, // neither end nor style
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(chat.Hear(c.sender, c.payload), c.line) << c.payload;
    EXPECT_FALSE(chat.OnNetMessage(k_SomeMessage));
}

TEST_F(ListenerTest, SharedPlayersStayWhileSomebodyUsesThem)
{
    NetSharedPlayerList::Use first = NetSharedPlayerList::Acquire(), second = NetSharedPlayerList::Acquire();
    NetSharedPlayerList::SetSession(&k_SomeSession);
    NetListener::BroadcastAll(MakePlayerDelta(veln::Change::Created, MakePlayer(2, "Ben")));
    first.reset();
    ASSERT_NE(NetSharedPlayerList::FindPlayerById(2), nullptr);
    // The last user takes the list with him. It is emptied and no longer listens, so the same
    // report finds no taker below.
    second.reset();
    EXPECT_EQ(NetSharedPlayerList::FindPlayerById(2), nullptr);
    EXPECT_FALSE(NetListener::BroadcastAll(MakePlayerDelta(veln::Change::Created, MakePlayer(2, "Ben"))));
}

TEST_F(ListenerTest, TimersExpireAfterTheirTimeOnly)
{
    NetTimer timer;
    EXPECT_TRUE(timer.Expired());
    timer.Set(0);
    EXPECT_TRUE(timer.Expired());
    timer.Set(100);
    // 90 ms fall short of the 100 that were set, and 20 more go past them. The exact moment is
    // left open.
    Run(90);
    EXPECT_FALSE(timer.Expired());
    Run(20);
    EXPECT_TRUE(timer.Expired());
}
