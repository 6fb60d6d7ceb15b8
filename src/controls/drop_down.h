// One row of a list, with a button beside it. A press on either opens the list below, in a window of its own; the row
// that is chosen there shows from then on, and the action hears k_Chosen. Rows are added here and otherwise
// handled in the list box, which always has one selected.
#pragma once

#include "ui/control.h"

#include <memory>

class ozu_Button;
class ozu_ListBox;
class ozu_Static;

class ozu_DropDown : public ozu_Control
{
public:
    static constexpr i32 k_Chosen = 1; // by the player, or by the program in the list box

    ozu_DropDown(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_DropDown() override;

    bool IsComposite() const override { return true; }
    void AddItem(ozu_Control* row);
    ozu_ListBox& GetListBox() const { return *m_listBox; }
    i32 GetShownIndex() const { return m_shownIndex; } // -1: none; it may be a row that has left the list
    i32 SetShownIndex(i32 index);                      // shows it, and no more; returns the previous one

    bool IsPopupOpen() const;
    void ShowPopup(bool show); // opens nothing when there is nothing to choose
    void TogglePopup();
    static bool CloseOpenOne(); // wherever it is; false: none is open

    void Tick() override;
    void Resize(i32 width, i32 height) override;
    void ResetMouseState() override;
    void Draw(const PaintRequest& paint) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftDownOutside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

protected:
    virtual void ArrangeButton();
    void PositionPopup(); // below the control
    void RaisePopup();
    void TakeListSelection(); // the player has chosen, or the program has

    std::unique_ptr<ozu_Button> m_button;
    std::unique_ptr<ozu_Window> m_popup; // open while the UI root has it
    std::unique_ptr<ozu_ListBox> m_listBox;
    std::unique_ptr<ozu_Static> m_staticPane; // shows while no row does; null when the layout has none

private:
    i32 InitFromLdl(const char* block);
    i32 CreateChildren(const char* block);
    i32 CreatePopup(const char* block);
    bool IsOnButton(const ozu_MouseEvent& event) const;
    bool IsOnRows(const ozu_MouseEvent& event) const;
    void DrawShownRow(const PaintRequest& paint);

    i32 m_buttonSize = 10;
    i32 m_popupHeight = 0;
    bool m_alwaysPopup = false; // also with less than two rows
    i32 m_shownIndex = -1;
    const ozu_Region* m_drawnRow = nullptr; // only to compare: it may be gone
    bool m_choosing = false;                // the press began on a row, not on the list's scroll bar
};
