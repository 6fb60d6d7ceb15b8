// The names and numbers of everything a player can press or move. They end up in files that the game reads, so a key is
// named by its place on the board, whatever letter the player's layout puts there.
#pragma once

#include "platform/platform.h"

namespace plat {

struct Key
{
    u8 scanCode; // its offset in the keyboard's state, and in key records
    u8 code;     // what k_MsgKeyDown and k_MsgKeyUp carry
    u16 sdl;     // SDL_Scancode
    const char* name;
};

// All keys by ascending scan code: the order of the keyboard's objects.
std::span<const Key> Keys();

// Null: there is no such key.
const Key* FindKeyByScanCode(u32 scanCode);
const Key* FindKeyBySdl(u32 sdlScancode);
const Key* FindKeyByCode(u32 code); // the first of those that share it: left Ctrl, Alt and Shift, the main Enter
const Key* FindKeyByName(std::string_view name); // in any letter case

enum ScanCode : u8 {
    k_ScanEscape = 0x01,
    k_ScanTab = 0x0F,
    k_ScanEnter = 0x1C,
    k_ScanLeftCtrl = 0x1D,
    k_ScanLeftShift = 0x2A,
    k_ScanRightShift = 0x36,
    k_ScanLeftAlt = 0x38,
    k_ScanSpace = 0x39,
    k_ScanRightCtrl = 0x9D,
    k_ScanRightAlt = 0xB8,
};

enum KeyCode : u8 { // letters and digits go by their ASCII capitals
    k_KeyBackspace = 8,
    k_KeyTab = 9,
    k_KeyEnter = 13,
    k_KeyShift = 16,
    k_KeyCtrl = 17,
    k_KeyAlt = 18,
    k_KeyEscape = 27,
    k_KeySpace = 32,
    k_KeyEnd = 35,
    k_KeyHome = 36,
    k_KeyLeft = 37,
    k_KeyUp = 38,
    k_KeyRight = 39,
    k_KeyDown = 40,
    k_KeyDelete = 46,
};

// Places in the state of a mouse: axes in pixels of the picture, the wheel in notches, buttons 0x80 while held.
enum MouseOffset : u32 {
    k_MouseX = 0,
    k_MouseY = 4,
    k_MouseWheel = 8,
    k_MouseButtons = 12, // left, right, middle, side
};
inline constexpr u32 k_nMouseButtons = 4;

// Places in the state of a stick: eight axes and four hats of four bytes each, then one byte a button. A hat reads in
// hundredths of a degree clockwise from forward, k_HatCentred while nobody touches it.
enum StickOffset : u32 {
    k_StickAxes = 0, // X, Y, Z, their rotations, two sliders
    k_StickHats = 32,
    k_StickButtons = 48,
};
inline constexpr u32 k_nStickAxes = 8, k_nStickHats = 4, k_nStickButtons = 32;
inline constexpr i32 k_HatCentred = -1;

inline constexpr i32 k_Pressed = 0x80; // value of a held key or button

const std::vector<Object>& KeyboardObjects();
const std::vector<Object>& MouseObjects();

// The objects of a stick that has the axes whose bits are set (bit 0: X), and so many hats and buttons.
std::vector<Object> StickObjects(u32 axes, u32 hats, u32 buttons);

} // namespace plat
