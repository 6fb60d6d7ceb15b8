// Sound and picture, reached from the escape window.
#include "controls/drop_down.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/pick_ranger.h"
#include "shell/controls/text_bg_static.h"
#include "shell/screens/options.h"
#include "shell/screens/window_catalogue.h"

using namespace control_id;
namespace win = window_id;

// Adds the slider, then a text for each id from firstLabel to lastLabel, both included. This
// relies on the ids of a slider's labels following one another without a gap; an id of something
// else in between would become a text, too. The labels get the slider's parent.
static void AddRanger(WindowRow* row, ControlRow ranger, i32 firstLabel, i32 lastLabel)
{
    row->controls.push_back(ranger);
    for (i32 label = firstLabel; label <= lastLabel; ++label)
        row->controls.push_back({ label, New<TextBgStatic>, ranger.parent });
}

static WindowRow BuildWindow_escape_sound_window()
{
    constexpr i32 k_Pane = k_EscapeSoundWindow_Bkgnd;
    WindowRow row { win::k_EscapeSoundWindow, { { k_Pane, New<ozu_Static> } }, layer::k_Dialog, treatment::k_Modal };
    row.shown = ShowSoundOptions;
    // The number label is used twice: as the last of the label ids and as the partner into which
    // Action_escape_sound_volume writes.
    const auto add = [&](i32 ranger, i32 firstLabel, i32 number) {
        AddRanger(&row,
            { ranger, New<PickRanger>, k_Pane, { nullptr, Action_escape_sound_volume }, { .partner = number } },
            firstLabel, number);
    };
    add(k_EscapeSoundWindow_BkgndMusicRanger, k_EscapeSoundWindow_BkgndMusicTitle, k_EscapeSoundWindow_BkgndMusicValue);
    add(k_EscapeSoundWindow_BkgndDialogRanger, k_EscapeSoundWindow_BkgndDialogTitle,
        k_EscapeSoundWindow_BkgndDialogValue);
    add(k_EscapeSoundWindow_BkgndEffectsRanger, k_EscapeSoundWindow_BkgndEffectsTitle,
        k_EscapeSoundWindow_BkgndEffectsValue);
    // This slider has no partner, as its labels end with a fixed text instead of a number. Its own
    // handler makes the change heard while it moves.
    AddRanger(&row,
        { k_EscapeSoundWindow_BkgndShellVolumeRanger, New<PickRanger>, k_Pane,
            { nullptr, Action_escape_sound_shell_volume } },
        k_EscapeSoundWindow_BkgndShellVolumeTitle, k_EscapeSoundWindow_BkgndShellVolumeHigh);
    row.controls.insert(row.controls.end(),
        {
            { k_EscapeSoundWindow_BkgndAccept, New<ColorTextButton>, k_Pane, { Action_escape_sound_accept } },
            { k_EscapeSoundWindow_BkgndCancel, New<ColorTextButton>, k_Pane, { Action_escape_sound_cancel } },
        });
    return row;
}

static void FillGraphicsLists(ShellApp& app, i32)
{
    // With an empty device table, device 0 still yields the 640 X 480 X 16 row.
    FillDisplayModes(app, 0); // for a machine without a video card, too
    FillProfilerList(app);
}

static WindowRow BuildWindow_escape_graphics_window()
{
    constexpr i32 k_Pane = k_EscapeGraphicsWindow_Bkgnd;
    WindowRow row { win::k_EscapeGraphicsWindow, { { k_Pane, New<ozu_Static> } }, layer::k_Dialog, treatment::k_Modal };
    // The filling has to come before the showing: ShowGraphicsOptions looks for rows that
    // FillGraphicsLists makes.
    row.fill = FillGraphicsLists;
    row.shown = ShowGraphicsOptions;
    // These sliders have no handler; their places are read when the player accepts.
    const auto add = [&](i32 ranger, i32 firstLabel, i32 lastLabel) {
        AddRanger(&row, { ranger, New<PickRanger>, k_Pane }, firstLabel, lastLabel);
    };
    add(k_EscapeGraphicsWindow_BkgndParticlesRanger, k_EscapeGraphicsWindow_BkgndParticlesTitle,
        k_EscapeGraphicsWindow_BkgndParticlesOn);
    add(k_EscapeGraphicsWindow_BkgndShadowsRanger, k_EscapeGraphicsWindow_BkgndShadowsTitle,
        k_EscapeGraphicsWindow_BkgndShadowsFull);
    add(k_EscapeGraphicsWindow_BkgndDynamicLightingRanger, k_EscapeGraphicsWindow_BkgndDynamicLightingTitle,
        k_EscapeGraphicsWindow_BkgndDynamicLightingOn);
    add(k_EscapeGraphicsWindow_BkgndDetailTextureRanger, k_EscapeGraphicsWindow_BkgndDetailTextureTitle,
        k_EscapeGraphicsWindow_BkgndDetailTextureOn);
    add(k_EscapeGraphicsWindow_BkgndTrilinearFilteringRanger, k_EscapeGraphicsWindow_BkgndTrilinearFilteringTitle,
        k_EscapeGraphicsWindow_BkgndTrilinearFilteringOn);
    // Cancel is a plain Action_back here, unlike in the sound window, because moving these sliders
    // applies nothing that would have to be undone. The list of modes needs no handler either, as
    // StoreDisplay reads its selected row on accept, while the list of cards has one to refill the
    // modes.
    row.controls.insert(row.controls.end(),
        {
            { k_EscapeGraphicsWindow_BkgndAccept, New<ColorTextButton>, k_Pane, { Action_escape_graphics_accept } },
            { k_EscapeGraphicsWindow_BkgndCancel, New<ColorTextButton>, k_Pane, { Action_back } },
            { k_EscapeGraphicsWindow_BkgndRunProfilerText, New<ozu_Static>, k_Pane },
            { k_EscapeGraphicsWindow_BkgndRunProfilerDropdown, New<ozu_DropDown>, k_Pane,
                { nullptr, Action_escape_graphics_run_profiler } },
            { k_EscapeGraphicsWindow_BkgndScreenResolutionText, New<ozu_Static>, k_Pane },
            { k_EscapeGraphicsWindow_BkgndScreenResolutionDropdown, New<ozu_DropDown>, k_Pane },
        });
    return row;
}

// The rows are built at the first call and, being static, last until the program ends, so the
// returned span stays valid.
std::span<const WindowRow> GetOptionsWindows()
{
    static const WindowRow k_Rows[] = { BuildWindow_escape_sound_window(), BuildWindow_escape_graphics_window() };
    return k_Rows;
}
