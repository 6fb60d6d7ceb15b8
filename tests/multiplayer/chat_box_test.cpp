/*
 * Drives a chat box from both sides: Hear broadcasts a message as if it came from the network, and
 * Enter writes a line into the input field as the player would. The rows of the box show what the
 * player sees, while a second player in the lobby records what was really sent. The box stands
 * beside the one on the lobby page, so the lobby has to be entered before it is made.
 */
#include "multiplayer/chat_box.h"

#include "core/base/byte_writer.h"
#include "multiplayer/net_shell_test.h"
#include "net/net_func.h"
#include "shell/controls/shell_text_field.h"
#include "ui/ui.h"

namespace {

constexpr u32 k_Ink = 0xE0D8D0, k_Quiet = 0xA89888, k_Warning = 0x4058E8, k_Amber = 0x30A8F8, k_Green = 0x78C878;

// A chat box of its own, which hears what the page's hears.
class ChatBoxTest : public NetShellTest
{
protected:
    void MakeBox()
    {
        EnterLobby("Ana");
        i32 result = result::k_Ok;
        m_box.reset(Make<ChatBox>(&result, ozu_UniqueId(), "lobbywindow.chatbox", nullptr, nullptr));
        ASSERT_EQ(result, result::k_Ok);
    }

    // The bytes are copied one by one, so a NUL inside the line survives. "sNo\0e" becomes the
    // kind s, the text "No", a NUL, the style e and a last NUL.
    void Hear(u16 sender, const std::string& line) // kind, text and, behind a NUL, its style
    {
        ByteWriter payload;
        for (const char c : line)
            payload.WriteU8(static_cast<u8>(c));
        payload.WriteU8(0);
        NETFunc::Broadcast(NetMessage(net_message::k_Chat, payload.GetBytes(), sender));
    }

    std::string GetRow(i32 row) const { return m_box->GetItem(row)->GetText(); }
    // Joins the rows without a separator, so a line that was broken over several rows reads as one
    // again.
    std::string GetAll() const
    {
        std::string all;
        for (i32 row = 0; row < m_box->GetRowCount(); ++row)
            all += GetRow(row);
        return all;
    }

    void Enter(const char* text)
    {
        m_box->GetInputField()->SetText(text);
        // Setting the text sends nothing. This notice is what the field gives when the line is
        // finished.
        m_box->GetInputField()->Notify(ShellTextField::k_Entered, 0);
    }

    std::unique_ptr<ChatBox> m_box;
};

} // namespace

TEST_F(ChatBoxTest, EachKindOfLineHasItsLook)
{
    using namespace std::string_literals;
    MakeBox();
    constexpr u16 k_Stranger = 777;
    const u16 own = g_NetLocalPlayer.GetId();
    const struct
    {
        u16 sender;
        // The first letter picks the look and is not shown. An unknown sender is called
        // "Somebody", and a line break becomes a blank, so that the rest cannot pass for a line of
        // another player. The s suffix keeps the NUL within the literals.
        std::string line, shown;
        u32 colour;
    } k_Cases[] = {
        { own, "phello", "[Ana:] hello", k_Ink },
        { own, "rhello", "[Ana:] hello", k_Amber },
        { own, "ghello", "[Ana:] hello", k_Green },
        { k_Stranger, "phello", "[Somebody:] hello", k_Ink },
        { own, "p<3 <B:1>", "[Ana:] <3 <B:1>", k_Ink },
        { own, "phi\n[Ben:] bye", "[Ana:] hi [Ben:] bye", k_Ink }, // speaks for nobody else
        { k_NoPlayer, "sWelcome\0s"s, "- Welcome", k_Quiet },
        { k_NoPlayer, "sNo\0e"s, "! No", k_Warning },
    };
    for (const auto& c : k_Cases) {
        const i32 row = m_box->GetRowCount();
        Hear(c.sender, c.line);
        ASSERT_EQ(m_box->GetRowCount(), row + 1) << c.line;
        EXPECT_EQ(GetRow(row), c.shown);
        EXPECT_EQ(m_box->GetItem(row)->GetTextStyle().colour, c.colour) << c.line;
    }

    m_box->SetText("");
    // The long line takes several rows, so their sum is counted. The limit of 255 includes the
    // "[Ana:] " in front, which leaves 248 of the 600 letters.
    Hear(own, 'p' + std::string(600, 'i'));
    EXPECT_EQ(GetAll().size(), 255u);
}

TEST_F(ChatBoxTest, WhatIsWrittenGoesToWhomItIsMeantFor)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    MakeBox();
    ASSERT_TRUE(Await([&] { return ben.FindPlayer("Ana") != nullptr; }));

    // An empty line is not sent, as the count of two lines further down shows.
    Enter("");
    Enter("to all");
    EXPECT_TRUE(m_box->GetInputField()->GetValue().empty());
    m_box->SetTeamMode(true); // who has no team speaks to all
    Enter("to my team");
    EXPECT_TRUE(Await([&] { return ben.GetLines().size() == 2; }));

    // Ben has gone. What was meant for him is for nobody else.
    m_box->SetWhisperMode(true);
    // Whispering is on, but nobody is chosen. The line is dropped and the field emptied, and the
    // mode ends with it, so the next line goes to everybody again.
    Enter("the password is kettle");
    EXPECT_TRUE(m_box->GetInputField()->GetValue().empty());
    Enter("where is Ben?");
    EXPECT_TRUE(Await([&] { return ben.GetLines().size() == 3; }));
    // The question was sent after the password and has arrived, so the password would be in this
    // list if it had been sent.
    EXPECT_EQ(ben.GetLines(), (std::vector<std::string> { "Ana: to all", "Ana: to my team", "Ana: where is Ben?" }));

    const NetPlayer target(*ben.FindPlayer("Ben"));
    m_box->SetWhisperMode(true);
    m_box->SetWhisperTarget(&target);
    Enter("psst");
    EXPECT_TRUE(Await([&] { return ben.GetLines().size() == 4; }));
    // The writer sees her own whisper too, in amber, but not the line that was dropped.
    EXPECT_EQ(GetAll(), "[Ana:] to all[Ana:] to my team[Ana:] where is Ben?[Ana:] psst");
    EXPECT_EQ(m_box->GetItem(3)->GetTextStyle().colour, k_Amber);
}
