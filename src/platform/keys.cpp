#include "platform/keys.h"

#include <SDL_scancode.h>
#include <strings.h>

#include <algorithm>

namespace plat {

static constexpr Key k_Keys[] = {
    { 0x01, k_KeyEscape, SDL_SCANCODE_ESCAPE, "Escape" },
    { 0x02, '1', SDL_SCANCODE_1, "1" },
    { 0x03, '2', SDL_SCANCODE_2, "2" },
    { 0x04, '3', SDL_SCANCODE_3, "3" },
    { 0x05, '4', SDL_SCANCODE_4, "4" },
    { 0x06, '5', SDL_SCANCODE_5, "5" },
    { 0x07, '6', SDL_SCANCODE_6, "6" },
    { 0x08, '7', SDL_SCANCODE_7, "7" },
    { 0x09, '8', SDL_SCANCODE_8, "8" },
    { 0x0A, '9', SDL_SCANCODE_9, "9" },
    { 0x0B, '0', SDL_SCANCODE_0, "0" },
    { 0x0C, 189, SDL_SCANCODE_MINUS, "Minus" },
    { 0x0D, 187, SDL_SCANCODE_EQUALS, "Equals" },
    { 0x0E, k_KeyBackspace, SDL_SCANCODE_BACKSPACE, "Backspace" },
    { 0x0F, k_KeyTab, SDL_SCANCODE_TAB, "Tab" },
    { 0x10, 'Q', SDL_SCANCODE_Q, "Q" },
    { 0x11, 'W', SDL_SCANCODE_W, "W" },
    { 0x12, 'E', SDL_SCANCODE_E, "E" },
    { 0x13, 'R', SDL_SCANCODE_R, "R" },
    { 0x14, 'T', SDL_SCANCODE_T, "T" },
    { 0x15, 'Y', SDL_SCANCODE_Y, "Y" },
    { 0x16, 'U', SDL_SCANCODE_U, "U" },
    { 0x17, 'I', SDL_SCANCODE_I, "I" },
    { 0x18, 'O', SDL_SCANCODE_O, "O" },
    { 0x19, 'P', SDL_SCANCODE_P, "P" },
    { 0x1A, 219, SDL_SCANCODE_LEFTBRACKET, "Left Bracket" },
    { 0x1B, 221, SDL_SCANCODE_RIGHTBRACKET, "Right Bracket" },
    { 0x1C, k_KeyEnter, SDL_SCANCODE_RETURN, "Enter" },
    { 0x1D, k_KeyCtrl, SDL_SCANCODE_LCTRL, "Left Ctrl" },
    { 0x1E, 'A', SDL_SCANCODE_A, "A" },
    { 0x1F, 'S', SDL_SCANCODE_S, "S" },
    { 0x20, 'D', SDL_SCANCODE_D, "D" },
    { 0x21, 'F', SDL_SCANCODE_F, "F" },
    { 0x22, 'G', SDL_SCANCODE_G, "G" },
    { 0x23, 'H', SDL_SCANCODE_H, "H" },
    { 0x24, 'J', SDL_SCANCODE_J, "J" },
    { 0x25, 'K', SDL_SCANCODE_K, "K" },
    { 0x26, 'L', SDL_SCANCODE_L, "L" },
    { 0x27, 186, SDL_SCANCODE_SEMICOLON, "Semicolon" },
    { 0x28, 222, SDL_SCANCODE_APOSTROPHE, "Apostrophe" },
    { 0x29, 192, SDL_SCANCODE_GRAVE, "Grave" },
    { 0x2A, k_KeyShift, SDL_SCANCODE_LSHIFT, "Left Shift" },
    { 0x2B, 220, SDL_SCANCODE_BACKSLASH, "Backslash" },
    { 0x2C, 'Z', SDL_SCANCODE_Z, "Z" },
    { 0x2D, 'X', SDL_SCANCODE_X, "X" },
    { 0x2E, 'C', SDL_SCANCODE_C, "C" },
    { 0x2F, 'V', SDL_SCANCODE_V, "V" },
    { 0x30, 'B', SDL_SCANCODE_B, "B" },
    { 0x31, 'N', SDL_SCANCODE_N, "N" },
    { 0x32, 'M', SDL_SCANCODE_M, "M" },
    { 0x33, 188, SDL_SCANCODE_COMMA, "Comma" },
    { 0x34, 190, SDL_SCANCODE_PERIOD, "Period" },
    { 0x35, 191, SDL_SCANCODE_SLASH, "Slash" },
    { 0x36, k_KeyShift, SDL_SCANCODE_RSHIFT, "Right Shift" },
    { 0x37, 106, SDL_SCANCODE_KP_MULTIPLY, "Num Multiply" },
    { 0x38, k_KeyAlt, SDL_SCANCODE_LALT, "Left Alt" },
    { 0x39, k_KeySpace, SDL_SCANCODE_SPACE, "Space" },
    { 0x3A, 20, SDL_SCANCODE_CAPSLOCK, "Caps Lock" },
    { 0x3B, 112, SDL_SCANCODE_F1, "F1" },
    { 0x3C, 113, SDL_SCANCODE_F2, "F2" },
    { 0x3D, 114, SDL_SCANCODE_F3, "F3" },
    { 0x3E, 115, SDL_SCANCODE_F4, "F4" },
    { 0x3F, 116, SDL_SCANCODE_F5, "F5" },
    { 0x40, 117, SDL_SCANCODE_F6, "F6" },
    { 0x41, 118, SDL_SCANCODE_F7, "F7" },
    { 0x42, 119, SDL_SCANCODE_F8, "F8" },
    { 0x43, 120, SDL_SCANCODE_F9, "F9" },
    { 0x44, 121, SDL_SCANCODE_F10, "F10" },
    { 0x45, 144, SDL_SCANCODE_NUMLOCKCLEAR, "Num Lock" },
    { 0x46, 145, SDL_SCANCODE_SCROLLLOCK, "Scroll Lock" },
    { 0x47, 103, SDL_SCANCODE_KP_7, "Num 7" },
    { 0x48, 104, SDL_SCANCODE_KP_8, "Num 8" },
    { 0x49, 105, SDL_SCANCODE_KP_9, "Num 9" },
    { 0x4A, 109, SDL_SCANCODE_KP_MINUS, "Num Minus" },
    { 0x4B, 100, SDL_SCANCODE_KP_4, "Num 4" },
    { 0x4C, 101, SDL_SCANCODE_KP_5, "Num 5" },
    { 0x4D, 102, SDL_SCANCODE_KP_6, "Num 6" },
    { 0x4E, 107, SDL_SCANCODE_KP_PLUS, "Num Plus" },
    { 0x4F, 97, SDL_SCANCODE_KP_1, "Num 1" },
    { 0x50, 98, SDL_SCANCODE_KP_2, "Num 2" },
    { 0x51, 99, SDL_SCANCODE_KP_3, "Num 3" },
    { 0x52, 96, SDL_SCANCODE_KP_0, "Num 0" },
    { 0x53, 110, SDL_SCANCODE_KP_PERIOD, "Num Period" },
    { 0x56, 226, SDL_SCANCODE_NONUSBACKSLASH, "Left Backslash" },
    { 0x57, 122, SDL_SCANCODE_F11, "F11" },
    { 0x58, 123, SDL_SCANCODE_F12, "F12" },
    { 0x64, 124, SDL_SCANCODE_F13, "F13" },
    { 0x65, 125, SDL_SCANCODE_F14, "F14" },
    { 0x66, 126, SDL_SCANCODE_F15, "F15" },
    { 0x9C, k_KeyEnter, SDL_SCANCODE_KP_ENTER, "Num Enter" },
    { 0x9D, k_KeyCtrl, SDL_SCANCODE_RCTRL, "Right Ctrl" },
    { 0xB5, 111, SDL_SCANCODE_KP_DIVIDE, "Num Divide" },
    { 0xB7, 44, SDL_SCANCODE_PRINTSCREEN, "Print Screen" },
    { 0xB8, k_KeyAlt, SDL_SCANCODE_RALT, "Right Alt" },
    { 0xC5, 19, SDL_SCANCODE_PAUSE, "Pause" },
    { 0xC7, k_KeyHome, SDL_SCANCODE_HOME, "Home" },
    { 0xC8, k_KeyUp, SDL_SCANCODE_UP, "Up" },
    { 0xC9, 33, SDL_SCANCODE_PAGEUP, "Page Up" },
    { 0xCB, k_KeyLeft, SDL_SCANCODE_LEFT, "Left" },
    { 0xCD, k_KeyRight, SDL_SCANCODE_RIGHT, "Right" },
    { 0xCF, k_KeyEnd, SDL_SCANCODE_END, "End" },
    { 0xD0, k_KeyDown, SDL_SCANCODE_DOWN, "Down" },
    { 0xD1, 34, SDL_SCANCODE_PAGEDOWN, "Page Down" },
    { 0xD2, 45, SDL_SCANCODE_INSERT, "Insert" },
    { 0xD3, k_KeyDelete, SDL_SCANCODE_DELETE, "Delete" },
    { 0xDB, 91, SDL_SCANCODE_LGUI, "Left System" },
    { 0xDC, 92, SDL_SCANCODE_RGUI, "Right System" },
    { 0xDD, 93, SDL_SCANCODE_APPLICATION, "Menu" },
};
static_assert(std::ranges::is_sorted(k_Keys, {}, &Key::scanCode));

std::span<const Key> Keys()
{
    return k_Keys;
}

template <class Matches> static const Key* FindKey(Matches matches)
{
    const auto found = std::ranges::find_if(k_Keys, matches);
    return found == std::end(k_Keys) ? nullptr : found;
}

const Key* FindKeyByScanCode(u32 scanCode)
{
    return FindKey([=](const Key& key) { return key.scanCode == scanCode; });
}

const Key* FindKeyBySdl(u32 sdlScancode)
{
    return FindKey([=](const Key& key) { return key.sdl == sdlScancode; });
}

const Key* FindKeyByCode(u32 code)
{
    return FindKey([=](const Key& key) { return key.code == code; });
}

const Key* FindKeyByName(std::string_view name)
{
    return FindKey([wanted = std::string(name)](const Key& key) { return strcasecmp(key.name, wanted.c_str()) == 0; });
}

const std::vector<Object>& KeyboardObjects()
{
    static const std::vector<Object> k_Objects = [] {
        std::vector<Object> objects;
        for (const Key& key : k_Keys)
            objects.push_back({ Object::Kind::Key, key.scanCode, key.name });
        return objects;
    }();
    return k_Objects;
}

static void AddButtons(std::vector<Object>& objects, u32 firstOffset, u32 count)
{
    for (u32 i = 0; i < count; i++)
        objects.push_back({ Object::Kind::Button, firstOffset + i, "Button " + std::to_string(i) });
}

const std::vector<Object>& MouseObjects()
{
    static const std::vector<Object> k_Objects = [] {
        std::vector<Object> objects {
            { Object::Kind::Axis, k_MouseX, "X Axis" },
            { Object::Kind::Axis, k_MouseY, "Y Axis" },
            { Object::Kind::Axis, k_MouseWheel, "Wheel" },
        };
        AddButtons(objects, k_MouseButtons, k_nMouseButtons);
        return objects;
    }();
    return k_Objects;
}

std::vector<Object> StickObjects(u32 axes, u32 hats, u32 buttons)
{
    static constexpr const char* k_AxisNames[k_nStickAxes]
        = { "X Axis", "Y Axis", "Z Axis", "X Rotation", "Y Rotation", "Z Rotation", "Slider 0", "Slider 1" };

    std::vector<Object> objects;
    for (u32 i = 0; i < k_nStickAxes; i++)
        if (axes >> i & 1)
            objects.push_back({ Object::Kind::Axis, k_StickAxes + 4 * i, k_AxisNames[i] });
    AddButtons(objects, k_StickButtons, std::min(buttons, k_nStickButtons));
    for (u32 i = 0; i < std::min(hats, k_nStickHats); i++)
        objects.push_back({ Object::Kind::Hat, k_StickHats + 4 * i, "POV " + std::to_string(i) });
    return objects;
}

} // namespace plat
