// Rows below each other, in one or more columns, with column switches above them and scroll bars that show when there
// is something to scroll. Rows and their cells belong to whoever adds them.
//
// A row is any control, and the first column itself; its children are the cells of the other columns. Its index is its
// place in the list.
#pragma once

#include "controls/header.h"

#include <memory>
#include <vector>

class ozu_PopupWindow;
class ozu_Ranger;
class ozu_Static;

// The row that hangs on the pointer, or null.
extern ozu_PopupWindow* g_pDragPopup;

class ozu_ListBox : public ozu_Control, public ozu_HeaderOwner
{
public:
    using Indices = ozu_List<i32>;

    static constexpr i32 k_Chosen = 1;        // by the player or the program; data is the selection (Indices*)
    static constexpr i32 k_DoubleClicked = 2; // data is the row's index

    ozu_ListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_ListBox(
        i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_ListBox() override;

    bool IsComposite() const override { return true; }

    // ---- rows. k_Missing: there is no such row or place.
    virtual i32 AddItem(ozu_Control* row);
    virtual i32 InsertItem(ozu_Control* row, i32 index);
    virtual void RemoveItem(i32 id); // by the row's own id
    void Clear(bool deleteRows);
    i32 MoveItem(i32 a, i32 b); // the two change places; rearrange when all have moved
    ozu_Control* GetItem(i32 index) const;
    bool ContainsItem(const ozu_Region* control) const;       // a row or a cell
    ozu_Static& GetItemContainer() const { return *m_items; } // its children are the rows

    // ---- selection: indices in the order in which the rows were chosen
    i32 SelectItem(i32 index); // reports, even when nothing changes
    i32 SelectItemControl(const ozu_Control* row);
    void DeselectItem(i32 index);
    i32 DeselectItemControl(const ozu_Control* row);
    const Indices& GetSelection() const { return m_selection; }
    i32 GetSelectedIndex() const; // of the first one, or -1
    ozu_Control* GetSelectedItem() const;
    void GetSelectionChanges(Indices* added, Indices* removed) const; // since the last report
    bool SetMultiSelect(bool on);                                     // returns the old value, like the next one
    bool SetSelectionRequired(bool on);                               // as long as there are rows, one is selected
    void SetPopupEnabled(bool on) { m_popupsEnabled = on; }           // the player may drag rows into other lists

    // ---- sizes; what has changed about the rows counts after RecalcMetrics
    i32 GetRowCount() const { return m_rowCount; }
    i32 GetColumnCount() const { return m_columnCount; }
    i32 GetRowHeight() const { return m_rowHeight; }
    i32 GetVisibleRows() const { return m_visibleRows; }
    i32 GetFirstRow() const; // the topmost one on view
    void RecalcMetrics();

    ozu_Header& GetHeader() const { return *m_header; }
    ozu_Ranger& GetVerticalRanger() const { return *m_rangerY; }   // its y value is the first row
    ozu_Ranger& GetHorizontalRanger() const { return *m_rangerX; } // its x value is the first column
    i32 GetRangerThickness() const { return m_rangerThickness; }

    // For lists that put their rows in order. They keep what they ordered by in m_sortColumn and m_sortDirection, and
    // get it back here after every change of the rows.
    void OnHeaderClick(i32 column, i32 direction) override;

    void Resize(i32 width, i32 height) override;
    void ShowTree() override;
    void ResetMouseState() override;
    void Tick() override;
    void DrawTree(const PaintRequest& paint) override;
    void DrawOver(const PaintRequest& paint) override;
    void Draw(const PaintRequest& paint) override;

    void BeginInput(const ozu_MouseEvent& event) override;
    void OnInput(const ozu_MouseEvent& event) override; // the wheel; scrolls while a drag has left the list
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDragInside(const ozu_MouseEvent& event) override;
    void OnLeftDragOutside(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;
    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;

protected:
    enum class DragMode { None, Selecting, Deselecting };

    // For lists with a header of another kind. A null block: one without columns.
    using HeaderMaker = ozu_Header* (*)(i32* result, const char* block);
    ozu_ListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action,
        HeaderMaker makeHeader);

    // Makes m_pending the selection and reports. Data 0 stands for the selection with k_Chosen.
    virtual void OnItemEvent(i32 event, std::intptr_t data);

    virtual void ArrangeRows();   // shows the rows and cells that are on view in their places, hides the others
    virtual void ArrangeHeader(); // the same for the column switches
    virtual void UpdateRangers(); // their places, their ranges, and whether they are needed

    // y is measured from the list's top edge.
    i32 GetRowAt(i32 y) const;      // -1: no row there
    i32 GetNearestRow(i32 y) const; // the first or last one on view for what lies beside them; -1 in an empty list

    // What a mouse button does once it is known that nothing covers the list. reported is the event that the action
    // gets.
    void Release(i32 reported);
    void ReleaseOutside(i32 reported);
    void StartRowDrag(i32 row, const ozu_MouseEvent& event); // where popups are enabled
    void Choose(i32 row);                                    // marks it until the release, or lets it go

    // The mouse edits m_pending, which is what the player sees marked; OnItemEvent makes it the selection.
    Indices m_selection;
    Indices m_pending;
    Indices m_reported; // the selection after the last report
    bool m_multiSelect = false;
    bool m_selectionRequired = false;
    bool m_popupsEnabled = false;
    bool m_marksSelection = true; // false: the rows show themselves that they are selected
    DragMode m_dragMode = DragMode::None;
    i32 m_anchorRow = -1;                  // under the pointer at the last press or step of a drag
    bool m_autoScroll = false;             // a drag has left the list
    i32 m_itemWidth = 0, m_itemHeight = 0; // given to every row and its cells, unless 0
    i32 m_sortColumn = -1;                 // -1: as they were added
    i32 m_sortDirection = 1;

private:
    i32 InitFromLdl(const char* block);
    i32 CreateChildren(const char* block, HeaderMaker makeHeader);
    std::unique_ptr<ozu_Ranger> CreateRanger(const char* block, const char* name, bool vertical);

    ozu_List<ozu_Region*>::Position GetRowPosition(i32 index) const;
    i32 FindRow(const ozu_Control* row) const;
    bool Admit(ozu_Control* row);
    void ForgetRow(i32 index);
    void OnRowsChanged(bool appended);
    void ReportSelection();

    void MeasureRow(const ozu_Region& row);
    void MeasureLastRows();
    void MeasureView();
    i32 GetColumnWidth(i32 column) const;
    i32 GetVisibleColumns(i32 first) const;
    i32 GetMaxFirstColumn() const;

    void Arrange();
    void ArrangeCells(ozu_Region& row);
    void ShowRanger(ozu_Ranger& ranger, bool on);
    RECT GetPictureRect() const override;
    void MarkSelection(const PaintRequest& paint);

    void DragSelectTo(i32 y);
    void SetScrollDirection(const ozu_MouseEvent& event);
    void ScrollStep();
    void DropPress();
    bool TakeDraggedRow();
    void EndRowDrag();
    ozu_PopupWindow* CreatePopupWindow(ozu_Control* row); // shows the row and follows the pointer

    std::unique_ptr<ozu_Static> m_items;
    std::unique_ptr<ozu_Header> m_header;
    std::unique_ptr<ozu_Ranger> m_rangerY, m_rangerX;
    ozu_Image* m_selectImage = nullptr; // one use of the image cache

    POINT m_headerOffset, m_rangerYOffset, m_rangerXOffset;
    POINT m_itemOffset;              // how far the list's own picture reaches beyond the rows, to the left and up
    std::vector<i32> m_columnWidths; // of the column switches
    i32 m_rangerThickness = 10;
    bool m_alwaysRanger = false; // the vertical one shows even when all rows fit

    i32 m_rowCount = 0, m_columnCount = 0;
    i32 m_cellWidth = 0, m_rowHeight = 0; // of the largest row or cell
    i32 m_visibleColumns = 0, m_visibleRows = 0;

    std::vector<ozu_Region*> m_rowsOnView; // all others are hidden; some may be gone
    bool m_updatingRangers = false;        // whoever does it arranges the list afterwards
    bool m_clearing = false;               // and arranges it after the last row

    i32 m_scrollX = 0, m_scrollY = 0; // -1, 0 or 1 while a drag has left the list
};
