/*
 * Drags, clicks and holds the sliders and scroll bars of the "values" window and reads the values
 * they report from the status line.
 */
#include "controls/gallery/gallery.h"

#include "controls/progress_bar.h"
#include "controls/ranger.h"

TEST_F(GalleryTest, SlidersAndScrollBarsAnswerAPerson)
{
    Open("values");
    // Kept from before the drag, because the right click below needs the place where the thumb was
    // at first.
    const POINT volume = PointAt("sliders.volume.thumb");
    Drag(volume, { 0, 400 });
    EXPECT_EQ(GetStatus(), "Volume is at 0");
    // A left click beside the thumb moves by a page, here from 0 to 10, while the right click goes
    // straight to 70.
    ClickOn("sliders.volume");
    EXPECT_EQ(GetStatus(), "Volume is at 10");
    Click(volume.x, volume.y, plat::Player::Right);
    EXPECT_EQ(GetStatus(), "Volume is at 70");

    Drag(PointAt("sliders.detail.thumb"), PointAt("sliders.high"));
    EXPECT_EQ(GetStatus(), "Detail is at 2");

    ClickOn("scrolling.rows.incy");
    EXPECT_EQ(GetStatus(), "Row is at 1");
    ClickOn("scrolling.rows");
    EXPECT_EQ(GetStatus(), "Row is at 11");
    ClickOn("scrolling.columns.incx");
    ClickOn("scrolling.columns.incx");
    EXPECT_EQ(GetStatus(), "Column is at 2");

    const POINT aim = PointAt("scrolling.aim.thumb");
    Drag(aim, { aim.x + 22, aim.y - 12 });
    EXPECT_EQ(Find<ozu_Ranger>("scrolling.aim").GetValue(), (POINT { 75, 25 }));

    const POINT lives = PointAt("scrolling.lives.incx");
    m_player.MoveTo(lives);
    Run(20);
    m_player.Press();
    // The button stays down, so one press keeps counting.
    Run(600);
    Save("range_controls");
    Run(1000);
    EXPECT_EQ(GetStatus(), "Lives is at 9");
    m_player.Release();
    Run(20);
}
