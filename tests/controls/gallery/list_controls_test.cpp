/*
 * Plays a person's clicks, wheel turns and drags on the "lists" window and checks what the status
 * line, the scrolled rows and the orders text make of them. The steps build on each other, as each
 * one starts from the rows, selection and scroll position that the last one left.
 */
#include "controls/gallery/gallery.h"

#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/text_box.h"

TEST_F(GalleryTest, ListsAndTextsAnswerAPerson)
{
    Open("lists");
    ClickOn("crew.pilots.pilot1");
    EXPECT_EQ(GetStatus(), "Pilots are Marsh");
    ClickOn("crew.pilots.rangery.incy");
    ClickOn("crew.pilots.rangery.incy");
    EXPECT_TRUE(Find("crew.pilots.pilot1").IsHidden());
    ClickOn("crew.pilots.pilot4.rank");
    EXPECT_EQ(GetStatus(), "Pilots are Tanaka");
    ClickOn("crew.pilots.header.switch2");
    m_player.MoveTo(PointAt("crew.pilots"));
    m_player.TurnWheel(1);
    Run(20);
    EXPECT_FALSE(Find("crew.pilots.pilot1").IsHidden());
    m_player.TurnWheel(-1);
    Run(20);

    Find<ozu_ListBox>("arms.weapons").SetMultiSelect(true);
    ClickOn("arms.weapons.weapon5");
    Run(250); // two quick presses are a double click, wherever in the list
    // The drag adds three rows to the one already selected, so the status names four.
    Drag(PointAt("arms.weapons.weapon1"), PointAt("arms.weapons.weapon3"));
    EXPECT_EQ(GetStatus(), "Weapons are Mortar Rocket pack Hand grenades Field gun");
    Run(250);
    // With multiple selection a click on a selected row takes out that row alone.
    ClickOn("arms.weapons.weapon2");
    EXPECT_EQ(GetStatus(), "Weapons are Mortar Rocket pack Field gun");

    auto& text = Find<ozu_TextBox>("orders.text");
    text.AppendText("<P:14><T:arialbd.ttf>Hold the ridge\n</P></T>Your squad takes the ridge north of the dam before "
                    "dawn and holds it until the supply column has passed. Expect light vehicles from the east; their "
                    "heavy machines cannot climb the slope.");
    text.AddText("Marsh: in position.", 0x8DD658, 0, 0);
    text.AddText("Okoro: two contacts, moving fast.", 0x3DA3E8, 0, 0);
    text.AppendText("Okoro: they have seen us.");
    Run(20);
    const ozu_Ranger& ranger = text.GetVerticalRanger();
    // Text that comes in leaves the box scrolled to its end. The drag below then takes the thumb
    // back to the top, where the value is 0.
    EXPECT_EQ(ranger.GetValue().y, ranger.GetMaxValue().y);
    Save("list_controls_end");
    Drag(PointAt("orders.text.rangery.thumb"), PointAt("orders.text.rangery.decy"));
    EXPECT_EQ(ranger.GetValue().y, 0);
    Save("list_controls");
}
