// The pick list of a small pop-up window. It sizes itself and its window to its rows and shows two arrows when they do
// not all fit. Whoever handles a pick calls DeselectIndex.
#pragma once

#include "ui/control.h"

#include <memory>

class ldl_DataBlock;
class ListItemBase;
class ozu_Button;
class ozu_Static;

class PopupList : public ozu_Control
{
public:
    static constexpr i32 k_Picked = 1; // data is the row's index

    PopupList(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~PopupList() override;

    bool IsComposite() const override { return true; }

    // ---- rows; whoever removes one deletes it
    i32 GetItemCount() const;
    ListItemBase* GetItemAt(i32 index) const; // null: no such row
    virtual i32 AddItem(ListItemBase* row);
    virtual i32 InsertItem(ListItemBase* row, i32 index);
    virtual void RemoveItem(i32 id);

    // ---- the pick
    i32 GetSelectedIndex() const { return m_nSelected; } // -1: none
    ListItemBase* GetSelectedItem() const { return GetItemAt(m_nSelected); }
    void DeselectIndex(i32 index);

    void Resize(i32 width, i32 height) override;
    void ShowTree() override;
    void OnInput(const ozu_MouseEvent& event) override; // the wheel scrolls
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

protected:
    bool HasPointer() const override;
    virtual void ReportSelection(i32 event, i32 index); // index 0 with k_Picked: the current selection
    virtual i32 PlaceArrows();
    virtual i32 PlaceItems();

private:
    i32 Init(const char* name);
    void ReadHeight(const ldl_DataBlock& block);
    i32 MakeArrow(std::unique_ptr<ozu_Button>* arrow, const std::string& block, i32 step);
    void Scroll(i32 step);
    void FitItem(ListItemBase* row);
    void UpdateSize();
    void Arrange();
    i32 GetArrowHeight(const std::unique_ptr<ozu_Button>& arrow) const;

    std::unique_ptr<ozu_Static> m_pPane; // its children are the rows
    std::unique_ptr<ozu_Button> m_pUpArrow, m_pDownArrow;
    i32 m_nItemWidth = 0, m_nItemHeight = 0; // of the widest and the tallest row so far
    i32 m_nVisibleItems = 0;                 // while scrolling
    i32 m_nListHeight = 0;                   // of the rows in view
    i32 m_nTotalHeight = 0;                  // with the arrows
    i32 m_nFirstVisible = 0;
    i32 m_nSelected = -1;
    i32 m_nPrevSelected = -1; // the row that shows itself selected
    bool m_bScrolling = false;
    i32 m_nInflateX = 0, m_nInflateY = 0; // the margin around it all
    i32 m_nDispMaxHeight = -1;            // negative: the screen's
};
