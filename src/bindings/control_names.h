// What a control is called. Files have the names that devices give their keys and buttons and count from 0; the player
// reads translated names that count from 1: "Joystick0 Button 2" is his "Joystick1 Button 3".
#pragma once

#include "core/base/types.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One look at what is attached. The devices that the shell plays with are others.
using Sticks = std::vector<std::unique_ptr<plat::Device>>;
Sticks LookAtSticks();

// Controls of the mouse and of sticks begin with these, in files as on the screen: "Mouse X Axis".
inline constexpr std::string_view k_Mouse = "Mouse";
inline constexpr std::string_view k_Joystick = "Joystick";

// Texts that the layout gives.
struct BindingWords
{
    std::string up, down, left, right;                      // directions of a hat
    std::string unbound;                                    // in place of a control
    std::array<std::array<std::string, 2>, 3> modifierKeys; // left and right Ctrl, Alt and Shift, as files name them
    std::string abortKey;                                   // ends a game, whatever the player binds
};

// In the order in which files have the directions of a hat.
enum class HatDirection { Up, Right, Down, Left };
inline constexpr HatDirection k_HatDirections[]
    = { HatDirection::Up, HatDirection::Right, HatDirection::Down, HatDirection::Left };

// A hat can serve as two axes: up and left are their first halves, right and down their second ones.
constexpr bool IsSecondHalf(HatDirection direction)
{
    return direction == HatDirection::Right || direction == HatDirection::Down;
}

inline constexpr std::string_view k_UnknownHat = "POV 0"; // of a stick that is away or has none
std::string_view GetHatName(const plat::Device& stick);

// "Joystick1 X Axis" in its parts.
struct StickControl
{
    i32 stick; // as the text counts it
    std::string_view object;
};
inline constexpr i32 k_MostSticks = 99; // a higher number is no stick's
std::optional<StickControl> ParseStickControl(std::string_view control);

std::string GetStickControl(i32 stick, std::string_view object);

std::string_view GetDeviceObject(std::string_view control); // "X Axis" of a mouse or stick; empty for a key

class ControlNames
{
public:
    void SetWords(BindingWords words) { m_words = std::move(words); }
    const BindingWords& GetWords() const { return m_words; }

    void AddTranslation(std::string_view file, std::string_view display); // the first one for a name holds, both ways
    void AddButtons(const Sticks& sticks);                                // theirs and those of the mouse
    std::string TranslateBindingName(std::string_view file) const;
    std::string UntranslateBindingName(std::string_view display) const;

    std::string FromFile(std::string_view name) const;
    std::string ToFile(std::string_view control) const;

    bool IsUnbound(std::string_view control) const;

    const std::string& GetWord(HatDirection direction) const;
    std::string GetHatControl(i32 stick, HatDirection direction) const; // the stick counted from 1
    bool IsHatDirection(std::string_view object) const;

private:
    struct TranslationPair
    {
        std::string file, display;
    };

    BindingWords m_words;
    std::vector<TranslationPair> m_translations;
};
