/*
 * Builds whole screens of real controls from the layout file gallery.ldl and lets tests play on
 * them by name. Open looks up a screen's block, and Build walks its children, making a control for
 * each that has a "kind". Names are full paths below the open screen, so FindRegion only works
 * after Open has set m_window. Controls that take an action share one reporter, which turns their
 * events into a sentence on the screen's status label.
 */
#include "controls/gallery/gallery.h"

#include "controls/button.h"
#include "controls/drop_down.h"
#include "controls/hyper_text_box.h"
#include "controls/list_box.h"
#include "controls/progress_bar.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/string_table.h"
#include "controls/tab.h"
#include "controls/tab_group.h"
#include "controls/text_box.h"
#include "controls/text_field.h"
#include "core/layout/layout.h"
#include "support/sample_game.h"
#include "support/source_folder.h"
#include "ui/registry.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

// Ties the word after "kind" in the layout to the function that makes such a control. A control
// type without an entry in k_All cannot be used in gallery.ldl, as Build fails on it.
struct GalleryTest::Kind
{
    std::string_view name;
    ozu_Control& (GalleryTest::*make)(const char* block);

    static const Kind k_All[];
};

const GalleryTest::Kind GalleryTest::Kind::k_All[] = {
    { "button", &GalleryTest::MakeControl<ozu_Button> },
    { "dropdown", &GalleryTest::MakeControl<ozu_DropDown> },
    { "hypertext", &GalleryTest::MakeControl<ozu_HyperTextBox> },
    { "listbox", &GalleryTest::MakeControl<ozu_ListBox> },
    { "progressbar", &GalleryTest::MakeControl<ozu_ProgressBar> },
    { "ranger", &GalleryTest::MakeControl<ozu_Ranger> },
    { "static", &GalleryTest::MakeControl<ozu_Static> },
    { "stepswitch", &GalleryTest::MakeControl<ozu_StepSwitch> },
    { "switch", &GalleryTest::MakeControl<ozu_Switch> },
    { "switchgroup", &GalleryTest::MakeControl<ozu_SwitchGroup> },
    { "tab", &GalleryTest::MakeControl<ozu_Tab> },
    { "tabgroup", &GalleryTest::MakeControl<ozu_TabGroup> },
    { "textfield", &GalleryTest::MakeControl<ozu_TextField> },
    { "textbox", &GalleryTest::MakeControl<ozu_TextBox> },
};

GalleryTest::GalleryTest(plat::HeadlessMachine::Options options)
    : UiTest(std::move(options))
{
    PaintPictures();
    std::ifstream file(GetSourceFolder() + "/tests/controls/gallery/gallery.ldl");
    std::stringstream text;
    text << file.rdbuf();
    AddLayout(text.str());
}

// ---- building ---------------------------------------------------------------------------------------------------

template <class T> ozu_Control& GalleryTest::MakeControl(const char* block)
{
    // Decided when compiling: a type whose constructor takes a callback and an action gets the
    // reporter, the others are made without one and report nothing.
    if constexpr (std::is_constructible_v<T, i32*, i32, const char*, ozu_ControlCallback, ozu_Action*>)
        return New<T>(ozu_UniqueId(), block, nullptr, &m_reporter);
    else
        return New<T>(ozu_UniqueId(), block);
}

void GalleryTest::Open(const std::string& name)
{
    m_window = name;
    const ldl_DataBlock* block = FindBlock(name.c_str());
    ASSERT_NE(block, nullptr) << name;
    auto& window = New<ozu_Window>(ozu_UniqueId(), name.c_str(), 0u, 0u);
    Build(*block, window);
    // Must follow Build, which makes the label. A screen without a "status" ends here with the
    // exception from FindRegion.
    m_reporter.status = &Find("status");
    m_ui.AddWindow(&window);
    m_player.MoveTo({ 0, 0 });
    Run(20);
}

// What lies in the block of a list are its rows.
static void AddTo(ozu_Region& parent, ozu_Control& child)
{
    if (auto* dropDown = dynamic_cast<ozu_DropDown*>(&parent))
        dropDown->AddItem(&child);
    else if (auto* list = dynamic_cast<ozu_ListBox*>(&parent))
        list->AddItem(&child);
    else
        parent.AddChild(&child);
}

// Goes depth first: a control gets its own children before it is added to its parent. An ASSERT
// leaves only the call it stands in, so after an unknown kind the outer calls go on, with the test
// already failed.
void GalleryTest::Build(const ldl_DataBlock& block, ozu_Region& parent)
{
    for (const auto& child : block.GetChildren()) {
        const char* name = child->GetString("kind");
        const std::string fullName = child->GetFullName();
        // Blocks without a kind are plain data. A name already registered belongs to a part that
        // its owner created, and making it again would give two controls one name.
        if (name == nullptr || ozu_Ldl::GetRegion(fullName.c_str()) != nullptr) // the control has made its own parts
            continue;
        const Kind* kind = std::ranges::find(Kind::k_All, name, &Kind::name);
        ASSERT_NE(kind, std::end(Kind::k_All)) << "no kind \"" << name << '"';

        ozu_Control& control = (this->*kind->make)(fullName.c_str());
        const auto* tab = dynamic_cast<ozu_Tab*>(&control);
        // A tab's pane is made by the tab itself, so its contents are built into that pane and not
        // into the tab.
        if (tab != nullptr && tab->GetPane() != nullptr)
            Build(*child->FindChild("pane"), *tab->GetPane());
        Build(*child, control);
        AddTo(parent, control);
    }
}

ozu_Region& GalleryTest::FindRegion(const std::string& name)
{
    ozu_Region* region = ozu_Ldl::GetRegion((m_window + '.' + name).c_str());
    // The result is a reference and cannot say "none", so a wrong name in a test throws and tells
    // which one it was.
    if (region == nullptr)
        throw std::runtime_error("the gallery has no " + name);
    return *region;
}

// ---- playing ----------------------------------------------------------------------------------------------------

POINT GalleryTest::PointAt(const std::string& name)
{
    const auto& control = Find(name);
    // The control's rectangle is turned into screen coordinates before its middle is taken, since
    // the player clicks on the screen. From (10, 10, 110, 30) the point is (60, 20).
    RECT rect = control.GetRect();
    control.ToScreenRect(&rect);
    return { (rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2 };
}

void GalleryTest::ClickOn(const std::string& name)
{
    const POINT point = PointAt(name);
    Click(point.x, point.y);
}

void GalleryTest::Reporter::Execute(ozu_Control* control, i32 event, std::intptr_t)
{
    const ldl_DataBlock* block = FindBlock(ozu_Ldl::GetName(control));
    const char* table = block != nullptr ? block->GetString("reports") : nullptr;
    // No status label or no "reports" entry means that this control stays silent; the same goes
    // for an event whose text is missing or empty.
    if (status == nullptr || table == nullptr)
        return;
    i32 result = result::k_Ok;
    const ozu_StringTable reports(&result, table);
    const char* report = reports.GetString(event);
    if (report == nullptr || *report == '\0')
        return;
    const char* title = block->GetString("title");
    // The title wins over the control's own text. With the title "Apply" and the report "was
    // chosen" the label says "Apply was chosen"; a ranger adds its value along its own direction,
    // a list the texts of its selected rows.
    std::string text = std::string(title != nullptr ? title : control->GetText()) + ' ' + report;
    if (const auto* ranger = dynamic_cast<const ozu_Ranger*>(control)) {
        const bool vertical = ranger->GetOrientation() == ozu_Ranger::Orientation::Vertical;
        text += ' ' + std::to_string(vertical ? ranger->GetValue().y : ranger->GetValue().x);
    }
    if (const auto* list = dynamic_cast<const ozu_ListBox*>(control)) {
        for (const i32 row : list->GetSelection())
            text += std::string(" ") + list->GetItem(row)->GetText();
    }
    status->SetText(text.c_str());
}

// The picture is for looking at and is compared with nothing; only a failed write fails the test.
// A second save under the same name goes to the same file.
void GalleryTest::Save(const std::string& name) const
{
    const auto folder = GetBuildFolder() / "gallery";
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(m_machine.GetPicture().Save(folder / (name + ".png")));
}
