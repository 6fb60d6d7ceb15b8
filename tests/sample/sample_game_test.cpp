#include "sample/sample_game_test.h"

#include "controls/button.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/string_table.h"
#include "controls/switch.h"
#include "controls/text_box.h"
#include "core/layout/layout.h"
#include "core/layout/registry.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "media/video/movie.h"
#include "support/source_folder.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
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

// The colours of the shell's buttons.
static u32 ReadColour(const std::string& block)
{
    const ldl_DataBlock* colour = FindBlock(block.c_str());
    if (colour == nullptr)
        return 0xFFFFFF;
    const auto get = [&](const char* name) { return static_cast<u32>(colour->GetInt(name)); };
    return get("fontcolorred") | get("fontcolorgreen") << 8 | get("fontcolorblue") << 16;
}

namespace {

class TextButton : public ozu_Button
{
public:
    TextButton(i32* result, i32 id, const char* block)
        : ozu_Button(result, id, block, nullptr, nullptr)
        , m_block(block)
    { }

    i32 Draw(ozu_Surface* surface, i32 dx, i32 dy, const RECT* clip) override
    {
        const char* state = IsDisabled() ? ".disabledcolor0"
            : m_pressed                  ? ".color1"
            : m_active                   ? ".activecolor0"
                                         : ".color0";
        SetTextColour(ReadColour(m_block + state));
        return ozu_Button::Draw(surface, dx, dy, clip);
    }

private:
    std::string m_block;
};

} // namespace

static bool IsMadeOf(const ldl_DataBlock& block, std::string_view part)
{
    return std::ranges::any_of(block.GetTemplateBlocks(),
        [&](const ldl_DataBlock* one) { return one->GetShortName() == part || IsMadeOf(*one, part); });
}

void SampleGameTest::Build(const ldl_DataBlock& block, ozu_Region& parent)
{
    for (const auto& child : block.GetChildren()) {
        const char* name = child->GetFullName().c_str();
        if (std::string_view(name).ends_with(".tipwindow"))
            continue;
        ozu_Control* control = nullptr;
        if (IsMadeOf(*child, "button"))
            control = &New<TextButton>(ozu_UniqueId(), name);
        else if (IsMadeOf(*child, "switch"))
            control = &New<ozu_Switch>(ozu_UniqueId(), name, nullptr, nullptr);
        else if (IsMadeOf(*child, "slider") || IsMadeOf(*child, "scrollbar"))
            control = &New<ozu_Ranger>(ozu_UniqueId(), name, nullptr, nullptr);
        else if (IsMadeOf(*child, "textbox"))
            control = &New<ozu_TextBox>(ozu_UniqueId(), name, nullptr, nullptr);
        else if (IsMadeOf(*child, "list"))
            control = &New<ozu_ListBox>(ozu_UniqueId(), name, nullptr, nullptr);
        else
            control = &New<ozu_Static>(ozu_UniqueId(), name);
        if (dynamic_cast<ozu_Static*>(control) != nullptr)
            Build(*child, *control);
        parent.AddChild(control);
    }
}

void SampleGameTest::Open(std::initializer_list<const char*> windows)
{
    for (const char* name : windows) {
        const ldl_DataBlock* block = FindBlock(name);
        ASSERT_NE(block, nullptr) << name;
        auto& window = New<ozu_Window>(ozu_UniqueId(), name, 0u, 2u);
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
    Open({ "partsheet" });
    auto& list = dynamic_cast<ozu_ListBox&>(Find("partsheet.plate.lb"));
    for (int i = 1; i <= 20; ++i) {
        auto& row = New<ozu_Static>(ozu_UniqueId(), "partrow");
        ozu_Ldl::Unregister(&row);
        row.SetText(("Walker " + std::to_string(i)).c_str());
        list.AddItem(&row);
    }
    auto& story = dynamic_cast<ozu_TextBox&>(Find("partsheet.tb"));
    story.SetText(std::string(story.GetText()).c_str());
    const POINT first = PointAt("partsheet.b1");
    Click(first.x, first.y);
    m_player.MoveTo(PointAt("partsheet.b2"));
    Run(50);
    Save("parts");
    m_player.Press();
    Run(50);
    Save("parts_pressed");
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
