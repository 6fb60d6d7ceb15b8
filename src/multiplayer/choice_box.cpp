/*
 * Keeps a drop-down of text rows and decides which changes of the selection its owner hears of.
 * The constructor wraps the owner's callback in a test of m_isQuiet, and methods that must not be
 * heard set that flag while they work. The rows belong to this box, so it deletes them itself.
 */
#include "multiplayer/choice_box.h"

#include "controls/list_box.h"
#include "controls/static.h"
#include "shell/controls/list_items.h"

ListItemBase* MakeTextRow(const char* block, const char* text)
{
    i32 result = result::k_Ok;
    return MakeRow<ListItemBase>(&result, block, text);
}

ChoiceBox::ChoiceBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_DropDown(
        result, id, block,
        [this, callback = std::move(callback)](ozu_Control* control, i32 event, std::intptr_t data) {
            if (callback != nullptr && !m_isQuiet)
                callback(control, event, data);
        },
        action)
    , m_block(block)
{ }

ChoiceBox::~ChoiceBox()
{
    // The list box can be missing when the base could not be built.
    if (m_listBox != nullptr)
        GetListBox().Clear(true);
}

void ChoiceBox::AddChoice(const char* text)
{
    AddRow(m_block + ".item", text);
}

void ChoiceBox::AddChoiceFrom(const char* name)
{
    AddRow(m_block + '.' + name, nullptr);
}

void ChoiceBox::AddRow(const std::string& block, const char* text)
{
    ListItemBase* row = MakeTextRow(block.c_str(), text);
    if (row == nullptr)
        return;
    // Adding the first row also selects it, which is not a choice of the player. The former value
    // is put back instead of false, so that a call made in a quiet stretch does not end it.
    const bool wasQuiet = std::exchange(m_isQuiet, true);
    AddItem(row);
    m_isQuiet = wasQuiet;
}

void ChoiceBox::DeleteChoices()
{
    GetListBox().Clear(true);
    // The row that was shown has just been deleted, so none may count as shown.
    SetShownIndex(-1);
}

i32 ChoiceBox::GetChoice() const
{
    return GetListBox().GetSelectedIndex();
}

std::string ChoiceBox::GetChoiceText() const
{
    const ozu_Control* row = GetListBox().GetSelectedItem();
    return row != nullptr ? row->GetText() : "";
}

void ChoiceBox::Choose(i32 row)
{
    GetListBox().SelectItem(row);
}

void ChoiceBox::ShowChoice(i32 row)
{
    const bool wasQuiet = std::exchange(m_isQuiet, true);
    Choose(row);
    m_isQuiet = wasQuiet;
}
