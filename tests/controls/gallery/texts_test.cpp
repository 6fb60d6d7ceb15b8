/*
 * Types into the fields of the "writing" window, replaces a word by a double click, and scrolls
 * the briefing by wheel and by a held arrow button.
 */
#include "controls/gallery/gallery.h"

#include "controls/hyper_text_box.h"
#include "controls/ranger.h"
#include "controls/text_field.h"

TEST_F(GalleryTest, TextsAreWrittenAndRead)
{
    Open("writing");
    ClickOn("pilot.name");
    Type("Kestrel");
    TapKey("Enter");
    EXPECT_EQ(GetStatus(), "Callsign was entered");
    ClickOn("pilot.password");
    Type("open sesame");

    // The old machines become new ones.
    const POINT notes = PointAt("pilot.notes");
    DoubleClick(notes.x - 70, notes.y);
    // The typed blank replaces the one behind the old word, which the double click selected too.
    Type("new ");
    EXPECT_STREQ(Find("pilot.notes").GetText(), "Short sight. Prefers the new machines.");
    m_player.PressKey("Left Shift");
    TapKey("End");
    m_player.ReleaseKey("Left Shift");
    Save("texts_selected");

    auto& order = Find<ozu_HyperTextBox>("briefing.order");
    m_player.MoveTo(PointAt("briefing.order"));
    m_player.TurnWheel(-1);
    Run(20);
    // One notch of the wheel is worth three steps of the arrow button.
    EXPECT_EQ(order.GetRanger().GetValue().y, 3 * order.GetRanger().GetIncValue().y);
    m_player.TurnWheel(1);
    Run(20);
    m_player.MoveTo(PointAt("briefing.order.rangery.incy"));
    Run(20);
    m_player.Press();
    Run(600);
    Save("texts");
    m_player.Release();
    EXPECT_GT(order.GetRanger().GetValue().y, 30);
}
