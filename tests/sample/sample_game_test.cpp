#include "sample/sample_game_test.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/string_table.h"
#include "controls/text_box.h"
#include "core/layout/layout.h"
#include "core/layout/registry.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "media/text/font.h"
#include "media/video/movie.h"
#include "shell/controls/color_switch.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/controls/list_items.h"
#include "shell/controls/page_window.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/controls/shell_text_field.h"
#include "shell/layout_names.h"
#include "shell/loading_screen.h"
#include "support/source_folder.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

static const fs::path k_BuildFolder = fs::read_symlink("/proc/self/exe").parent_path();

SampleGameTest::SampleGameTest()
{
    fs::copy(k_BuildFolder / "game", m_gameFolder.GetPath(), fs::copy_options::recursive);
    m_cache = std::make_unique<ShellResourceCache>("KX3SHELL.PRJ", "CACHE.INI");
    m_ui.SetFileFormats(m_cache.get());
    g_ldl->SetFileLoader(m_cache.get());
    g_ldl->LoadFile("KX3SHELL.LDL");

    // The game's own pointer in place of the invisible one.
    m_ui.SetMouse(nullptr);
    i32 result = result::k_Ok;
    m_mouse.reset(::Make<ozu_DirectMouse>(&result, "mouse", true));
    m_ui.SetMouse(m_mouse.get());
    m_mouse->StartThread();
}

SampleGameTest::~SampleGameTest()
{
    m_cache.reset();
}

// ---- the windows ----------------------------------------------------------------------------------------------------

static bool IsMadeOf(const ldl_DataBlock& block, std::string_view part)
{
    return std::ranges::any_of(block.GetTemplateBlocks(),
        [&](const ldl_DataBlock* one) { return one->GetShortName() == part || IsMadeOf(*one, part); });
}

// The classes that the shell has for what the layout is made of.
ozu_Control& SampleGameTest::BuildControl(const ldl_DataBlock& block)
{
    const char* name = block.GetFullName().c_str();
    const i32 id = ozu_UniqueId();
    const auto is = [&](std::string_view part) { return IsMadeOf(block, part); };
    if (is("button"))
        return New<ColorTextButton>(id, name, nullptr, nullptr);
    if (is("claim"))
        return New<ColorSwitch>(id, name, nullptr, nullptr);
    if (is("switch"))
        return New<ozu_Switch>(id, name, nullptr, nullptr);
    if (is("slider") || is("scrollbar") || is("scrollbarx"))
        return New<ozu_Ranger>(id, name, nullptr, nullptr);
    if (is("progress"))
        return New<ProgressWindow>(id, name);
    if (is("textbox"))
        return New<ozu_TextBox>(id, name, nullptr, nullptr);
    if (is("list"))
        return New<ShellListBox>(id, name, nullptr, nullptr);
    if (is("popuplist"))
        return New<PopupList>(id, name, nullptr, nullptr);
    if (is("dropdown"))
        return New<ozu_DropDown>(id, name, nullptr, nullptr);
    if (is("field"))
        return New<ShellTextField>(id, name, nullptr, nullptr);
    if (is("key"))
        return New<FrameCycleControl>(id, name, nullptr, nullptr);
    return New<ozu_Static>(id, name);
}

void SampleGameTest::Build(const ldl_DataBlock& block, ozu_Region& parent)
{
    for (const auto& child : block.GetChildren()) {
        if (child->GetShortName() == "tipwindow")
            continue;
        ozu_Control& control = BuildControl(*child);
        if (dynamic_cast<ozu_Static*>(&control) != nullptr)
            Build(*child, control);
        parent.AddChild(&control);
    }
}

void SampleGameTest::Open(std::initializer_list<const char*> windows)
{
    for (const char* name : windows) {
        const ldl_DataBlock* block = FindBlock(name);
        ASSERT_NE(block, nullptr) << name;
        auto& window = New<ShellPageWindow>(ozu_UniqueId(), name, 0u, 2u, true);
        Build(*block, window);
        m_ui.AddWindow(&window);
    }
    Run(20);
}

ozu_Control& SampleGameTest::Find(const std::string& path)
{
    return dynamic_cast<ozu_Control&>(*ozu_Ldl::GetRegion(path.c_str()));
}

POINT SampleGameTest::PointAt(const std::string& path)
{
    const ozu_Control& control = Find(path);
    RECT rect = control.GetRect();
    control.ToScreenRect(&rect);
    return { (rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2 };
}

void SampleGameTest::ShowBackground(i32 number)
{
    i32 result = result::k_Ok;
    const ozu_StringTable names(&result, "kx3_asset_strings");
    m_ui.SetBackgroundImage(m_ui.GetImageCache()->Load(names.GetString(number)), 0, 0);
    m_ui.InvalidateScreenRect(nullptr);
}

void SampleGameTest::Save(const std::string& name) const
{
    fs::create_directories(k_BuildFolder / "sample");
    EXPECT_TRUE(m_machine.GetPicture().Save(k_BuildFolder / "sample" / (name + ".png")));
}

// ---- what it looks like --------------------------------------------------------------------------------------------

TEST_F(SampleGameTest, MainMenu)
{
    ShowBackground(0);
    Open({ "exit", "splash_all_singles", "splash_multi_player", "splash_options", "splash_credit" });
    m_player.MoveTo(plat::Point { 100, 250 });
    Run(50);
    Save("menu");

    Open({ "escape" });
    Save("escape");
    Open({ "dlg_exceed_gear_max_threat" });
    Save("note");
    Open({ "dlg_delete_pilot" });
    Save("question");
}

// One of each part that pages are made of.
TEST_F(SampleGameTest, Parts)
{
    std::ifstream file(GetSourceFolder() + "/tests/sample/parts.ldl");
    std::stringstream text;
    text << file.rdbuf();
    AddLayout(text.str());
    ShowBackground(2);
    Open({ "partsheet" });

    const auto makeRow = [&](const char* block, const std::string& name) -> TextListItem& {
        auto& row = New<TextListItem>(ozu_UniqueId(), block);
        ozu_Ldl::Unregister(&row);
        row.SetText(name.c_str());
        return row;
    };
    auto& list = dynamic_cast<ozu_ListBox&>(Find("partsheet.plate.lb"));
    auto& dropDown = dynamic_cast<ozu_DropDown&>(Find("partsheet.d1"));
    for (int i = 1; i <= 20; ++i) {
        TextListItem& row = makeRow("partrow", "Walker " + std::to_string(i));
        row.AddChild(&makeRow("partcell", std::to_string(100 + i * 37 % 60)));
        list.AddItem(&row);
        dropDown.AddItem(&makeRow("partoption", "Walker " + std::to_string(i)));
    }
    list.SelectItem(2);
    dynamic_cast<ProgressWindow&>(Find("partsheet.p1")).SetValue(60);
    auto& story = dynamic_cast<ozu_TextBox&>(Find("partsheet.tb"));
    story.SetText(std::string(story.GetText()).c_str());
    story.GetVerticalRanger().SetValue(0, 0);

    dynamic_cast<ShellTextField&>(Find("partsheet.f1")).SetText("Something written");
    const POINT first = PointAt("partsheet.b1");
    Click(first.x, first.y);
    m_player.MoveTo(PointAt("partsheet.b2"));
    Run(2000); // until it explains itself
    Save("parts");

    m_player.Press();
    Run(50);
    Save("parts_pressed");
    m_player.Release();
    dropDown.ShowPopup(true);
    Open({ "partpopup" });
    for (int i = 1; i <= 20; ++i)
        dynamic_cast<PopupList&>(Find("partpopup.pl")).AddItem(&makeRow("partchoice", "Walker " + std::to_string(i)));
    Run(50);
    Save("parts_open");
}

// How much room a text takes when it may be that wide.
static POINT MeasureText(ozu_Font& font, std::string_view text, i32 width, bool wraps)
{
    if (!wraps)
        return { font.GetStringWidth(std::string(text).c_str()), font.GetLineHeight() };
    POINT size { width, 0 };
    for (const char* at = text.data(); at < text.data() + text.size(); size.y += font.GetLineHeight()) {
        RECT line { 0, 0, width, 0 };
        POINT pen;
        font.MeasureText(&line, &pen, nullptr, nullptr, &at, text.data() + text.size(), true, false);
    }
    return size;
}

// A window that the layout has is whole: all its controls are there, lie inside it, and have room for their words.
TEST_F(SampleGameTest, NothingIsMissingAndNothingIsCut)
{
    std::set<std::string> windows;
    for (const char* path : g_ControlPaths) {
        SCOPED_TRACE(path);
        const std::string window(path, std::find(path, path + std::strlen(path), '.'));
        if (window.empty() || FindBlock(window.c_str()) == nullptr)
            continue;
        const ldl_DataBlock* block = FindBlock(path);
        ASSERT_NE(block, nullptr);
        if (windows.insert(window).second)
            Open({ window.c_str() });

        ozu_Control& control = Find(path);
        const ozu_Region& parent = control.GetParent() != nullptr ? *control.GetParent() : *control.GetOwnerWindow();
        EXPECT_GT(control.GetWidth() * control.GetHeight(), 0);
        EXPECT_TRUE(control.GetX() >= 0 && control.GetX() + control.GetWidth() <= parent.GetWidth());
        EXPECT_TRUE(control.GetY() >= 0 && control.GetY() + control.GetHeight() <= parent.GetHeight());

        i32 insetX = 0, insetY = 0;
        control.GetTextRectInset(&insetX, &insetY);
        const i32 width = control.GetWidth() + 2 * insetX, height = control.GetHeight() + 2 * insetY;
        const POINT text = MeasureText(*control.GetFont(), control.GetText(), width, block->GetBool("wordwrap"));
        EXPECT_LE(text.x, width) << control.GetText();
        EXPECT_LE(text.y, height) << control.GetText();
    }
    EXPECT_GE(windows.size(), 80u);
}

TEST_F(SampleGameTest, LoadingScreen)
{
    auto& loading = New<LoadingScreen>(ozu_UniqueId(), "loadscrn");
    i32 result = result::k_Ok;
    const ozu_StringTable texts(&result, "kx3_strings");
    loading.SetText(texts.GetString(34));
    loading.Begin(5, false);
    loading.Step(3);
    Save("loading");
    loading.End();
}

TEST_F(SampleGameTest, SinglePlayerMenuAndCredits)
{
    ShowBackground(0);
    Open({ "splash_single_player", "splash_single_historical", "splash_instant_action", "splash_training",
        "splash_back", "credit_box" });
    Save("single_player");
}

TEST_F(SampleGameTest, TitleFilm)
{
    const std::unique_ptr<ozu_DirectMovieResource> manager(new ozu_DirectMovieResource);
    manager->AddSearchPath(".\\SHELL\\MOVIES");
    ozu_DirectMovie* film = manager->Load("title.avi");
    ASSERT_NE(film, nullptr);
    const RECT rect { 0, 60, 640, 420 };
    ASSERT_EQ(film->Open(0, m_ui.GetScreenSurface(), &rect), result::k_Ok);
    ASSERT_EQ(film->Play(), result::k_Ok);

    static constexpr u32 k_PictureMs = 50;
    for (u32 ms = 0; ms <= 8100; ms += k_PictureMs) {
        film->NextFrame();
        if (ms % 1000 == 0)
            Save("title" + std::to_string(ms / 1000));
        MachineTest::Run(k_PictureMs);
    }
    EXPECT_TRUE(film->IsFinished());
    manager->Release(film);
}
