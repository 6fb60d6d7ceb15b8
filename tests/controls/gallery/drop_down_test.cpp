/*
 * Plays the "choices" screen of the gallery as a person would, through drop-downs whose lists
 * cover other controls, and reads the outcome from the status line.
 */
#include "controls/gallery/gallery.h"

#include "controls/drop_down.h"

TEST_F(GalleryTest, DropDownListsAnswerAPerson)
{
    Open("choices");
    auto& size = Find<ozu_DropDown>("options.size");
    // Counts the rows in view from 0, each 20 high and starting just below the face.
    const auto clickOnRow = [&](i32 row) {
        const POINT face = PointAt("options.size");
        Click(face.x, face.y + 20 * (row + 1));
    };

    ClickOn("others.device.button");
    ClickOn("options.size"); // closes the other one
    EXPECT_FALSE(Find<ozu_DropDown>("others.device").IsPopupOpen());
    clickOnRow(2);
    EXPECT_EQ(GetStatus(), "A size was chosen") << "not the button under the list";
    EXPECT_EQ(size.GetShownIndex(), 2);

    // Down to the last row, by the scroll bar.
    ClickOn("options.size");
    const POINT down = PointAt("options.size.window.listbox.rangery.incy");
    Click(down.x, down.y);
    Click(down.x, down.y);
    m_player.MoveTo({ PointAt("options.size").x, down.y });
    Run(20);
    Save("drop_down");
    // Two steps of the scroll bar moved the list by two rows, so the fifth in view is row 6.
    clickOnRow(4);
    EXPECT_EQ(size.GetShownIndex(), 6);

    ClickOn("others.single");
    EXPECT_FALSE(Find<ozu_DropDown>("others.single").IsPopupOpen());
    ClickOn("options.apply");
    EXPECT_EQ(GetStatus(), "Apply was chosen");
}
