#pragma once

#include "platform/headless/headless_display.h"
#include "platform/headless/headless_windows.h"

namespace plat {

struct Key;

// The person in front of the machine, with hands on mouse, keyboard and sticks. Everything happens at the clock's
// present time and reaches the program as from a real window, through devices and messages alike.
class Player
{
public:
    enum Button : u32 { Left, Right, Middle, Side };

    Player(Journal& journal, HeadlessWindows& windows, HeadlessInput& input, const Picture& picture);

    void MoveTo(Point position); // in pixels of the picture, at whose edges the pointer stops
    void Press(Button button = Left);
    void Release(Button button = Left);
    void TurnWheel(i32 notches);

    // Keys by their names in platform/keys.h. False: there is no such key.
    bool PressKey(std::string_view name);
    bool ReleaseKey(std::string_view name);
    bool TapKey(std::string_view name);
    void Type(std::string_view text); // Latin-1

    u32 PlugInStick(std::string product, u32 axes = 0b11, u32 hats = 1, u32 buttons = 4); // returns its number
    void MoveStick(u32 stick, u32 offset, i32 value); // platform/keys.h has the offsets; axes go from -1000 to 1000
    void PullOutStick(u32 stick);

    void CloseWindow(); // by its own button
    void SwitchAway();  // to another program: nothing but sticks reaches this one
    void SwitchBack();

private:
    void ChangeKey(const Key& key, bool down);
    void Send(u32 code, u32 value = 0);

    Journal& m_journal;
    HeadlessWindows& m_windows;
    HeadlessInput& m_input;
    const Picture& m_picture;
    bool m_shift = false, m_alt = false;
};

} // namespace plat
