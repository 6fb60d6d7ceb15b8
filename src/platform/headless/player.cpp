/*
 * Turns the acts of a person into changes of the input devices and messages to the foreground
 * window. Each act is noted in the journal first, then goes to HeadlessInput, and keys, pointer
 * moves and closing also go through Send to the message queue. Shift and Alt are remembered here,
 * because they decide which messages and characters a key gives. Type works backwards, from a
 * character to the key that writes it.
 */
#include "platform/headless/player.h"

#include "kx3shell.h"
#include "platform/keys.h"

#include <algorithm>

namespace plat {

// What the keys of an American board write, by scan code from Escape on. 0: nothing.
static constexpr char k_Plain[] = "\x1B"
                                  "1234567890-=\b\tqwertyuiop[]\r\0asdfghjkl;'`\0\\zxcvbnm,./";
static constexpr char k_Shifted[] = "\x1B"
                                    "!@#$%^&*()_+\b\tQWERTYUIOP{}\r\0ASDFGHJKL:\"~\0|ZXCVBNM<>?";
// 53 keys and the closing zero make 0x36, so a character missing from either table stops the
// build. Escape has a literal of its own because \x would swallow the digits that follow it in
// k_Plain.
static_assert(sizeof k_Plain == sizeof k_Shifted && sizeof k_Plain == 0x36);

static char CharacterOf(u32 scanCode, bool shift)
{
    if (scanCode == k_ScanSpace)
        return ' ';
    // Scan codes count from 1 and the table from 0: code 2 reads index 1, which is 1 or, with
    // Shift, an exclamation mark. The last code with an entry is 0x35, the slash.
    return scanCode < sizeof k_Plain ? (shift ? k_Shifted : k_Plain)[scanCode - 1] : '\0';
}

Player::Player(Journal& journal, HeadlessWindows& windows, HeadlessInput& input, const Picture& picture)
    : m_journal(journal)
    , m_windows(windows)
    , m_input(input)
    , m_picture(picture)
{ }

void Player::Send(u32 code, u32 value)
{
    // With no window in front, the message is dropped.
    if (const WindowId window = m_windows.GetForeground())
        m_windows.Post({ window, code, value });
}

void Player::MoveTo(Point position)
{
    // A picture without a size has no edges to stop at, and clamp must not get an upper bound
    // below the lower one. At 640 by 480, a move to 700,-5 ends at 639,0.
    if (m_picture.GetWidth() > 0) {
        position.x = std::clamp(position.x, 0, static_cast<i32>(m_picture.GetWidth()) - 1);
        position.y = std::clamp(position.y, 0, static_cast<i32>(m_picture.GetHeight()) - 1);
    }
    m_journal.Note("player moves to %d,%d", position.x, position.y);
    m_input.MovePointer(position);
    // Sent after the move, so that a program which answers the query finds the new position.
    Send(k_MsgPointerQuery);
}

void Player::Press(Button button)
{
    m_journal.Note("player presses button %u", button);
    m_input.ChangeButton(button, true);
}

void Player::Release(Button button)
{
    m_journal.Note("player releases button %u", button);
    m_input.ChangeButton(button, false);
}

void Player::TurnWheel(i32 notches)
{
    m_journal.Note("player turns the wheel by %d", notches);
    m_input.TurnWheel(notches);
}

// The device changes first, then the messages follow. With Shift held, the A key gives a key-down
// and then the character A; keys that write nothing give no character. While Alt is held, a press
// reaches only the device.
void Player::ChangeKey(const Key& key, bool down)
{
    m_journal.Note("player %s %s", down ? "presses" : "releases", key.name);
    m_input.ChangeKey(key.scanCode, down);
    if (key.code == k_KeyShift)
        m_shift = down;
    if (key.code == k_KeyAlt)
        m_alt = down;

    if (!down) {
        Send(m_alt ? k_MsgSystemKeyUp : k_MsgKeyUp, key.code);
    } else if (!m_alt) {
        Send(k_MsgKeyDown, key.code);
        // Through u8, as a negative char would fill the upper bits: 0xE9 would become 0xFFFFFFE9.
        if (const char character = CharacterOf(key.scanCode, m_shift))
            Send(k_MsgChar, static_cast<u8>(character));
    }
}

bool Player::PressKey(std::string_view name)
{
    const Key* key = FindKeyByName(name);
    if (key)
        ChangeKey(*key, true);
    return key;
}

bool Player::ReleaseKey(std::string_view name)
{
    const Key* key = FindKeyByName(name);
    if (key)
        ChangeKey(*key, false);
    return key;
}

bool Player::TapKey(std::string_view name)
{
    // An unknown name fails at the press, and no release is tried.
    return PressKey(name) && ReleaseKey(name);
}

void Player::Type(std::string_view text)
{
    for (const char wanted : text) {
        // The tables have a carriage return on their Enter key, so a line feed would find no key.
        const char character = wanted == '\n' ? '\r' : wanted;
        const auto writes = [=](const Key& key) {
            return CharacterOf(key.scanCode, false) == character || CharacterOf(key.scanCode, true) == character;
        };
        const auto keys = Keys();
        const auto key = std::ranges::find_if(keys, writes);
        if (key == keys.end()) { // as from a board that has it
            Send(k_MsgChar, static_cast<u8>(character));
            continue;
        }
        // With no Shift held, a needs only its key, while A differs from what the key writes and
        // gets Left Shift pressed before and released after it.
        const bool withShift = CharacterOf(key->scanCode, m_shift) != character;
        if (withShift)
            PressKey("Left Shift");
        ChangeKey(*key, true);
        ChangeKey(*key, false);
        if (withShift)
            ReleaseKey("Left Shift");
    }
}

u32 Player::PlugInStick(std::string product, u32 axes, u32 hats, u32 buttons)
{
    m_journal.Note("player plugs in %s", product.c_str());
    return m_input.PlugInStick(std::move(product), axes, hats, buttons);
}

void Player::MoveStick(u32 stick, u32 offset, i32 value)
{
    m_journal.Note("player moves %u of stick %u to %d", offset, stick, value);
    m_input.ChangeStick(stick, offset, value);
}

void Player::PullOutStick(u32 stick)
{
    m_journal.Note("player pulls out stick %u", stick);
    m_input.PullOutStick(stick);
}

void Player::CloseWindow()
{
    m_journal.Note("player closes the window");
    // Only asks: the window stays until the program itself calls Close.
    Send(k_MsgClose);
}

void Player::SwitchAway()
{
    m_journal.Note("player switches away");
    // Forgotten here, so that keys pressed after the return don't count as shifted or as held with
    // Alt.
    m_shift = m_alt = false;
    m_windows.SwitchAway();
}

void Player::SwitchBack()
{
    m_journal.Note("player switches back");
    m_windows.SwitchBack();
}

} // namespace plat
