/*
 * Turns the words of bindings files into numbers and back. One array holds the fixed traits of the
 * actions, and its order gives them their numbers. At compile time the action names and the
 * keywords are joined into one table, actions first, which the reader takes its words from.
 * FindAction searches only the front of that table and GetSectionName reads the keyword list by
 * position, so the order of rows matters in both arrays.
 */
#include "bindings/binding_symbols.h"

#include <algorithm>

// clang-format off
constexpr std::array<BindingAction, action::k_Count> k_BindingActions { {
    { "CTRL" }, { "ALT" }, { "SHIFT" },
    { .name = "Forward",           .axisCapable = true, .invertible = true, .sensitive = true, .partner = 4 },
    { .name = "Backward",          .axisCapable = true, .invertible = true, .sensitive = true, .partner = 3 },
    { .name = "Steer Left",        .axisCapable = true, .invertible = true, .sensitive = true, .partner = 6 },
    { .name = "Steer Right",       .axisCapable = true, .invertible = true, .sensitive = true, .partner = 5 },
    { .name = "Side Step Left",    .axisCapable = true,                                        .partner = 8 },
    { .name = "Side Step Right",   .axisCapable = true,                                        .partner = 7 },
    { .name = "Roll Left",         .axisCapable = true,                     .sensitive = true, .partner = 10 },
    { .name = "Roll Right",        .axisCapable = true,                     .sensitive = true, .partner = 9 },
    { .name = "Increase Throttle", .axisCapable = true,                     .sensitive = true, .partner = 12 },
    { .name = "Decrease Throttle", .axisCapable = true,                     .sensitive = true, .partner = 11 },
    { "Reverse Direction" }, { "1/3 Throttle" }, { "2/3 Throttle" }, { "Full Throttle" }, { "Full Stop" },
    { "Center Torso" }, { "Weapon Fire" }, { "Weapon Cycle" },
    { .name = "Target ReticleX",   .axisCapable = true,                     .sensitive = true },
    { .name = "Target ReticleY",   .axisCapable = true, .invertible = true, .sensitive = true },
    { "Change Weapon" }, { "Pick Up Weapon" }, { "Change Grenade" }, { "Throw Grenade" }, { "Fire Artillery Strike" },
    { "Clear Artillery Target" }, { "Target Cycle" }, { "Previous Target" }, { "Nearest Enemy" }, { "Target Friendly" },
    { "Targeting OFF" }, { "Target At Reticle" }, { "Laser Targeting" }, { "Radar Zoom" }, { "Active Radar Config" },
    { "Imaging System" }, { "Tactical Map" }, { "Artillery Strike" }, { "Select Nav Point" }, { "Goals" },
    { "HUD Display ON-OFF" }, { "Console Display Toggle" }, { "Stats Display Toggle" }, { "HUD Color" },
    { "ECM Enable" }, { "Jump Jets" }, { "Jump" }, { "Crouch" }, { "Stand Up" }, { "Wheels" }, { "Zoom In" },
    { "Zoom Out" }, { "Reset Zoom" }, { "External Tracking" }, { "Camera Left" }, { "Camera Right" }, { "Camera Up" },
    { "Camera Down" }, { "Options" }, { "Snap Shoot" }, { "Pause Game" }, { "General Chat" }, { "Team Chat" },
    { "User Taunt 1" }, { "User Taunt 2" }, { "User Taunt 3" }, { "User Taunt 4" }, { "User Taunt 5" },
    { "User Taunt 6" }, { "User Taunt 7" }, { "User Taunt 8" }, { "Command Group" }, { "Squad Fire At Will" },
    { "Squad Regroup" }, { "Squad Hold Ground" }, { "Squad Defend My Target" }, { "Squad Attack My Target" },
    { "Squad Goto Checkpoint" }, { "POV_UP" }, { "POV_LEFT" }, { "POV_DOWN" }, { "POV_RIGHT" }, { "Save Game" },
} };
// clang-format on

static constexpr KeywordEntry k_FileWords[] = {
    { "SYSTEM", section::k_System },
    { "MOVEMENT", section::k_Movement },
    { "TARGETING_HUD", section::k_TargetingHud },
    { "SQUAD_NETWORK", section::k_SquadNetwork },
    { "MISCELLANEOUS", section::k_Miscellaneous },
    { "TRANSLATION", binding_symbol::k_Translation },
    { "KEY_TRANSLATION", binding_symbol::k_KeyTranslation },
    { "}", binding_symbol::k_Close },
    { "{", binding_symbol::k_Open },
    { "*", 2002 }, // these three only end a section
    { ":", 2003 },
    { "+", 2004 },
    { "BINDINGS", binding_symbol::k_Bindings },
    { "CONTROL", binding_symbol::k_Control },
    { "LINK", binding_symbol::k_Link },
    { "INVERTED", binding_symbol::k_Inverted },
    { "SENSITIVITY", binding_symbol::k_Sensitivity },
};

// The actions must come first, for FindAction searches the first k_Count entries and nothing else.
// A token is the place plus k_FirstAction: CTRL at 0 gets 1, Save Game at 85 gets 86, well below
// the 1000 where the sections begin.
static constexpr auto k_Symbols = [] {
    std::array<KeywordEntry, action::k_Count + std::size(k_FileWords)> symbols {};
    for (i32 i = 0; i < action::k_Count; ++i)
        symbols[i] = { k_BindingActions[i].name, binding_symbol::k_FirstAction + i };
    // The keywords bring their own tokens and need no offset.
    std::ranges::copy(k_FileWords, symbols.begin() + action::k_Count);
    return symbols;
}();
// Constant initialization makes the table ready before the constructor of any global object runs.
constinit const KeywordTable k_BindingSymbols = k_Symbols;

i32 FindAction(std::string_view name)
{
    // Without first() a keyword such as CONTROL would be found too, and its token 2006 would come
    // back as number 2005, far outside the records. Forward has token 4 and gives 3.
    const KeywordEntry* entry = LookupKeyword(k_BindingSymbols.first(action::k_Count), name);
    return entry != nullptr ? entry->token - binding_symbol::k_FirstAction : -1;
}

std::string_view GetSectionName(i32 section)
{
    // The first five rows of k_FileWords stand in the order of the section numbers: 1002 gives row
    // 2, TARGETING_HUD. A new row must not go in between. The range is not checked here, so the
    // caller has to sort out k_None, which is -1.
    return k_FileWords[section - section::k_System].name;
}
