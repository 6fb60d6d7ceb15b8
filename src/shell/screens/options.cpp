/*
 * Works the sound and graphics windows: copies the launch record into their sliders and lists when
 * they are shown, and copies them back only on accept. The tables k_Volumes and k_Details tie a
 * slider's id to a field of LaunchBlock, so showing and accepting walk the same rows. Rows of the
 * card list follow g_DisplayDeviceTable, and a row's index is used as index into that table. Both
 * lists have to be filled before ShowGraphicsOptions runs, since it finds the stored card and mode
 * by their text.
 */
#include "shell/screens/options.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "core/base/text.h"
#include "kx3shell.h"
#include "media/audio/sound_manager.h"
#include "media/display/display_devices.h"
#include "shell/controls/list_items.h"
#include "shell/controls/movie_screen.h"
#include "shell/navigation.h"
#include "shell/options_record.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <cstdio>
#include <span>

using namespace control_id;

static ozu_Ranger* GetRanger(ShellApp& app, i32 ranger)
{
    return app.GetWindows().GetControl<ozu_Ranger>(ranger);
}

// A slider that the window does not have is passed over, and the others still get their values.
static void SetRanger(ShellApp& app, i32 id, i32 value)
{
    if (ozu_Ranger* ranger = GetRanger(app, id))
        ranger->SetValue(value, 0);
}

// ---- sound ----------------------------------------------------------------------------------------------------------

static constexpr struct
{
    i32 ranger;
    // A pointer to member, so that options->*field reads the value for showing and writes it on
    // accept.
    i32 LaunchBlock::*field;
} k_Volumes[] = {
    { k_EscapeSoundWindow_BkgndMusicRanger, &LaunchBlock::music },
    { k_EscapeSoundWindow_BkgndDialogRanger, &LaunchBlock::voiceOver },
    { k_EscapeSoundWindow_BkgndEffectsRanger, &LaunchBlock::soundEffects },
    { k_EscapeSoundWindow_BkgndShellVolumeRanger, &LaunchBlock::shellVolume },
};

void Action_escape_sound(ShellApp& app)
{
    OpenShellWindow(app, window_id::k_EscapeSoundWindow);
}

void ShowSoundOptions(ShellApp& app, i32)
{
    const LaunchBlock* options = app.GetLaunchBlock();
    if (options == nullptr)
        return;
    for (const auto& volume : k_Volumes)
        SetRanger(app, volume.ranger, options->*volume.field);
}

void Action_escape_sound_volume(ShellApp& app, const Use& use)
{
    // The partner is the id of the number label, set for each slider in
    // BuildWindow_escape_sound_window.
    ozu_Control* number = app.GetWindows().GetControl(use.serves.partner);
    if (use.event == ozu_Ranger::k_Changed && number != nullptr)
        number->SetText(FormatText("%d", GetRanger(app, use.control)->GetValue().x).c_str());
}

void Action_escape_sound_shell_volume(ShellApp& app, const Use& use)
{
    // Changes what is heard but not the launch record, which waits for accept.
    if (use.event == ozu_Ranger::k_Changed)
        SetShellVolume(static_cast<u32>(GetRanger(app, use.control)->GetValue().x));
}

// The fields are stored before ApplyVolume and Save are called, so the file gets the new values.
// Without a launch record the window just closes.
void Action_escape_sound_accept(ShellApp& app)
{
    if (LaunchBlock* options = app.GetLaunchBlock()) {
        for (const auto& volume : k_Volumes) {
            if (const ozu_Ranger* ranger = GetRanger(app, volume.ranger))
                options->*volume.field = ranger->GetValue().x;
        }
        app.ApplyVolume();
        app.GetData().GetOptions()->Save(*options);
    }
    Action_back(app);
}

void Action_escape_sound_cancel(ShellApp& app)
{
    // The record still holds the old values, but the shell volume slider has called SetShellVolume
    // while it moved, so the volumes are applied anew.
    app.ApplyVolume();
    Action_back(app);
}

// ---- picture --------------------------------------------------------------------------------------------------------

static constexpr i32 k_Amounts[] = { 0, 2, 3 }; // off, reduced, full
static constexpr i32 k_Switch[] = { 0, 1 };

// Each place of a slider stands for a value of the game's.
static constexpr struct Detail
{
    i32 ranger;
    i32 LaunchBlock::*field;
    // A view of a static array; the place of the slider is the index into it.
    std::span<const i32> values;
} k_Details[] = {
    { k_EscapeGraphicsWindow_BkgndParticlesRanger, &LaunchBlock::particles, k_Amounts },
    { k_EscapeGraphicsWindow_BkgndShadowsRanger, &LaunchBlock::shadows, k_Amounts },
    { k_EscapeGraphicsWindow_BkgndDynamicLightingRanger, &LaunchBlock::specularLighting, k_Switch },
    { k_EscapeGraphicsWindow_BkgndDetailTextureRanger, &LaunchBlock::detailTexture, k_Switch },
    { k_EscapeGraphicsWindow_BkgndTrilinearFilteringRanger, &LaunchBlock::trilinearFiltering, k_Switch },
};

// The way from value to place: in k_Amounts the value 3 is found at place 2. A value that is not
// in the list, such as 1 there, gives place 0.
static i32 FindPlace(const Detail& detail, i32 value)
{
    const auto found = std::ranges::find(detail.values, value);
    return found != detail.values.end() ? static_cast<i32>(found - detail.values.begin()) : 0;
}

static ozu_DropDown* GetDevices(ShellApp& app)
{
    return app.GetWindows().GetControl<ozu_DropDown>(k_EscapeGraphicsWindow_BkgndRunProfilerDropdown);
}

static ozu_DropDown* GetModes(ShellApp& app)
{
    return app.GetWindows().GetControl<ozu_DropDown>(k_EscapeGraphicsWindow_BkgndScreenResolutionDropdown);
}

// This text is the row that is shown, the key by which ShowGraphicsOptions finds a mode, and what
// StoreDisplay parses, so a change of format must be made there, too.
static std::string FormatMode(i32 width, i32 height, i32 depth)
{
    return FormatText("%d X %d X %d", width, height, depth);
}

void Action_escape_graphics(ShellApp& app)
{
    OpenShellWindow(app, window_id::k_EscapeGraphicsWindow);
}

void ShowGraphicsOptions(ShellApp& app, i32)
{
    const LaunchBlock* options = app.GetLaunchBlock();
    const ozu_DropDown* devices = GetDevices(app);
    const ozu_DropDown* modes = GetModes(app);
    if (options == nullptr || devices == nullptr || modes == nullptr)
        return;

    // The list reports what is selected, and the rest of the window follows the card.
    ozu_ListBox& cards = devices->GetListBox();
    const i32 card = FindRow(cards, GetField(options->videoCard));
    // If the stored card has no row, the second row is taken, or the only one: with three rows
    // min(1, 2) gives 1, with one row min(1, 0) gives 0.
    cards.SelectItem(card >= 0 ? card : std::min(1, cards.GetRowCount() - 1));

    for (const Detail& detail : k_Details) {
        // Selecting the card has already set this slider through OfferTrilinearFiltering. The
        // stored value replaces that only if the stored card was found and can filter; the test of
        // card also keeps -1 from indexing the table.
        const bool isFilter = detail.ranger == k_EscapeGraphicsWindow_BkgndTrilinearFilteringRanger;
        if (!isFilter || (card >= 0 && g_DisplayDeviceTable[card].trilinear))
            SetRanger(app, detail.ranger, FindPlace(detail, options->*detail.field));
    }
    // Looked up after the card was selected, since a newly chosen card refills this list.
    ozu_ListBox& sizes = modes->GetListBox();
    sizes.SelectItem(FindRow(sizes, FormatMode(options->displayWidth, options->displayHeight, options->colorDepth)));
}

static void OfferTrilinearFiltering(ShellApp& app, bool offered)
{
    // A card without the filter leaves the hidden slider at 0, which accept then stores as off.
    SetRanger(app, k_EscapeGraphicsWindow_BkgndTrilinearFilteringRanger, offered ? 1 : 0);
    for (const i32 id :
        { k_EscapeGraphicsWindow_BkgndTrilinearFilteringRanger, k_EscapeGraphicsWindow_BkgndTrilinearFilteringTitle,
            k_EscapeGraphicsWindow_BkgndTrilinearFilteringOff, k_EscapeGraphicsWindow_BkgndTrilinearFilteringOn })
        SetShown(app, id, offered);
}

void Action_escape_graphics_run_profiler(ShellApp& app, const Use& use)
{
    const i32 device = GetDevices(app)->GetListBox().GetSelectedIndex();
    if (use.event != ozu_DropDown::k_Chosen || device < 0)
        return;
    FillDisplayModes(app, device);
    OfferTrilinearFiltering(app, g_DisplayDeviceTable[device].trilinear);
}

// What has no row keeps what was stored: the card may be back at the next start.
static void StoreDisplay(ShellApp& app, LaunchBlock* options)
{
    const ozu_Control* card = GetDevices(app)->GetListBox().GetSelectedItem();
    const ozu_Control* mode = GetModes(app)->GetListBox().GetSelectedItem();
    if (card == nullptr || mode == nullptr)
        return;
    SetField(options->videoCard, card->GetText());
    // The table's own index is stored, which need not be the number of the row.
    options->nVideoCard
        = static_cast<i32>(g_DisplayDeviceTable[GetDevices(app)->GetListBox().GetSelectedIndex()].index);
    // Takes FormatMode's text apart, with %*c skipping each X: "1024 X 768 X 16" gives 1024, 768
    // and 16.
    std::sscanf(
        mode->GetText(), "%d %*c %d %*c %d", &options->displayWidth, &options->displayHeight, &options->colorDepth);
}

void Action_escape_graphics_accept(ShellApp& app)
{
    if (LaunchBlock* options = app.GetLaunchBlock()) {
        for (const Detail& detail : k_Details) {
            if (const ozu_Ranger* ranger = GetRanger(app, detail.ranger)) {
                const auto place = static_cast<std::size_t>(ranger->GetValue().x);
                // The way back from FindPlace: place 1 gives 2 in k_Amounts and 1 in k_Switch. A
                // negative place becomes a huge unsigned number, so it ends as 0 like any other
                // place beyond the list.
                options->*detail.field = place < detail.values.size() ? detail.values[place] : 0;
            }
        }
        StoreDisplay(app, options);
        app.GetData().GetOptions()->Save(*options);
    }
    Action_back(app);
}

// ---- video cards and their modes ------------------------------------------------------------------------------------

static void AddRow(ozu_DropDown& list, i32 item, const std::string& text)
{
    i32 result = result::k_Ok;
    if (auto* row = MakeRow<TextListItem>(&result, g_ControlPaths[item], text.c_str()))
        list.AddItem(row);
}

void FillProfilerList(ShellApp& app)
{
    ozu_DropDown* list = GetDevices(app);
    if (list == nullptr)
        return;
    // The list is not cleared first, so it should be empty on entry.
    for (DisplayDevice& device : g_DisplayDeviceTable) {
        // The upper case goes into the table as well as into the row.
        device.description = ToUpper(device.description);
        AddRow(*list, k_EscapeGraphicsWindow_BkgndRunProfilerDropdownItem, device.description);
    }
}

// Cards that fail in larger modes.
static bool IsWeak(const DisplayDevice& device)
{
    // The first name may stand anywhere in the driver's text, the second must be all of it; case
    // does not matter in either.
    return ToLower(device.driver).find("rage pro") != std::string::npos
        || EqualsNoCase(device.driver, "Diamond Stealth 2 S220");
}

static bool IsOffered(const plat::Mode& mode, u64 memory)
{
    static constexpr u32 k_Widths[] = { 640, 800, 1024, 1600 };
    constexpr std::size_t k_WeakWidths = 2;
    constexpr u32 k_LeastHeight = 480;
    constexpr u64 k_Buffers = 4; // of the size of the screen
    // One weak card in the machine limits the modes of all cards to the widths 640 and 800.
    const bool weak = std::ranges::any_of(g_DisplayDeviceTable, IsWeak);
    const auto widths = std::span(k_Widths).first(weak ? k_WeakWidths : std::size(k_Widths));
    // For 1024 x 768 at 16 bits this is 1024 * 768 * 2 * 4 = 6291456 bytes, too much for a card
    // with 4194304 but not for one with 8388608.
    return std::ranges::find(widths, mode.width) != widths.end() && mode.height >= k_LeastHeight
        && u64 { mode.width } * mode.height * (mode.depth / 8) * k_Buffers <= memory;
}

void FillDisplayModes(ShellApp& app, i32 device)
{
    constexpr i32 k_Item = k_EscapeGraphicsWindow_BkgndScreenResolutionDropdownItem;
    ozu_DropDown* list = GetModes(app);
    if (list == nullptr)
        return;
    list->GetListBox().Clear(true);
    // Only the upper end is tested, so device must not be negative. An empty table passes 0 by and
    // leads to the mode below.
    if (device < static_cast<i32>(g_DisplayDeviceTable.size())) {
        const DisplayDevice& card = g_DisplayDeviceTable[device];
        for (const plat::Mode& mode : card.modes) {
            if (IsOffered(mode, card.memory))
                AddRow(*list, k_Item, FormatMode(mode.width, mode.height, mode.depth));
        }
    }
    // Keeps at least one mode to choose when the card is missing or none of its modes is offered.
    if (list->GetListBox().GetRowCount() == 0)
        AddRow(*list, k_Item, FormatMode(640, 480, 16));
    list->Enable(list->GetListBox().GetRowCount() > 1);
}
