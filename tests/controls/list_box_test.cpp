/*
 * Plays programs and players against a list box and checks selection, scrolling, sizes, rows
 * dragged between lists, and the pixels on the screen. A test makes a list, fills it with static
 * controls as rows, and then calls the list directly or moves a simulated mouse, with Run letting
 * frames pass. Reports arrive in one of two ways: through the fixture's recorder, which Select
 * empties, or through Listen, which stores each selection until TakeSelections fetches it. Listen
 * has to come after Select, or the setup would be recorded too. The screen coordinates depend on
 * the usual list of 100 x 100 at (10, 10) with rows 20 high.
 */
#include "controls/list_box.h"

#include "controls/popup_window.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "support/ui_test.h"

#include <algorithm>
#include <ctime>
#include <functional>

namespace {

using Indices = std::vector<i32>;
using Selections = std::vector<Indices>;

// Keeps the list's order, which is the order of choosing and not of rows: row 2 and then row 0
// gives { 2, 0 }. The expected values below depend on it.
Indices ToVector(const ozu_ListBox::Indices& indices)
{
    Indices all;
    for (const i32 index : indices)
        all.push_back(index);
    return all;
}

class ListBoxTest : public ControlTest
{
protected:
    // Starts the pointer far from the usual list, so no row is under it until a test moves it
    // there.
    ListBoxTest() { m_player.MoveTo(k_Away); }

    // 100 x 100 at (10, 10): five rows of the usual height.
    ozu_ListBox& MakeList(const std::string& attributes = {})
    {
        return Make<ozu_ListBox>("int heightpix 100\n" + attributes);
    }

    // The row itself is the first column and its cells are children that fill the next ones, so a
    // row with 3 cells counts as 4 columns.
    ozu_Static& MakeRow(i32 width = 100, i32 height = 20, i32 cells = 0)
    {
        auto& row = New<ozu_Static>(ozu_UniqueId(), 0, 0, width, height, "", 0u);
        for (; cells > 0; --cells)
            row.AddChild(&New<ozu_Static>(ozu_UniqueId(), 0, 0, width, height, "", 0u));
        return row;
    }

    void Fill(ozu_ListBox& list, i32 rows)
    {
        for (i32 i = 0; i < rows; ++i)
            EXPECT_EQ(list.AddItem(&MakeRow()), result::k_Ok);
    }

    void Select(ozu_ListBox& list, const Indices& rows)
    {
        // Ends only while no selection is required. A list that needs one falls back to row 0 and
        // keeps it, and this would loop forever. Tests therefore call SetSelectionRequired after
        // Select.
        while (list.GetSelectedIndex() >= 0)
            list.DeselectItem(list.GetSelectedIndex());
        for (const i32 row : rows)
            list.SelectItem(row);
        // Drops the reports of the setup, so a test counts only what its own act causes.
        TakeReports();
    }

    // Selections that the list reported since the last question. The data is the list's own selection, so it is read
    // when it comes.
    void Listen(ozu_ListBox& list)
    {
        list.SetCallback(
            [this, &list](ozu_Control*, i32 event, std::intptr_t data) {
                if (event == ozu_ListBox::k_Chosen) {
                    m_selections.push_back(ToVector(*reinterpret_cast<const ozu_ListBox::Indices*>(data)));
                    // The list must already hold the new selection when it reports it, so an
                    // action may ask either one.
                    EXPECT_EQ(m_selections.back(), ToVector(list.GetSelection()));
                } else if (event == ozu_ListBox::k_DoubleClicked) {
                    // A double click carries a row index instead of a selection. The -100 in front
                    // cannot be a row, so the entry stands out among the selections and keeps its
                    // place in their order.
                    m_selections.push_back({ -100, static_cast<i32>(data) });
                }
            },
            nullptr);
    }
    Selections TakeSelections() { return std::exchange(m_selections, {}); }

    // The middle of a row as it lies on the screen: place 3 covers y = 70 to 90 and gives 80. In a
    // scrolled list this is the fourth shown row, not the row with index 3.
    static POINT PointAtRow(i32 row) { return { 50, 20 + 20 * row }; }

    void MoveTo(POINT point)
    {
        // Lets the list handle each move before the next one. Moves without a Run between them
        // could count as one.
        m_player.MoveTo(point);
        Run(10);
    }

    static constexpr POINT k_Away = { 400, 300 };

private:
    Selections m_selections;
};

// Relies on the container's children being in row order and on rows outside the view being hidden,
// so the place of a visible child is its row index.
Indices GetShownRows(const ozu_ListBox& list)
{
    Indices shown;
    i32 index = 0;
    for (const ozu_Region* row : list.GetItemContainer().GetChildren()) {
        if (!row->IsHidden())
            shown.push_back(index);
        ++index;
    }
    return shown;
}

} // namespace

// ---- selection --------------------------------------------------------------------------------------------------

TEST_F(ListBoxTest, ProgramsChooseRows)
{
    using Act = std::function<i32(ozu_ListBox&)>;
    const auto select = [](i32 row) { return [row](ozu_ListBox& list) { return list.SelectItem(row); }; };
    // The table compares a result for each act, so this one supplies k_Ok itself.
    const auto deselect = [](i32 row) {
        return [row](ozu_ListBox& list) {
            list.DeselectItem(row);
            return result::k_Ok;
        };
    };
    // Each case starts from four rows, which makes 0 to 3 the valid indices; 4 and -1 lie just
    // outside. A refused act leaves the selection alone and reports nothing. Deselecting in a list
    // that needs a selection reports once even when the same row is chosen again.
    const struct
    {
        const char* what;
        bool multiSelect, required;
        Indices before;
        Act act;
        i32 result;
        Indices after;
        std::size_t reports = 1;
    } k_Cases[] = {
        { "one replaces the other", false, false, { 2 }, select(3), 0, { 3 } },
        { "one joins the other", true, false, { 2 }, select(0), 0, { 2, 0 } },
        { "once only, and reported again", true, false, { 2, 3 }, select(2), 0, { 2, 3 } },
        { "no such row", false, false, { 2 }, select(4), 4, { 2 }, 0 },
        { "no such row", false, false, { 2 }, select(-1), 4, { 2 }, 0 },
        { "let go", true, false, { 2, 0 }, deselect(2), 0, { 0 } },
        { "not chosen", true, false, { 2 }, deselect(1), 0, { 2 }, 0 },
        { "the row before takes over", false, true, { 2 }, deselect(2), 0, { 1 } },
        { "there is none before the first", false, true, { 0 }, deselect(0), 0, { 0 } },
    };
    for (const auto& c : k_Cases) {
        auto& list = MakeList();
        Fill(list, 4);
        list.SetMultiSelect(c.multiSelect);
        Select(list, c.before);
        list.SetSelectionRequired(c.required);
        EXPECT_EQ(c.act(list), c.result) << c.what;
        EXPECT_EQ(ToVector(list.GetSelection()), c.after) << c.what;
        EXPECT_EQ(TakeReports().size(), c.reports) << c.what;
    }

    auto& list = MakeList();
    EXPECT_EQ(list.GetSelectedIndex(), -1);
    EXPECT_EQ(list.GetSelectedItem(), nullptr);
    // The row was never added to this list, which gives the same result as an index that does not
    // exist.
    EXPECT_EQ(list.SelectItemControl(&MakeRow()), 4);
}

TEST_F(ListBoxTest, TheSameRowsStaySelectedWhileOthersComeAndGo)
{
    auto& list = MakeList();
    list.SetMultiSelect(true);
    Fill(list, 4);
    Select(list, { 1, 3 });
    const ozu_Control* first = list.GetItem(1);
    const ozu_Control* second = list.GetItem(3);
    list.InsertItem(&MakeRow(), 2);
    EXPECT_EQ(ToVector(list.GetSelection()), (Indices { 1, 4 }));
    list.InsertItem(&MakeRow(), 0);
    // The two rows trade places. After both insertions the first is at 2 and the second at 5.
    // Afterwards the first is at 5 and the second at 2, and the selection still names the first
    // one first.
    list.MoveItem(2, 5);
    EXPECT_EQ(ToVector(list.GetSelection()), (Indices { 5, 2 }));
    EXPECT_EQ(list.GetItem(5), first);
    EXPECT_EQ(list.GetItem(2), second);
    EXPECT_EQ(list.MoveItem(2, 2), 0);
    // There are six rows by now, so 5 is the last index that a row can move to.
    EXPECT_EQ(list.MoveItem(0, 6), 4);
    EXPECT_EQ(list.InsertItem(&MakeRow(), 7), 4);

    // Removal goes by id, not by index. The indices of the selected rows shift, which is not a
    // change of selection and is not reported.
    list.RemoveItem(list.GetItem(0)->GetId());
    EXPECT_EQ(list.GetSelectedItem(), first);
    list.RemoveItem(first->GetId());
    EXPECT_EQ(list.GetSelectedItem(), second);
    EXPECT_TRUE(TakeReports().empty());

    // With its last one gone, a list that needs a selection takes the neighbour, without a report.
    list.SetSelectionRequired(true);
    EXPECT_EQ(list.GetSelectedIndex(), 1);
    list.RemoveItem(second->GetId());
    EXPECT_EQ(list.GetSelectedIndex(), 0);
    EXPECT_TRUE(TakeReports().empty());
    list.Clear(false);
    EXPECT_EQ(list.GetSelectedIndex(), -1);
    // This row had left through RemoveItem, which takes a row out without destroying it.
    EXPECT_TRUE(IsLive(first));
    // An empty list cannot meet the need for a selection, so the first row to arrive is chosen at
    // once, this time with a report.
    list.AddItem(&MakeRow());
    EXPECT_EQ(list.GetSelectedIndex(), 0);
    EXPECT_EQ(TakeReports().size(), 1u);
    const ozu_Control* last = list.GetItem(0);
    // With true the list destroys its rows. The pointer serves only to ask IsLive and must not be
    // followed any more.
    list.Clear(true);
    EXPECT_FALSE(IsLive(last));
}

TEST_F(ListBoxTest, AnActionLearnsWhatChanged)
{
    auto& list = MakeList();
    Fill(list, 4);
    Select(list, { 1 });
    ozu_ListBox::Indices added, removed;
    // Asks from inside the report, where the difference to the selection before is known: 1 went
    // and 2 came.
    list.SetCallback([&](ozu_Control*, i32, std::intptr_t) { list.GetSelectionChanges(&added, &removed); }, nullptr);
    list.SelectItem(2);
    EXPECT_EQ(ToVector(added), (Indices { 2 }));
    EXPECT_EQ(ToVector(removed), (Indices { 1 }));
    // Outside a report there is no change to tell. Both arrays still hold the last answer here, so
    // the call has to empty them.
    list.GetSelectionChanges(&added, &removed);
    EXPECT_TRUE(added.IsEmpty() && removed.IsEmpty());
}

// ---- places -----------------------------------------------------------------------------------------------------

TEST_F(ListBoxTest, RowsScrollWithTheVerticalRanger)
{
    auto& list = MakeList();
    const ozu_Ranger& ranger = list.GetVerticalRanger();
    Fill(list, 4);
    EXPECT_TRUE(ranger.IsHidden());
    // Ten rows with five in view leave 10 - 5 = 5 as the highest first row.
    Fill(list, 6);
    EXPECT_FALSE(ranger.IsHidden());
    EXPECT_EQ(ranger.GetMaxValue().y, 5);
    EXPECT_EQ(ranger.GetPageValue().y, 5);
    // Relative to the list: the bar begins at x = 100, just outside the right edge, and leaves ten
    // pixels free at either end.
    EXPECT_EQ(ranger.GetRect(), (RECT { 100, 10, 110, 90 }));
    EXPECT_EQ(GetShownRows(list), (Indices { 0, 1, 2, 3, 4 }));

    list.GetVerticalRanger().SetValue(0, 3);
    EXPECT_EQ(GetShownRows(list), (Indices { 3, 4, 5, 6, 7 }));
    // Places count from the first shown row: (4 - 3) * 20 = 20.
    EXPECT_EQ(list.GetItem(4)->GetY(), 20);

    // The last row stays at the bottom while rows go away.
    list.GetVerticalRanger().SetValue(0, 5);
    // Nine rows allow at most 4 as the first one, so the view moves from 5 back to 4 instead of
    // leaving a gap at the bottom.
    list.RemoveItem(list.GetItem(9)->GetId());
    EXPECT_EQ(GetShownRows(list), (Indices { 4, 5, 6, 7, 8 }));

    list.HideTree();
    EXPECT_TRUE(ranger.IsHidden());
    // A row added to a hidden list must not become visible by itself. ShowTree then brings back
    // the five rows in view, not every row.
    Fill(list, 1);
    EXPECT_EQ(GetShownRows(list), Indices {});
    list.ShowTree();
    EXPECT_EQ(GetShownRows(list), (Indices { 4, 5, 6, 7, 8 }));

    EXPECT_FALSE(MakeList("bool alwaysranger TRUE\n").GetVerticalRanger().IsHidden());
}

TEST_F(ListBoxTest, ColumnsScrollWithTheHorizontalRanger)
{
    auto& list = MakeList(R"(
        header {
            switch0 {
                int widthpix 40
                int heightpix 15
            }
            switch1 {
                int widthpix 30
                int heightpix 15
            }
        }
    )");
    ozu_Ranger& ranger = list.GetHorizontalRanger();
    // The header sets the first two widths to 40 and 30, and the last two cells keep their own 40.
    // 40 + 30 fit into 100 but a third column would need 110, so two are shown and the first
    // column can go up to 4 - 2 = 2.
    list.AddItem(&MakeRow(40, 20, 3));
    EXPECT_EQ(list.GetColumnCount(), 4);
    EXPECT_EQ(ranger.GetMaxValue().x, 2);
    EXPECT_EQ(ranger.GetPageValue().x, 2);

    const ozu_Region* row = list.GetItem(0);
    // Scrolling by one column hides the row, because the row is column 0, yet its cells stay
    // visible. With column 1 first, that cell lies at 0 and the next at 30. The last case goes
    // back to the start to show that nothing stays hidden or displaced.
    const struct
    {
        i32 first;
        bool rowShown;
        Indices cells, switches; // where they lie, -1 when hidden
    } k_Cases[] = {
        { 0, true, { 40, -1, -1 }, { 0, 40 } },
        { 1, false, { 0, 30, -1 }, { -1, 0 } },
        { 2, false, { -1, 0, 40 }, { -1, -1 } },
        { 0, true, { 40, -1, -1 }, { 0, 40 } },
    };
    const auto getPlaces = [](const ozu_Region& parent) {
        Indices places;
        for (const ozu_Region* child : parent.GetChildren())
            places.push_back(child->IsHidden() ? -1 : child->GetX());
        return places;
    };
    for (const auto& c : k_Cases) {
        ranger.SetValue(c.first, 0);
        EXPECT_EQ(!row->IsHidden(), c.rowShown) << c.first;
        EXPECT_EQ(getPlaces(*row), c.cells) << c.first;
        EXPECT_EQ(getPlaces(list.GetHeader()), c.switches) << c.first;
    }
    // The header lies above the list, by its own height.
    EXPECT_EQ(list.GetHeader().GetY(), -15);

    // Emptied while it is scrolled.
    ranger.SetValue(2, 0);
    list.Clear(false);
    EXPECT_EQ(ranger.GetValue().x, 0);

    // A column that is wider than the list never scrolls out of it.
    auto& narrow = MakeList();
    // A single column has no other to scroll to, however wide it is, so no bar appears.
    narrow.AddItem(&MakeRow(150));
    EXPECT_TRUE(narrow.GetHorizontalRanger().IsHidden());
}

TEST_F(ListBoxTest, RowsAndCellsGetTheSizeOfTheList)
{
    auto& list = MakeList("int itemwidth 40\nint itemheight 25\n");
    auto& row = MakeRow(10, 10, 1);
    list.AddItem(&row);
    // Added after the row went into the list, so this cell keeps its height of 30 while the
    // earlier one was set to 25.
    row.AddChild(&MakeRow(10, 30));
    EXPECT_EQ(row.GetRect(), (RECT { 0, 0, 40, 25 }));
    EXPECT_EQ(row.GetChildAt(0)->GetHeight(), 25);
    EXPECT_EQ(row.GetChildAt(1)->GetHeight(), 30);

    // A cell that came late counts with the next row.
    list.AddItem(&MakeRow());
    // The next AddItem takes the late cell into account: rows are now 30 high, 100 / 30 gives 3
    // full rows, and the row with its two cells makes 3 columns.
    EXPECT_EQ(list.GetRowHeight(), 30);
    EXPECT_EQ(list.GetVisibleRows(), 3);
    EXPECT_EQ(list.GetColumnCount(), 3);
}

TEST_F(ListBoxTest, TenThousandRowsAreNothing)
{
    constexpr i32 k_Rows = 10000;
    const auto measure = [](const char* what, f64 most, const std::function<void()>& act) {
        const std::clock_t start = std::clock();
        act();
        const f64 seconds = static_cast<f64>(std::clock() - start) / CLOCKS_PER_SEC;
        EXPECT_LT(seconds, most) << what;
    };
    auto& list = MakeList();
    list.SetMultiSelect(true);
    std::vector<ozu_Static*> rows(k_Rows);
    // The rows are made before the clock starts, so only adding them is measured.
    std::ranges::generate(rows, [&] { return &MakeRow(); });
    measure("filling", 1, [&] {
        for (ozu_Static* row : rows)
            list.AddItem(row);
    });
    Select(list, { 5000, 9999 });
    const ozu_Control* chosen = list.GetItem(5000);

    measure("twenty steps of a dragged thumb, each with its frame", 1, [&] {
        for (i32 i = 1; i <= 20; ++i) {
            // The last step is 20 * 499 = 9980, which is the first row expected below. The pointer
            // moves by a pixel each time so that every step has input to handle.
            list.GetVerticalRanger().SetValue(0, i * 499);
            MoveTo({ 300 + i, 300 });
        }
    });
    EXPECT_EQ(GetShownRows(list), (Indices { 9980, 9981, 9982, 9983, 9984 }));

    measure("changing", 1, [&] {
        // Each round removes two rows and inserts one, all far above the chosen row, whose index
        // sinks from 5000 to 4900. The selection has to follow it there.
        for (i32 i = 0; i < 100; ++i) {
            list.RemoveItem(list.GetItem(i * 7)->GetId());
            list.InsertItem(&MakeRow(), i * 3);
            list.RemoveItem(list.GetItem(1)->GetId());
        }
    });
    EXPECT_EQ(list.GetSelectedItem(), chosen);
    measure("emptying", 1, [&] { list.Clear(true); });
}

// ---- the mouse --------------------------------------------------------------------------------------------------

TEST_F(ListBoxTest, APlayerChoosesRows)
{
    static constexpr POINT k_Beside = { 130, 40 };
    // The first row pressed decides what a drag does with several selected rows: an unchosen one
    // adds the rows passed, a chosen one lets them go. Rows between two points count too, so going
    // from 1 to 4 also takes 2 and 3. New rows join behind the old ones, the pressed row first: {
    // 0 } dragged from 3 up to 1 gives { 0, 3, 1, 2 }.
    const struct
    {
        const char* what;
        bool multiSelect, required;
        Indices before;
        std::vector<POINT> path; // pressed at the first point, released at the last
        Indices after;
    } k_Cases[] = {
        { "one row", false, false, { 2 }, { PointAtRow(4) }, { 4 } },
        { "the chosen one is let go", false, false, { 2 }, { PointAtRow(2) }, {} },
        { "unless one is needed", false, true, { 2 }, { PointAtRow(2) }, { 2 } },
        { "of several, one may go", true, true, { 2, 4 }, { PointAtRow(2) }, { 4 } },
        { "dragged to another one", false, false, { 2 }, { PointAtRow(0), PointAtRow(3) }, { 3 } },
        { "dragged over many", true, false, {}, { PointAtRow(1), PointAtRow(4) }, { 1, 2, 3, 4 } },
        { "dragged up", true, false, { 0 }, { PointAtRow(3), PointAtRow(1) }, { 0, 3, 1, 2 } },
        { "many are let go", true, false, { 1, 2, 3, 4 }, { PointAtRow(2), PointAtRow(4) }, { 1 } },
        { "but never all, if one is needed", true, true, { 1, 2 }, { PointAtRow(2), PointAtRow(1) }, { 1 } },
        { "released elsewhere", false, false, { 2 }, { PointAtRow(1), k_Beside }, { 1 } },
    };
    for (const auto& c : k_Cases) {
        auto& list = MakeList();
        Fill(list, 5);
        list.SetMultiSelect(c.multiSelect);
        Select(list, c.before);
        list.SetSelectionRequired(c.required);
        Listen(list);
        MoveTo(c.path.front());
        m_player.Press();
        for (const POINT& point : c.path)
            MoveTo(point);
        // During the press the selection is still the old one. The release makes the change and
        // reports it, once for the whole drag.
        EXPECT_EQ(ToVector(list.GetSelection()), c.before) << c.what;
        m_player.Release();
        Run(300); // no double click
        EXPECT_EQ(TakeSelections(), Selections { c.after }) << c.what;
        // All these lists lie in the same place, so one that stayed could get in the way of the
        // next case's mouse.
        delete &list;
    }
}

TEST_F(ListBoxTest, ADragThatLeavesTheListScrolls)
{
    auto& list = MakeList();
    list.SetMultiSelect(true);
    Fill(list, 20);
    Listen(list);
    const auto getLast = [&] { return GetShownRows(list).back(); };
    MoveTo(PointAtRow(3));
    m_player.Press();
    Run(10);
    // 40 pixels below the list. It scrolls one row at once, waits about half a second, and then
    // repeats quickly: three more rows within the next 140 ms.
    MoveTo({ 50, 150 });
    EXPECT_EQ(getLast(), 5);
    Run(490);
    EXPECT_EQ(getLast(), 5);
    Run(140);
    EXPECT_EQ(getLast(), 8);
    // Back inside the list the scrolling stops, although the button is still down.
    MoveTo(PointAtRow(4));
    Run(600);
    EXPECT_EQ(getLast(), 8);

    // Up again, and let go outside.
    MoveTo({ 50, 5 });
    EXPECT_EQ(getLast(), 7);
    Run(3000);
    EXPECT_EQ(getLast(), 4);
    m_player.Release();
    Run(20);
    // Rows 3 to 8 were reached on the way down and 2, 1, 0 on the way up. Passing a row a second
    // time does not let it go.
    EXPECT_EQ(TakeSelections(), (Selections { { 3, 4, 5, 6, 7, 8, 2, 1, 0 } }));

    // A list that is taken off the screen under the pointer does not go on by itself.
    MoveTo(PointAtRow(3));
    m_player.Press();
    Run(10);
    MoveTo({ 50, 150 });
    list.HideTree();
    m_player.Release();
    Run(20);
    list.ShowTree();
    Run(1000);
    // The one row comes from the move before the list was hidden. The release came while it was
    // out of sight, so the drag ended without a choice and scrolls no further.
    EXPECT_EQ(getLast(), 5);
    EXPECT_TRUE(TakeSelections().empty());
}

TEST_F(ListBoxTest, TheWheelScrollsWhatIsUnderThePointer)
{
    auto& list = MakeList();
    Fill(list, 20);
    MoveTo(k_Away);
    m_player.TurnWheel(-2); // elsewhere
    Run(20);
    // The cases build on each other in the same list. One notch is three rows: 0, 3, then 9 after
    // two notches over the bar, then back to 6. Twenty rows with five in view stop at 15, however
    // far the wheel turns.
    const struct
    {
        const char* what;
        POINT at;
        i32 notches, first;
    } k_Cases[] = {
        { "the rows", PointAtRow(2), 0, 0 },
        { "towards the player", PointAtRow(2), -1, 3 },
        { "the scroll bar", { 115, 50 }, -2, 9 },
        { "away again", PointAtRow(0), 1, 6 },
        { "beside it", { 300, 50 }, -1, 6 },
        { "down to the end", PointAtRow(0), -100, 15 },
    };
    for (const auto& c : k_Cases) {
        MoveTo(c.at);
        Run(600); // the control under the pointer has shown its tip
        m_player.TurnWheel(c.notches);
        Run(20);
        EXPECT_EQ(list.GetFirstRow(), c.first) << c.what;
    }

    // This window covers the whole list. A wheel that still reached it would scroll back to 12.
    OpenWindow({ 0, 0, 640, 480 }, 4);
    MoveTo(PointAtRow(1));
    m_player.TurnWheel(1);
    Run(20);
    EXPECT_EQ(list.GetFirstRow(), 15) << "under another window";
}

TEST_F(ListBoxTest, ADoubleClickNamesItsRow)
{
    auto& list = MakeList();
    Listen(list);
    DoubleClick(50, 30);
    // Even an empty list reports, with no selection and -1 as the row. The second click does not
    // report another selection, only the double click.
    EXPECT_EQ(TakeSelections(), (Selections { {}, { -100, -1 } }));
    Run(300);
    Fill(list, 3);
    // The three rows end at y = 70. A press further down, but still in the list, counts for the
    // last row.
    DoubleClick(50, 100); // below the last row
    EXPECT_EQ(TakeSelections(), (Selections { { 2 }, { -100, 2 } }));
}

TEST_F(ListBoxTest, RowsMayLeaveDuringAPress)
{
    auto& list = MakeList();
    list.SetMultiSelect(true);
    Fill(list, 5);
    Select(list, { 0 });
    Listen(list);
    MoveTo(PointAtRow(4));
    m_player.Press();
    Run(10);
    // After the first removal the pressed row has moved from 4 to 3, so the same call twice takes
    // away its neighbour and then the pressed row itself.
    list.RemoveItem(list.GetItem(3)->GetId());
    list.RemoveItem(list.GetItem(3)->GetId());
    m_player.Release();
    Run(300);
    EXPECT_EQ(TakeSelections(), (Selections { { 0 } }));

    MoveTo(PointAtRow(2));
    m_player.Press();
    Run(10);
    // The row that began the press goes first, then all the others. The release must cope with an
    // empty list and still gives one report, with nothing selected.
    list.RemoveItem(list.GetItem(2)->GetId());
    MoveTo(PointAtRow(0));
    MoveTo(PointAtRow(1));
    list.Clear(false);
    MoveTo(PointAtRow(0));
    m_player.Release();
    Run(20);
    EXPECT_EQ(TakeSelections(), (Selections { {} }));

    // An action may take the whole list away.
    Fill(list, 1);
    // The list is destroyed inside its own callback, so its code must not touch the object after
    // such a call. The check then uses only the address.
    list.SetCallback([&](ozu_Control*, i32, std::intptr_t) { delete &list; }, nullptr);
    Run(300);
    Click(50, 20);
    EXPECT_FALSE(IsLive(&list));
}

// ---- rows on the pointer ----------------------------------------------------------------------------------------

TEST_F(ListBoxTest, ARowCanBeDraggedElsewhere)
{
    auto& list = MakeList();
    auto& other = MakeList("int xpix 300\n");
    list.SetPopupEnabled(true);
    Fill(list, 4);
    Fill(other, 1);
    Listen(list);
    ozu_Control* row = list.GetItem(1);
    const auto drag = [&](POINT to) {
        Run(300);
        const i32 index = static_cast<i32>(GetShownRows(list).size());
        // The row starts at index 1 and comes back at the end after a drop, so it is looked for at
        // 1 or else in the last shown place, 4 - 1 = 3.
        MoveTo(PointAtRow(row == list.GetItem(1) ? 1 : index - 1));
        m_player.Press();
        Run(20);
        EXPECT_NE(g_pDragPopup, nullptr);
        // An EXPECT does not stop the function, so this keeps a missing popup from being followed.
        if (g_pDragPopup == nullptr)
            return;
        EXPECT_EQ(g_pDragPopup->GetDragged(), row);
        const POINT start { g_pDragPopup->GetX(), g_pDragPopup->GetY() };
        MoveTo({ 200, 200 });
        EXPECT_EQ(g_pDragPopup->GetX() - start.x, 150);
        // While it is on the pointer the row does not belong to the list. The popup moves along:
        // from x = 50 to 200 it goes 150 to the right.
        EXPECT_EQ(list.GetRowCount(), 3);
        MoveTo(to);
        m_player.Release();
        Run(30);
        EXPECT_EQ(g_pDragPopup, nullptr);
        EXPECT_EQ(m_ui.GetChildCount(), 1u);
    };
    // A row dropped on its own list goes to the end, not to the place under the pointer. One that
    // nobody takes returns to the end as well.
    drag(PointAtRow(0));
    EXPECT_EQ(list.GetItem(3), row);
    drag({ 250, 250 }); // nobody takes it there
    EXPECT_EQ(list.GetItem(3), row);
    drag({ 350, 50 });
    EXPECT_EQ(list.GetRowCount(), 3);
    // The other list had one row, so the new one lands behind it at index 1.
    EXPECT_EQ(other.GetItem(1), row);

    // A click leaves it where it is, and a list that goes away takes its own popup along.
    Run(300);
    row = list.GetItem(0);
    MoveTo(PointAtRow(0));
    m_player.Press();
    Run(20);
    // The popup belongs to the list that the row came from, so deleting another list leaves it
    // alone.
    delete &other;
    EXPECT_NE(g_pDragPopup, nullptr);
    m_player.Release();
    Run(300);
    EXPECT_EQ(list.GetItem(0), row);
    m_player.Press();
    Run(20);
    delete &list;
    EXPECT_EQ(g_pDragPopup, nullptr);
    m_player.Release();
    Run(20);
    EXPECT_EQ(m_ui.GetChildCount(), 1u);
}

// ---- drawing ----------------------------------------------------------------------------------------------------

TEST_F(ListBoxTest, SelectedRowsAreMarked)
{
    WritePicture("mark.tga", 100, 20, 0xFF800000);
    // Larger than the list by the two offsets, 4 and 6. The picture therefore begins at (10 - 4,
    // 10 - 6) = (6, 4), the first point checked.
    WritePicture("frame.tga", 104, 106, 0xFF404040);
    auto& list = MakeList(
        "string selectimage \"mark.tga\"\nstring image0 \"frame.tga\"\nint itemoffsetx 4\nint itemoffsety 6\n");
    Fill(list, 4);
    list.SelectItem(2);
    Run(20);
    EXPECT_EQ(ColorAt(6, 4), 0x404040u);
    EXPECT_EQ(ColorAt(50, 20), 0x404040u);
    EXPECT_EQ(ColorAt(50, 60), 0x800000u);

    // The mark shows through a row that changes.
    list.GetItem(2)->SetText("Row");
    Run(20);
    // A corner of row 2. Changing the text redraws the row, and that must neither wipe out the
    // mark nor cover it.
    EXPECT_EQ(ColorAt(12, 52), 0x800000u);

    auto& framed = MakeList("int xpix 200\nstring image0 \"frame.tga\"\n");
    Fill(framed, 4);
    framed.SelectItem(2);
    Run(20);
    // This list has no mark picture, so the selected row gets a dark edge instead. Its top line is
    // at y = 50, while the middle keeps the colour of the frame.
    const u32 edge = ColorAt(250, 50);
    EXPECT_LT(edge, 0x404040u);
    EXPECT_EQ(ColorAt(250, 60), 0x404040u);
    framed.GetItem(2)->SetText("Row");
    Run(20);
    // Redrawing the row must not put the edge on top of itself and make it darker.
    EXPECT_EQ(ColorAt(250, 50), edge);
}

// Names and chat come from other players.
TEST_F(ListBoxTest, NoTextLeavesItsColumnOrTheList)
{
    auto& list = MakeList("header {\nswitch0 {\nint widthpix 60\n}\nswitch1 {\nint widthpix 40\n}\n}\n");
    auto& row = MakeRow(60, 50, 1);
    row.SetText("MMMMMMMMMMMMMMMMMMMM");
    row.SetFontSize(128);
    list.AddItem(&row);
    list.AddItem(&MakeRow(60, 50));
    Run(20);
    m_window.Invalidate(nullptr);
    Run(20);
    // Starts inside out, with left and top at their largest and right and bottom at zero, so the
    // first lit pixel sets all four sides.
    RECT ink { 640, 480, 0, 0 };
    for (i32 y = 0; y < 480; ++y) {
        for (i32 x = 0; x < 640; ++x) {
            if (ColorAt(x, y) != 0)
                ink = { std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x), std::max(ink.bottom, y) };
        }
    }
    EXPECT_GT(ink.bottom, 60) << "large letters may reach over the next row";
    // The limits are the bottom of the list, 10 + 100, and the right edge of the first column, 10
    // + 60. The text is far too long and large for both.
    EXPECT_LT(ink.bottom, 110);
    EXPECT_LT(ink.right, 70);
}

// Columns and scroll bars lie outside the list, and smooth text gets bolder when it is drawn over itself.
TEST_F(ListBoxTest, AListThatIsDrawnAgainLooksTheSame)
{
    auto& list = MakeList(
        "int ypix 50\nheader {\nswitch0 {\nint widthpix 100\nint heightpix 20\nstring text \"Name\"\n}\n}\n");
    // Eight rows are more than the five that fit, so the scroll bar is in the picture too.
    Fill(list, 8);
    // The area reaches beyond the list on every side: the header lies above it from y = 30 and the
    // bar to its right up to x = 120.
    const auto look = [&] {
        Run(20);
        std::vector<u32> pixels;
        for (i32 y = 20; y < 170; ++y) {
            for (i32 x = 0; x < 130; ++x)
                pixels.push_back(ColorAt(x, y));
        }
        return pixels;
    };
    const std::vector<u32> before = look();
    list.SetDirty(dirty::k_Redraw);
    EXPECT_EQ(look(), before);
}
