// The actions of pages that are still to come: their names, their bases and what they keep. They do nothing, so the
// catalogue of windows disables their controls. Whoever writes a page takes its lines out of here.
#pragma once

#include "shell/screens/actions.h"

#include <array>

// ---- what actions of one page have in common ------------------------------------------------------------------------

extern std::array<i32, 11> g_PerkFlawSlots; // perks and flaws of the vehicle being edited; -1: none
// Shared by all actions with PilotSlotMixin. It is null at the start of a run and again after any
// one of them is destroyed, so test it before use.
extern const void* g_pSelectedPilotSlot;

// Marks: which page or group an action serves.
struct PageMixin
{
    // Makes the marks polymorphic, so dynamic_cast can ask an action for a mark. The marks inherit
    // PageMixin without virtual: an action with two of them holds two PageMixin parts, and a
    // conversion to PageMixin itself is then ambiguous. Ask for the mark that is meant.
    virtual ~PageMixin() = default;
};
// TabGroupAction brings this mark to the actions built on it, so they do not list it again.
struct GearPageMixin : PageMixin
{ };
struct WeaponPageMixin : PageMixin
{ };
// Reaches Action_low_gear, Action_low_ia_gear and Action_NetGearEdit through GearEditActionBase;
// the other actions with it name it themselves.
struct AcceptPageMixin : PageMixin
{ };
// The actions below that have this mark also have GearListMixin and PilotSlotMixin. The reverse
// does not hold: Action_GearWeaponList has GearListMixin alone of the three.
struct GearSelectMixin : PageMixin
{ };
struct GearListMixin : PageMixin
{ };
struct BriefingVideoMixin : PageMixin
{ };
struct RegisterPilotMixin : PageMixin
{ };

// Not a PageMixin, although its name is like the others: it carries a constructor with an effect
// on shared state, and a search for PageMixin does not find it.
struct PerkFlawPageMixin
{
    // Later constructions leave the slots as they are, so what was chosen survives from one action
    // to the next. Before the first construction the array holds zeros, or the slots of the run
    // before, and not the -1 that means none.
    PerkFlawPageMixin(); // the first one of a run empties g_PerkFlawSlots
    virtual ~PerkFlawPageMixin() = default;
};

// Ties the selected pilot slot to the life of the actions that have this base. Destroying any of
// them clears the pointer, even if another one set it. The body of a derived destructor runs
// earlier and can still read it.
struct PilotSlotMixin
{
    virtual ~PilotSlotMixin() { g_pSelectedPilotSlot = nullptr; }
};

// ---- bases ----------------------------------------------------------------------------------------------------------

// Starts a mission or takes a campaign up again: who comes along, what they fly, what they are told.
class GameStartAction : public WindowAction
{
public:
    using WindowAction::WindowAction;

    // These five have empty bodies instead of being pure, so a class made by KX3_PAGE_ACTION need
    // not override them, and a page overrides just the steps it needs.
    virtual void SetupSquad() { }
    virtual void ShowLaunchScreen() { }
    virtual void FillSquadSlots() { }
    virtual void SetupMission() { }
    virtual void FillBriefing() { }

protected:
    // Not static, so each action object has its own pair: what one start action notes here is not
    // seen by another.
    i32 m_nSaveKind = 0; // of the saved game that was loaded last
    i32 m_nOutcome = 2;  // of the mission before; the next one depends on it
};

// Chassis and variant of a pilot: m_slot is the pilot's place, m_switch what marks it.
class PilotSlotAction : public WindowAction, public PilotSlotMixin
{
public:
    using WindowAction::WindowAction;
    virtual void Activate() { }

protected:
    // Both start at 0, whereas IaEntryAction marks its unset fields with -1.
    i32 m_slot = 0;
    i32 m_switch = 0;
};

// Adds no behaviour to ShellAction, only a type to recognise. Not every instant action class has
// it: Action_ia_mission comes straight from ShellAction, and Action_IaSlotChassis and
// Action_IaSlotVariant descend from PilotSlotAction.
class IaAction : public ShellAction
{
public:
    using ShellAction::ShellAction;
};

// A new object belongs to no table and no entry. Both numbers are -1 until they are set, so
// neither may be used as an index before that.
class IaEntryAction : public IaAction
{
public:
    using IaAction::IaAction;

protected:
    i32 m_table = -1; // 0 the player's squad, 1 the enemies
    i32 m_entry = -1;
    bool m_locked = false;
};

// A common type for the title of the variant and the fields of its structure, without anything of
// its own.
class GearFieldAction : public ShellAction
{
public:
    using ShellAction::ShellAction;
};

// Lets the list of pilots and the popup list of first chassis be recognised as one kind.
class CharacterListAction : public ShellAction
{
public:
    using ShellAction::ShellAction;
};

// ---- by page --------------------------------------------------------------------------------------------------------

// Name, the base that knows the owner, and what else it belongs to.
#define KX3_PAGE_ACTION(name, base, ...)                                                                               \
    class name : public base __VA_OPT__(, ) __VA_ARGS__                                                                \
    {                                                                                                                  \
    public:                                                                                                            \
        using base::base;                                                                                              \
    }

// main menu
KX3_PAGE_ACTION(Action_splash_single_player, WindowAction);
KX3_PAGE_ACTION(Action_splash_single_historical, WindowAction);
// Without a third argument __VA_OPT__ leaves out the comma as well, and this becomes class
// Action_splash_instant_action : public WindowAction, with the base's constructors taken over. The
// semicolon after the call ends the class.
KX3_PAGE_ACTION(Action_splash_instant_action, WindowAction);
KX3_PAGE_ACTION(Action_splash_multi_player, WindowAction);
KX3_PAGE_ACTION(Action_splash_all_singles, WindowAction);
KX3_PAGE_ACTION(Action_splash_training, WindowAction);

// escape window, sound and graphics
KX3_PAGE_ACTION(Action_escape_control_config, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_music, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_dialog, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_effects, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_shell_volume, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_accept, WindowAction);
KX3_PAGE_ACTION(Action_escape_sound_cancel, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_particles, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_shadows, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_dynamic_lighting, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_detail_texture, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_trilinear_filtering, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_accept, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_cancel, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_run_profiler, WindowAction);
KX3_PAGE_ACTION(Action_escape_graphics_screen_resolution, WindowAction);

// pilots
KX3_PAGE_ACTION(Action_character_listbox, CharacterListAction);
KX3_PAGE_ACTION(Action_character_initchassis_btn, WindowAction);
KX3_PAGE_ACTION(Action_character_initchassis_popuplist, CharacterListAction);
KX3_PAGE_ACTION(Action_low_new_pilot, WindowAction);
// With a third argument the comma is put in: class Action_low_register_pilot : public
// WindowAction, public RegisterPilotMixin. The word public has to be written with each further
// base, since a class inherits privately by default and a dynamic_cast to a private mark fails.
KX3_PAGE_ACTION(Action_low_register_pilot, WindowAction, public RegisterPilotMixin);
KX3_PAGE_ACTION(Action_low_delete_pilot, WindowAction);

// starting, launching and debriefing
KX3_PAGE_ACTION(Action_NewOrContinueGame, GameStartAction);
// A base must be complete before it is used, so this line has to stay below that of
// Action_NewOrContinueGame. Its constructors come down from GameStartAction step by step, as each
// class takes over those of its direct base.
KX3_PAGE_ACTION(Action_low_hist_game, Action_NewOrContinueGame);
KX3_PAGE_ACTION(Action_low_launch_past, Action_NewOrContinueGame);
// A type between, by which the three debriefing actions that start a game can be told from the
// other start actions.
KX3_PAGE_ACTION(DebriefGameStartAction, Action_NewOrContinueGame);
KX3_PAGE_ACTION(Action_low_dbrf_replay, DebriefGameStartAction);
KX3_PAGE_ACTION(Action_low_dbrf_continue, DebriefGameStartAction);
KX3_PAGE_ACTION(Action_low_dbrf_resume, DebriefGameStartAction);
KX3_PAGE_ACTION(Action_low_load_game, WindowAction);
KX3_PAGE_ACTION(Action_low_launch, WindowAction);
KX3_PAGE_ACTION(Action_low_launch_training, WindowAction);
KX3_PAGE_ACTION(Action_low_launch_ia, WindowAction);
KX3_PAGE_ACTION(Action_low_launch_hist, WindowAction);
KX3_PAGE_ACTION(Action_low_dbrf_training, WindowAction);
KX3_PAGE_ACTION(Action_low_dbrf_hist, WindowAction);
KX3_PAGE_ACTION(Action_low_dbrf_past, WindowAction);
KX3_PAGE_ACTION(Action_low_dbrf_ia, WindowAction);
KX3_PAGE_ACTION(Action_low_dbrf_multiplayer, WindowAction);

// missions and briefing
KX3_PAGE_ACTION(Action_missions_past, ShellAction);
KX3_PAGE_ACTION(Action_missions_training, ShellAction);
KX3_PAGE_ACTION(Action_missions_historical, ShellAction);
KX3_PAGE_ACTION(Action_ln_brf_video_play, ShellAction, public BriefingVideoMixin);
KX3_PAGE_ACTION(Action_ln_brf_video_stop, ShellAction, public BriefingVideoMixin);

// squad
KX3_PAGE_ACTION(Action_low_squad, WindowAction, public PilotSlotMixin);
// Has no PilotSlotMixin, so destroying it leaves g_pSelectedPilotSlot alone, unlike destroying
// Action_low_squad.
KX3_PAGE_ACTION(Action_low_accept_squad, WindowAction);
KX3_PAGE_ACTION(Action_pilot_popuplist, ShellAction, public PilotSlotMixin);
KX3_PAGE_ACTION(Action_PilotSlotSwitch, ShellAction, public PilotSlotMixin);
KX3_PAGE_ACTION(Action_PilotSlotImage, WindowAction, public PilotSlotMixin);
// PilotSlotMixin comes with PilotSlotAction; naming it here again would give the class a second
// one.
KX3_PAGE_ACTION(Action_PilotSlotChassis, PilotSlotAction);
KX3_PAGE_ACTION(Action_PilotSlotVariant, PilotSlotAction);
KX3_PAGE_ACTION(Action_r_pilot_s, ControlAction);

// instant action
KX3_PAGE_ACTION(Action_ia_fire_teams, IaAction);
KX3_PAGE_ACTION(Action_ia_terrain, IaAction);
KX3_PAGE_ACTION(Action_ia_pilot_s, IaEntryAction);
KX3_PAGE_ACTION(Action_ia_enemy_s, IaEntryAction);
KX3_PAGE_ACTION(Action_ia_mission, ShellAction);
// Built on the squad's class, so it is a PilotSlotAction as well, and its end clears
// g_pSelectedPilotSlot, too.
KX3_PAGE_ACTION(Action_IaSlotChassis, Action_PilotSlotChassis);
KX3_PAGE_ACTION(Action_IaSlotVariant, Action_PilotSlotVariant);

// gear editor
KX3_PAGE_ACTION(GearEditActionBase, WindowAction, public AcceptPageMixin);
KX3_PAGE_ACTION(TabGroupAction, ShellAction, public GearPageMixin);
// Together with GearEditActionBase this has three marks and so three PageMixin parts: accept, gear
// list and gear select. PilotSlotMixin adds none.
KX3_PAGE_ACTION(
    Action_low_gear, GearEditActionBase, public PilotSlotMixin, public GearListMixin, public GearSelectMixin);
KX3_PAGE_ACTION(Action_low_ia_gear, GearEditActionBase);
KX3_PAGE_ACTION(Action_NetGearEdit, GearEditActionBase);
// The same marks as Action_low_gear, but named in full because the base is a plain WindowAction.
// It is therefore no GearEditActionBase.
KX3_PAGE_ACTION(Action_low_accept_gear, WindowAction, public PilotSlotMixin, public GearListMixin,
    public GearSelectMixin, public AcceptPageMixin);
KX3_PAGE_ACTION(Action_low_accept_structure, WindowAction, public AcceptPageMixin);
KX3_PAGE_ACTION(Action_low_accept_weapons, WindowAction, public AcceptPageMixin, public WeaponPageMixin);
// The inherited constructors build the further bases by default, so creating this action runs
// PerkFlawPageMixin() and may be what empties the slots for the run.
KX3_PAGE_ACTION(Action_AcceptPage, WindowAction, public AcceptPageMixin, public PerkFlawPageMixin);
// Marked for gear, weapons, perks and flaws as well as accepting, so it is found whichever of
// these is asked for.
KX3_PAGE_ACTION(Action_low_modify_item, WindowAction, public GearPageMixin, public AcceptPageMixin,
    public WeaponPageMixin, public PerkFlawPageMixin);
KX3_PAGE_ACTION(Action_low_delete_gear, WindowAction);
KX3_PAGE_ACTION(Action_low_remove_weapon, ShellAction, public WeaponPageMixin);
KX3_PAGE_ACTION(Action_low_remove_perkflaw, ShellAction, public PerkFlawPageMixin);
KX3_PAGE_ACTION(Action_gear_notes_stats, TabGroupAction);
KX3_PAGE_ACTION(Action_gear_title_variant, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_subtitle_chassis_sw, TabGroupAction);
KX3_PAGE_ACTION(Action_gear_subtitle_chassis_btn, WindowAction);
KX3_PAGE_ACTION(Action_gear_subtitle_variant_btn, WindowAction);
KX3_PAGE_ACTION(Action_gear_structure_maneuverability, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_structure_armor, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_structure_movement_1, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_structure_movement_2, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_structure_sensors, GearFieldAction);
KX3_PAGE_ACTION(Action_gear_structure_firecontrol, GearFieldAction);
KX3_PAGE_ACTION(Action_GearStructureList, ShellAction);
KX3_PAGE_ACTION(Action_gear_popuplist_chassis_group, ShellAction);
KX3_PAGE_ACTION(
    Action_gear_popuplist_chassis, ShellAction, public GearListMixin, public GearSelectMixin, public PilotSlotMixin);
KX3_PAGE_ACTION(
    Action_gear_popuplist_variant, ShellAction, public GearListMixin, public GearSelectMixin, public PilotSlotMixin);
// Belongs to the gear page through TabGroupAction and to the weapon page by its own mark.
KX3_PAGE_ACTION(Action_gear_hardpoints_entry, TabGroupAction, public WeaponPageMixin);
KX3_PAGE_ACTION(Action_gear_hardpoints_name, WindowAction, public WeaponPageMixin);
KX3_PAGE_ACTION(Action_gear_popuplist_hp, ShellAction, public WeaponPageMixin);
KX3_PAGE_ACTION(Action_gear_perkflaws_slot, TabGroupAction, public PerkFlawPageMixin);
KX3_PAGE_ACTION(Action_gear_wpn_switch, ControlAction);
KX3_PAGE_ACTION(Action_GearWeaponList, ShellAction, public WeaponPageMixin, public GearPageMixin, public GearListMixin);
KX3_PAGE_ACTION(Action_gear_wpn_ammo, ShellAction, public WeaponPageMixin);
KX3_PAGE_ACTION(Action_gear_pf_switch, ControlAction);
KX3_PAGE_ACTION(Action_GearPerkFlawList, ShellAction, public PerkFlawPageMixin);
KX3_PAGE_ACTION(Action_gear_pf_rating, ShellAction, public PerkFlawPageMixin);

// dialogs
KX3_PAGE_ACTION(Action_dlg_delete_pilot_yes, Action_back);
KX3_PAGE_ACTION(Action_dlg_delete_gear_yes, Action_back);
KX3_PAGE_ACTION(Action_dlg_overwrite_variant_yes, Action_back);
KX3_PAGE_ACTION(Action_dlg_overwrite_bindings_yes, WindowAction);
KX3_PAGE_ACTION(Action_dlg_overwrite_bindings_no, WindowAction);
KX3_PAGE_ACTION(Action_dlg_bindings_reset_ok, WindowAction);
KX3_PAGE_ACTION(Action_dlg_bindings_reset_cancel, WindowAction);
KX3_PAGE_ACTION(Action_dlg_bindings_keys_listbox, WindowAction);
KX3_PAGE_ACTION(Action_dlg_bindings_keys_ok, WindowAction);
KX3_PAGE_ACTION(Action_dlg_bindings_keys_cancel, WindowAction);

// key bindings
KX3_PAGE_ACTION(Action_bindings_config_bindingslb, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_main_menu, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_accept, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_undo, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_clear_conflict, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_clear_selected, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_clear_all, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_reset_default, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_bindings_keys, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_load, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_save, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_sensitivity, WindowAction);
KX3_PAGE_ACTION(Action_bindings_config_movement, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_targeting_hud, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_squad_network, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_misc, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_bind_switch, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_invert_mouse_y, ControlAction);
KX3_PAGE_ACTION(Action_bindings_config_invert_switch, ControlAction);
KX3_PAGE_ACTION(Action_load_window_listbox, WindowAction);
KX3_PAGE_ACTION(Action_load_window_load, WindowAction);
KX3_PAGE_ACTION(Action_load_window_cancel, WindowAction);
KX3_PAGE_ACTION(Action_save_bindings_listbox, WindowAction);
KX3_PAGE_ACTION(Action_save_bindings_save, WindowAction);
KX3_PAGE_ACTION(Action_save_bindings_cancel, WindowAction);

#undef KX3_PAGE_ACTION
