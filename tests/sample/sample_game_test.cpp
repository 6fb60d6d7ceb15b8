#include "sample/sample_game_test.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/string_table.h"
#include "controls/switch_group.h"
#include "controls/text_box.h"
#include "core/layout/layout.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "media/text/font.h"
#include "media/video/movie.h"
#include "multiplayer/net_window.h"
#include "shell/controls/color_switch.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/frame_cycle_control.h"
#include "shell/controls/list_items.h"
#include "shell/controls/movie_screen.h"
#include "shell/controls/page_window.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/controls/shell_text_field.h"
#include "shell/controls/text_bg_static.h"
#include "shell/controls/value_spinner.h"
#include "shell/loading_screen.h"
#include "shell/screens/window_catalogue.h"
#include "support/sample_game.h"
#include "support/source_folder.h"
#include "ui/registry.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

SampleGameTest::SampleGameTest()
{
    CopySampleGame(m_gameFolder);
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

    m_films.reset(new ozu_DirectMovieResource);
    m_films->AddSearchPath(".\\SHELL\\MOVIES");
    m_ui.SetMovieManager(m_films.get());
}

SampleGameTest::~SampleGameTest()
{
    DeleteObjects();
    m_ui.SetBackgroundImage(nullptr, 0, 0);
    m_ui.GetImageCache()->Release(m_background);
    m_ui.SetMovieManager(nullptr);
    m_films.reset();
    m_cache.reset();
}

// ---- the windows ----------------------------------------------------------------------------------------------------

static bool IsMadeOf(const ldl_DataBlock& block, std::string_view part)
{
    return std::ranges::any_of(block.GetTemplateBlocks(),
        [&](const ldl_DataBlock* one) { return one->GetShortName() == part || IsMadeOf(*one, part); });
}

// As the shell makes this control; null for what no row of a window makes.
static ControlMaker FindMaker(const std::string& path)
{
    for (i32 window = 0; window < window_id::k_Count; ++window) {
        const WindowRow* row = FindWindowRow(window);
        if (row == nullptr)
            continue;
        for (const ControlRow& control : row->controls) {
            if (path == g_ControlPaths[control.control])
                return control.make;
        }
    }
    return nullptr;
}

// Without the shell's own word the layout tells: by the part that the block is made of, or by an attribute that only
// one class reads.
static ControlMaker GetMaker(const ldl_DataBlock& block)
{
    if (const ControlMaker maker = FindMaker(block.GetFullName()))
        return maker;
    static constexpr std::pair<const char*, ControlMaker> k_Makers[] = {
        { "usetextbg", New<TextBgStatic> },
        { "instruct", New<MovieScreen> },
        { "spinner", New<ValueSpinner> },
        { "button", New<ColorTextButton> },
        { "warntab", New<ColorSwitch> },
        { "switch", New<ozu_Switch> },
        { "slider", New<ozu_Ranger> },
        { "scrollbarx", New<ozu_Ranger> },
        { "progress", New<ozu_ProgressBar> },
        { "textbox", New<ozu_TextBox> },
        { "netlist", New<NetRows> },
        { "selectimage", New<ozu_ListBox> },
        { "list", New<ShellListBox> },
        { "popuplist", New<PopupList> },
        { "dropdown", New<ozu_DropDown> },
        { "field", New<ShellTextField> },
        { "editabletext", New<ShellTextField> },
        { "key", New<FrameCycleControl> },
    };
    for (const auto& [word, maker] : k_Makers) {
        if (IsMadeOf(block, word) || block.HasAttribute(word))
            return maker;
    }
    return New<ozu_Static>;
}

void SampleGameTest::Build(const ldl_DataBlock& block, ozu_Region& parent)
{
    for (const auto& child : block.GetChildren()) {
        if (child->GetShortName() == "tipwindow" || child->GetInt("widthpix") == 0) // words are no controls
            continue;
        i32 result = result::k_Ok;
        ozu_Control* made = GetMaker(*child)(&result, child->GetFullName().c_str());
        if (made == nullptr)
            throw std::runtime_error(child->GetFullName() + " reports " + std::to_string(result));
        ozu_Control& control = Keep(made);
        m_controls.push_back(child.get());
        if (dynamic_cast<ozu_Static*>(made) != nullptr || dynamic_cast<ozu_SwitchGroup*>(made) != nullptr
            || typeid(*made) == typeid(ozu_Switch))
            Build(*child, control);
        if (const ldl_DataBlock* field = child->FindChild("inputfield")) // the line to write in below a chat
            control.AddChild(&New<ShellTextField>(ozu_UniqueId(), field->GetFullName().c_str(), nullptr, nullptr));
        parent.AddChild(&control);
    }
}

void SampleGameTest::Open(std::initializer_list<const char*> windows)
{
    for (const char* name : windows) {
        const ldl_DataBlock* block = FindBlock(name);
        ASSERT_NE(block, nullptr) << name;
        ozu_Window& window = block->HasAttribute("tile") ? static_cast<ozu_Window&>(New<NetWindow>(name))
                                                         : New<ShellPageWindow>(ozu_UniqueId(), name, 0u, 2u);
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
    ozu_Image* before = std::exchange(m_background, m_ui.GetImageCache()->Load(names.GetString(number)));
    m_ui.SetBackgroundImage(m_background, 0, 0);
    m_ui.GetImageCache()->Release(before);
    m_ui.InvalidateScreenRect(nullptr);
}

void SampleGameTest::Save(const std::string& name) const
{
    const fs::path folder = GetBuildFolder() / "sample";
    fs::create_directories(folder);
    EXPECT_TRUE(m_machine.GetPicture().Save(folder / (name + ".png")));
}

void SampleGameTest::CloseAll()
{
    while (m_ui.GetChildCount() != 0)
        m_ui.RemoveWindow(m_ui.GetChildAt(0)->GetId());
    DeleteObjects();
    m_controls.clear();
    m_player.MoveTo(plat::Point { 639, 479 });
}

// ---- what it looks like --------------------------------------------------------------------------------------------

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
    dynamic_cast<ozu_ProgressBar&>(Find("partsheet.p1")).SetValue(60);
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
    POINT size { 0, 0 };
    for (const char* at = text.data(); at < text.data() + text.size(); size.y += font.GetLineHeight()) {
        RECT line { 0, 0, width, 0 };
        POINT pen;
        font.MeasureText(wraps ? &line : nullptr, &pen, nullptr, nullptr, &at, text.data() + text.size(), wraps, false);
        size.x = std::max(size.x, wraps ? width : pen.x);
    }
    return size;
}

void SampleGameTest::ExpectNothingIsCut()
{
    for (const ldl_DataBlock* block : m_controls) {
        SCOPED_TRACE(block->GetFullName());
        ozu_Control& control = Find(block->GetFullName());
        const ozu_Region& parent = control.GetParent() != nullptr ? *control.GetParent() : *control.GetOwnerWindow();
        EXPECT_GT(control.GetWidth() * control.GetHeight(), 0);
        EXPECT_TRUE(control.GetX() >= 0 && control.GetX() + control.GetWidth() <= parent.GetWidth());
        EXPECT_TRUE(control.GetY() >= 0 && control.GetY() + control.GetHeight() <= parent.GetHeight());
        if (control.IsHidden() || dynamic_cast<ozu_TextBox*>(&control) != nullptr) // a text box scrolls
            continue;

        i32 insetX = 0, insetY = 0;
        control.GetTextRectInset(&insetX, &insetY);
        const i32 width = control.GetWidth() - 2 * insetX, height = control.GetHeight() - 2 * insetY;
        const POINT text = MeasureText(*control.GetFont(), control.GetText(), width, block->GetBool("wordwrap"));
        EXPECT_LE(text.x, width) << control.GetText();
        EXPECT_LE(text.y, height) << control.GetText();
    }
}

// A window is whole: all its controls are there, lie inside it, and have room for their words.
TEST_F(SampleGameTest, NothingIsMissingAndNothingIsCut)
{
    for (const char* path : g_ControlPaths)
        EXPECT_TRUE(*path == '\0' || FindBlock(path) != nullptr) << path;
    for (const char* window : g_WindowNames) {
        if (*window != '\0')
            Open({ window });
    }
    for (const auto& block : g_ldl->GetBlocks()) {
        if (block->HasAttribute("tile") && !block->IsTemplate()) // those of the network
            Open({ block->GetFullName().c_str() });
    }
    ExpectNothingIsCut();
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

TEST_F(SampleGameTest, TitleFilm)
{
    ozu_DirectMovie* film = m_films->Load("title.avi");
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
    m_films->Release(film);
}
