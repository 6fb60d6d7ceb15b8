/*
 * Checks ozu_DropDown from the outside: clicks open and close its list, and pixels and reports
 * tell which row was chosen. Rows are plain coloured pictures, so one pixel of the face tells
 * which one is shown. The list opens in a window of its own directly in m_ui, not inside the
 * drop-down's window, which is why tests count or inspect the children of m_ui. Rows are 20 high,
 * so their place follows from the face's lower edge at y = 30.
 */
#include "controls/drop_down.h"

#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "support/ui_test.h"

#include <algorithm>
#include <functional>

namespace {

constexpr POINT k_Face = { 50, 20 };
// Beyond the face, which ends at x = 110: the button is attached to its right.
constexpr POINT k_Button = { 115, 20 };
constexpr POINT k_Away = { 400, 300 };

// Drop-downs are 100 x 20 at (10, 10). Their lists open below.
class DropDownTest : public ControlTest
{
protected:
    DropDownTest()
    {
        m_player.MoveTo(k_Away);
        WritePicture("red.tga", 100, 20, 0xFFFF0000);
        WritePicture("green.tga", 100, 20, 0xFF00FF00);
        WritePicture("blue.tga", 100, 20, 0xFF0000FF);
        AddLayout("row {\nint widthpix 100\nint heightpix 20\n}\n");
    }

    void AddRows(ozu_DropDown& dropDown, const std::vector<const char*>& pictures)
    {
        for (const char* picture : pictures) {
            auto& row = New<ozu_Static>(ozu_UniqueId(), "row");
            row.SetImage(picture, 0, ImageState::Normal);
            dropDown.AddItem(&row);
        }
    }

    void ClickOn(POINT point) { Click(point.x, point.y); }

    // Taking the reports empties them, so each call counts only the choices since the one before
    // and drops all other events.
    std::ptrdiff_t CountChoices(const ozu_DropDown& dropDown)
    {
        const Reports reports = TakeReports();
        return std::ranges::count_if(reports, [&](const Report& report) {
            return report.control == &dropDown && report.event == ozu_DropDown::k_Chosen;
        });
    }
};

} // namespace

TEST_F(DropDownTest, OpensBelowWhenThereIsSomethingToChoose)
{
    auto& dropDown = Make<ozu_DropDown>();
    AddRows(dropDown, { "red.tga" });
    ClickOn(k_Face);
    EXPECT_FALSE(dropDown.IsPopupOpen());
    AddRows(dropDown, { "green.tga", "blue.tga" });
    ClickOn(k_Button);
    ASSERT_TRUE(dropDown.IsPopupOpen());

    const ozu_Region& popup = *m_ui.GetChildren().GetHead();
    // Directly below the face, and 110 wide for the face of 100 and the button of 10. The height
    // is 100, although three rows fill only 60.
    EXPECT_EQ(popup.GetRect(), (RECT { 10, 30, 120, 130 }));
    EXPECT_EQ(static_cast<const ozu_Window&>(popup).GetLayer(), 4u);
    EXPECT_EQ(dropDown.GetListBox().GetRect(), (RECT { 0, 0, 110, 100 }));
    AddRows(dropDown, { "red.tga", "green.tga", "blue.tga" });
    // The first click closes the open list, the second opens it again with six rows. They need 120
    // of the 100 there are, so a scroll bar takes 10 of the 110.
    ClickOn(k_Button);
    ClickOn(k_Button);
    EXPECT_EQ(dropDown.GetListBox().GetWidth(), 100) << "leaves room for the scroll bar";

    // This one has no rows at all and opens nevertheless.
    auto& always = Make<ozu_DropDown>("int ypix 200\nbool alwayspopup TRUE\n");
    Click(50, 210);
    EXPECT_TRUE(always.IsPopupOpen());
}

TEST_F(DropDownTest, AChosenRowIsShownAndReported)
{
    auto& dropDown = Make<ozu_DropDown>();
    AddRows(dropDown, { "red.tga" });
    EXPECT_EQ(CountChoices(dropDown), 1) << "the first row is chosen at once";
    AddRows(dropDown, { "green.tga", "blue.tga" });
    Run(10);
    // Full colours come back as F8, as the screen drops the low three bits.
    EXPECT_EQ(ColorAt(50, 20), 0xF80000u);

    ClickOn(k_Face);
    EXPECT_EQ(CountChoices(dropDown), 0);
    // Rows start at y = 30, and 45 below that falls into 40 to 59: the third row, index 2.
    Click(50, 30 + 45);
    EXPECT_FALSE(dropDown.IsPopupOpen());
    EXPECT_EQ(CountChoices(dropDown), 1);
    EXPECT_EQ(dropDown.GetShownIndex(), 2);
    Run(10);
    EXPECT_EQ(ColorAt(50, 20), 0x0000F8u);
    EXPECT_EQ(ColorAt(50, 50), 0u) << "the list is gone";

    // Pulled from its face over the rows, the list waits for a click, the second time too.
    Run(300);
    Drag(k_Face, { 50, 30 + 25 });
    EXPECT_TRUE(dropDown.IsPopupOpen());
    ClickOn(k_Away);

    // A row that scrolled out of the list shows here all the same.
    AddRows(dropDown, { "red.tga", "red.tga", "red.tga", "green.tga" });
    // Three rows and four more make seven, so index 6 is the last, green one; only five fit into
    // the list.
    dropDown.GetListBox().SelectItem(6);
    Run(10);
    EXPECT_EQ(ColorAt(50, 20), 0x00F800u);
}

TEST_F(DropDownTest, ThePaneStandsInForARow)
{
    auto& dropDown
        = Make<ozu_DropDown>("staticpane {\nint widthpix 100\nint heightpix 20\nstring image0 \"green.tga\"\n}\n");
    Run(20);
    EXPECT_EQ(ColorAt(50, 20), 0x00F800u);
    AddRows(dropDown, { "red.tga", "blue.tga" });
    Run(20);
    EXPECT_EQ(ColorAt(50, 20), 0xF80000u);
    dropDown.GetListBox().Clear(false);
    // With -1 no row is shown, and the pane returns.
    dropDown.SetShownIndex(-1);
    Run(20);
    EXPECT_EQ(ColorAt(50, 20), 0x00F800u);
    ClickOn(k_Face); // the pane does not keep the press
    EXPECT_EQ(g_pFocusControl, &dropDown);
}

// Whatever closes the list, it must close without a choice and leave the drop-down ready to open
// again in the next case.
TEST_F(DropDownTest, TheListClosesAgain)
{
    auto& dropDown = Make<ozu_DropDown>();
    AddRows(dropDown, { "red.tga", "green.tga" });
    const struct
    {
        const char* what;
        std::function<void()> close;
    } k_Cases[] = {
        { "a second click", [&] { ClickOn(k_Face); } },
        { "a click on the button", [&] { ClickOn(k_Button); } },
        { "a click elsewhere", [&] { ClickOn(k_Away); } },
        { "the program disables it",
            [&] {
                dropDown.Enable(false, true);
                dropDown.Enable(true, true);
            } },
        { "the program hides it",
            [&] {
                m_window.HideTree();
                m_window.ShowTree();
            } },
        { "its window leaves the screen",
            [&] {
                m_ui.RemoveWindow(m_window.GetId());
                // Zero means that the list's own window left the screen together with the
                // drop-down's.
                EXPECT_EQ(m_ui.GetChildCount(), 0u);
                m_ui.AddWindow(&m_window);
            } },
    };
    for (const auto& c : k_Cases) {
        ClickOn(k_Face);
        EXPECT_TRUE(dropDown.IsPopupOpen()) << c.what;
        EXPECT_EQ(g_pEngagedControl, nullptr) << c.what;
        c.close();
        EXPECT_FALSE(dropDown.IsPopupOpen()) << c.what;
        Run(300); // the next click begins anew
    }
    // None of the ways to close it chose another row.
    EXPECT_EQ(dropDown.GetShownIndex(), 0);

    ClickOn(k_Face);
    delete &dropDown;
    // The one child left is the test's own window.
    EXPECT_EQ(m_ui.GetChildCount(), 1u) << "its list is gone with it";
}

TEST_F(DropDownTest, TheListLiesOverItsWindowAndScrolls)
{
    // The dialog lies on layer 5. The list has to open above it, or the pixel checked below would
    // be the dialog's.
    ozu_Window& dialog = OpenWindow({ 0, 0, 300, 300 }, 5);
    auto& dropDown = Make<ozu_DropDown>("int windowsize 60\n");
    dialog.AddChild(&dropDown);
    AddRows(dropDown, { "red.tga", "green.tga", "blue.tga", "red.tga", "green.tga", "blue.tga" });
    ClickOn(k_Face);
    Run(300);
    ASSERT_TRUE(dropDown.IsPopupOpen());
    EXPECT_EQ(ColorAt(50, 60), 0x00F800u) << "the second row";

    // From the scroll bar into the rows, as fast hands do.
    Drag({ 115, 50 }, { 60, 80 });
    EXPECT_TRUE(dropDown.IsPopupOpen());
    ClickOn({ 50, 40 });
    EXPECT_FALSE(dropDown.IsPopupOpen());
}

// An action may close the screen that its drop-down is on.
TEST_F(DropDownTest, ADropDownMayGoAwayWhileItReports)
{
    auto& dropDown = Make<ozu_DropDown>();
    AddRows(dropDown, { "red.tga", "green.tga" });
    // Set only after the rows are added: the first row is chosen at once, and that report would
    // already delete the drop-down.
    dropDown.SetCallback(
        [](ozu_Control* control, i32 event, std::intptr_t) {
            if (event == ozu_DropDown::k_Chosen)
                delete control;
        },
        nullptr);
    ClickOn(k_Face);
    Click(50, 55);
    EXPECT_FALSE(IsLive(&dropDown));
    // A few more frames run after the deletion, in case anything still refers to the drop-down.
    Run(50);
}
