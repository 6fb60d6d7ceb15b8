// A text to read, broken into rows that fit, which scrolls. It stays at the end while more text comes, unless the
// player has scrolled away from there, and keeps the last 200 rows.
//
// Tags where a row begins (media/text/text_tags.h) change how it and the next ones look: bold, italic, points and
// typeface. All others are left out. The text may come from other players.
#pragma once

#include "controls/list_box.h"

#include <array>

class ozu_TextBox : public ozu_ListBox
{
public:
    static constexpr u32 k_MostRows = 200;
    static constexpr u32 k_SameColour = 0xFF000000; // as the row before

    ozu_TextBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_TextBox() override;

    // On a new row. An empty text makes an empty row.
    virtual i32 AddText(const char* text, u32 colour, i32 bold, i32 italic);
    void SetTagged(bool on) { m_isTagged = on; } // false: in what is added from now on, '<' is a letter like others

    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;
    i32 AppendText(const char* text) override;
    void SetFontName(const char* name) override;
    void SetFontSize(u32 points) override;

    void Draw(const PaintRequest& paint) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override; // no row can be chosen

private:
    i32 CreateRows();
    i32 GetTextRowWidth() const;
    i32 GetTextRowHeight();
    void FitRows();
    void StoreText(std::string_view text);

    void LayOutAgain();
    void LayOut(std::string_view text, bool again);
    void AddRow(std::string_view* text, const Style& style);
    std::size_t Measure(ozu_Static& row, std::string_view text);
    RECT GetPictureRect() const override { return GetRect(); }

    std::array<std::unique_ptr<ozu_Static>, k_MostRows> m_rows; // a ring; those with text are in the list
    u32 m_used = 0;
    u32 m_next = 0;

    // Of the last text that was added. Laid out again, all of it looks like that.
    u32 m_colour = k_SameColour;
    bool m_bold = false, m_italic = false;
    bool m_isTagged = true;
};
