// What the players of a session say, and the line in which the player writes. Every chat box hears everything.
#pragma once

#include "controls/text_box.h"
#include "net/chat_listener.h"

class ShellTextField;

class ChatBox : public ozu_TextBox, public NetChatListener
{
public:
    ChatBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ChatBox() override;

    ShellTextField* GetInputField() const { return m_pInputField.get(); } // null: nobody can write here

    // To whom the player whispers while he does, and whom he has chosen to do something with. He belongs to a list,
    // which takes him away here before he goes.
    const NetPlayer* GetWhisperTarget() const { return m_pWhisperTarget; }
    void SetWhisperTarget(const NetPlayer* player) { m_pWhisperTarget = player; } // null: nobody
    bool IsWhisperMode() const { return m_bWhisper; }
    void SetWhisperMode(bool on) { m_bWhisper = on; }
    bool IsTeamMode() const { return m_bTeam; }
    void SetTeamMode(bool on) { m_bTeam = on; } // what he writes is for his team

    void AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError) override;

private:
    std::unique_ptr<ShellTextField> m_pInputField;
    const NetPlayer* m_pWhisperTarget = nullptr;
    bool m_bWhisper = false;
    bool m_bTeam = false;
};
