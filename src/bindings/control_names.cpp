/*
 * Translates names of controls between files and the screen, and splits them into device, number
 * and object. FromFile first raises the stick number by one and then looks up a translation;
 * ToFile goes the other way round, so translation pairs hold stick numbers that count from 1. The
 * pairs are searched from the front, which makes the order of AddTranslation and AddButtons calls
 * matter: the first match holds. A name without a pair passes through as it is. The words for hat
 * directions have to be set before names are built from them or compared with them.
 */
#include "bindings/control_names.h"

#include "core/base/text.h"
#include "platform/keys.h"

#include <algorithm>
#include <charconv>

// Two of the same product count as one: the game and the shell's own devices know them by the same numbers.
Sticks LookAtSticks()
{
    Sticks sticks;
    for (auto& stick : plat::Current().GetInput().Sticks(-1000, 1000)) {
        const auto isSame = [&](const auto& known) { return EqualsNoCase(known->Product(), stick->Product()); };
        // A stick that is skipped leaves no gap: the index in the result plus one is the number
        // the player sees.
        if (std::ranges::none_of(sticks, isSame))
            sticks.push_back(std::move(stick));
    }
    return sticks;
}

// Takes the first hat of the stick. The view may point into the device's own list, so it should
// not be kept longer than the device.
std::string_view GetHatName(const plat::Device& stick)
{
    const auto hat = std::ranges::find(stick.Objects(), plat::Object::Kind::Hat, &plat::Object::kind);
    return hat != stick.Objects().end() ? std::string_view(hat->name) : k_UnknownHat;
}

// ---- the parts of a name --------------------------------------------------------------------------------------------

std::optional<StickControl> ParseStickControl(std::string_view control)
{
    if (!StartsWithNoCase(control, k_Joystick))
        return {};
    control.remove_prefix(k_Joystick.size());

    // from_chars accepts no leading space or plus sign, so "Joystick X Axis" fails here. It does
    // accept a minus sign, which is why negative numbers are refused below.
    i32 stick = 0;
    const auto [end, error] = std::from_chars(control.data(), control.data() + control.size(), stick);
    control.remove_prefix(static_cast<std::size_t>(end - control.data()));
    // The number must end at a space or at the end of the text: "Joystick1 X Axis" and "Joystick1"
    // pass, "Joystick1X" does not.
    const bool isWhole = control.empty() || control.front() == ' ';
    if (error != std::errc() || !isWhole || stick < 0 || stick > k_MostSticks)
        return {};
    // The object is a view into the caller's text, without the space before it. With nothing left,
    // substr(1) would throw.
    return StickControl { stick, control.substr(control.empty() ? 0 : 1) };
}

// The reverse of ParseStickControl. The number is written as given; shifting between the two
// counts is the caller's part.
std::string GetStickControl(i32 stick, std::string_view object)
{
    std::string control = std::string(k_Joystick) + std::to_string(stick);
    return object.empty() ? control : control + " " + std::string(object);
}

std::string_view GetDeviceObject(std::string_view control)
{
    if (const auto stick = ParseStickControl(control))
        return stick->object;
    // The size test keeps the start of substr within the text: "Mouse" alone gives an empty
    // object, "Mouse X Axis" gives "X Axis".
    const bool isMouse = StartsWithNoCase(control, k_Mouse) && control.size() > k_Mouse.size();
    return isMouse ? control.substr(k_Mouse.size() + 1) : std::string_view();
}

// ---- translation ----------------------------------------------------------------------------------------------------

void ControlNames::AddTranslation(std::string_view file, std::string_view display)
{
    m_translations.push_back({ std::string(file), std::string(display) });
}

// "Button 2" becomes "Button 3". A name without a number stays.
static std::string Renumber(std::string_view object, u32 number)
{
    constexpr std::string_view k_Digits = "0123456789";
    const std::size_t last = object.find_last_of(k_Digits);
    if (last == object.npos)
        return std::string(object);
    // Finds the character before the last number. In "Button 2" that is the space at 6, so the
    // stem is "Button", and the format puts its own space before the new number.
    const std::size_t before = object.find_last_not_of(k_Digits, last);
    const std::string_view stem = object.substr(0, before == object.npos ? 0 : before);
    return FormatText("%.*s %u", static_cast<int>(stem.size()), stem.data(), number);
}

// The new number comes from the object's offset, not from the digits in its name: the button at
// firstButton becomes 1. The subtraction is unsigned, so no button may have a lower offset.
static void AddButtonsOf(
    ControlNames& names, const std::string& device, const std::vector<plat::Object>& objects, u32 firstButton)
{
    for (const plat::Object& object : objects) {
        if (object.kind == plat::Object::Kind::Button)
            names.AddTranslation(
                device + " " + object.name, device + " " + Renumber(object.name, object.offset - firstButton + 1));
    }
}

void ControlNames::AddButtons(const Sticks& sticks)
{
    for (std::size_t i = 0; i < sticks.size(); ++i)
        AddButtonsOf(
            *this, std::string(k_Joystick) + std::to_string(i + 1), sticks[i]->Objects(), plat::k_StickButtons);
    AddButtonsOf(*this, std::string(k_Mouse), plat::MouseObjects(), plat::k_MouseButtons);
}

std::string ControlNames::TranslateBindingName(std::string_view file) const
{
    const auto pair = std::ranges::find_if(
        m_translations, [&](const TranslationPair& known) { return EqualsNoCase(known.file, file); });
    // A match returns the pair's spelling, whatever the case of the argument.
    return pair != m_translations.end() ? pair->display : std::string(file);
}

std::string ControlNames::UntranslateBindingName(std::string_view display) const
{
    const auto pair = std::ranges::find_if(
        m_translations, [&](const TranslationPair& known) { return EqualsNoCase(known.display, display); });
    return pair != m_translations.end() ? pair->file : std::string(display);
}

// ---- files ----------------------------------------------------------------------------------------------------------

std::string ControlNames::FromFile(std::string_view name) const
{
    // Stick 99 is not raised, because ParseStickControl would refuse 100.
    if (const auto stick = ParseStickControl(name); stick && stick->stick < k_MostSticks)
        return TranslateBindingName(GetStickControl(stick->stick + 1, stick->object));
    return TranslateBindingName(name);
}

std::string ControlNames::ToFile(std::string_view control) const
{
    // The pairs know the player's stick numbers, so the lookup comes before the shift: "Joystick1
    // Button 3" becomes "Joystick1 Button 2" and then "Joystick0 Button 2".
    std::string name = UntranslateBindingName(control);
    if (const auto stick = ParseStickControl(name); stick && stick->stick > 0)
        return GetStickControl(stick->stick - 1, stick->object);
    return name;
}

// ---- words ----------------------------------------------------------------------------------------------------------

bool ControlNames::IsUnbound(std::string_view control) const
{
    return control.empty() || EqualsNoCase(control, m_words.unbound);
}

// The reference points into m_words and shows the new text after another SetWords.
const std::string& ControlNames::GetWord(HatDirection direction) const
{
    switch (direction) {
    case HatDirection::Up: return m_words.up;
    case HatDirection::Right: return m_words.right;
    case HatDirection::Down: return m_words.down;
    default: return m_words.left;
    }
}

std::string ControlNames::GetHatControl(i32 stick, HatDirection direction) const
{
    return GetStickControl(stick, GetWord(direction));
}

// Takes the object alone, without its stick, and ignores case.
bool ControlNames::IsHatDirection(std::string_view object) const
{
    return std::ranges::any_of(
        k_HatDirections, [&](HatDirection direction) { return EqualsNoCase(object, GetWord(direction)); });
}
