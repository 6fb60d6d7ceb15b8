// What the players of a session say, and the line in which the player writes. Every chat box hears everything.
//
// Its layout block holds one for each kind of line, "chatmessage" and so on, which gives colour, bold and italic. The
// text there stands before lines of the program, and in place of a speaker whom nobody knows. "errorsound" names a
// sound.
#pragma once

#include "controls/text_box.h"
#include "net/chat_listener.h"

class ozu_Sound;
class ShellTextField;

class ChatBox : public ozu_TextBox, public NetChatListener
{
public:
    ChatBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ChatBox() override;

    ShellTextField* GetInputField() const { return m_pInputField.get(); } // null: nobody can write here
    void TakeKeys();                                                      // what is typed from now on is said

    // To whom the player whispers while he does, and whom he has chosen to do something with. He belongs to a list,
    // which takes him away here before he goes.
    const NetPlayer* GetWhisperTarget() const { return m_pWhisperTarget; }
    void SetWhisperTarget(const NetPlayer* player) { m_pWhisperTarget = player; } // null: nobody
    bool IsWhisperMode() const { return m_bWhisper; }
    void SetWhisperMode(bool on) { m_bWhisper = on; }
    bool IsTeamMode() const { return m_bTeam; }
    void SetTeamMode(bool on) { m_bTeam = on; } // what he writes is for his team
    void DropLine();                            // what he has begun was for those who were here, or for one of them

    void AddLine(const NetPlayer* sender, Kind kind, std::string_view text, bool isError) override;
    void Tick() override;

private:
    enum Look { k_SystemLook, k_ErrorLook, k_ChatLook, k_WhisperLook, k_TeamLook, k_LookCount };

    i32 InitCreate(const std::string& block);
    i32 LoadErrorSound(const std::string& block);
    void PlayErrorSound();
    void Send();
    void SendText(const std::string& text);
    static Look FindLook(Kind kind, bool isError);

    std::array<std::unique_ptr<ozu_TextBase>, k_LookCount> m_looks;
    ozu_Sound* m_pErrorSound = nullptr; // one use of the sound manager's
    std::unique_ptr<ShellTextField> m_pInputField;
    const NetPlayer* m_pWhisperTarget = nullptr;
    bool m_bWhisper = false;
    bool m_bTeam = false;
};
