// A page with a list of what the player keeps on this machine. He adds to it, changes and deletes, and goes on with
// one.
#pragma once

#include "controls/static.h"
#include "multiplayer/dialog_box_window.h"
#include "multiplayer/lists/net_lists.h"
#include "shell/controls/color_text_button.h"

template <class List> class RecordSelectWindow : public NetWindow
{
public:
    using Record = typename List::Record;

    List& GetList() const { return *m_list; }
    void AddRecord(Record& record) // a new one, with which he goes on at once
    {
        m_list->AddOrUpdate(record);
        m_list->SelectRecord(record.GetKeyData());
        Action_okbutton();
    }
    void KeepRecord(const Record& record) // what has changed of one that is listed, on whatever page
    {
        if (!m_list->HasRow(record.GetKeyData()))
            return;
        m_list->StoreWithKey(record);
        m_list->Save();
    }

    void Tick() override // only what is of use now can be pressed
    {
        const Record* record = m_list->GetSelectedRecord();
        m_edit->Enable(record != nullptr, true);
        m_delete->Enable(record != nullptr, true);
        m_ok->Enable(record != nullptr && CanGoOnWith(*record), true);
    }
    void SetParent(ozu_Region* parent) override // without any he starts with a new one
    {
        NetWindow::SetParent(parent);
        if (parent == nullptr)
            m_list->Save();
        else if (m_list->IsEmpty())
            Edit(nullptr);
    }

protected:
    RecordSelectWindow(i32* result, const char* block, const char* list, const char* deleteDialog, Act leave)
        : NetWindow(result, block)
    {
        Add<ozu_Static>(result, "titlestatictext");
        m_list = Add<List>(result, list);
        Add<ColorTextButton>(result, "cancelbutton", OnClick(std::move(leave)));
        Add<ColorTextButton>(result, "newbutton", OnClick([this] { Action_newbutton(); }));
        m_edit = Add<ColorTextButton>(result, "editbutton", OnClick([this] { Action_editbutton(); }));
        m_delete = Add<ColorTextButton>(result, "deletebutton", OnClick([this] { ShowDialog(m_deleteDialog); }));
        m_ok = Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
        if (*result != result::k_Ok)
            return;

        m_deleteDialog = MakeDialog(deleteDialog, { [this] { Delete(); }, [this] { CloseDialog(m_deleteDialog); } });
        m_list->SetSelectionRequired(true);
        OnRows(
            *m_list, [] {}, [this] { Action_okbutton(); });
    }

    virtual void Edit(Record* record) = 0; // null: a new one
    virtual bool CanGoOnWith(const Record&) const { return true; }
    virtual void GoOnWith(const Record& record) = 0;

private:
    void Action_newbutton()
    {
        m_list->DeselectItem(m_list->GetSelectedIndex());
        Edit(nullptr);
    }
    void Action_editbutton()
    {
        if (Record* record = m_list->GetSelectedRecord())
            Edit(record);
    }
    void Action_okbutton()
    {
        if (const Record* record = m_list->GetSelectedRecord())
            GoOnWith(*record);
    }
    void Delete()
    {
        m_list->DeleteSelected();
        CloseDialog(m_deleteDialog);
    }

    List* m_list = nullptr;
    ColorTextButton *m_edit = nullptr, *m_delete = nullptr, *m_ok = nullptr; // for the selected one
    NetDialog m_deleteDialog;
};
