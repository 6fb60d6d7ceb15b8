// A drop-down whose rows are texts that it makes from its block "item", and owns.
#pragma once

#include "controls/drop_down.h"

class ListItemBase;
class ozu_ListBox;

class ChoiceBox : public ozu_DropDown
{
public:
    // The callback hears k_Chosen when the player has chosen, or the program by Choose.
    ChoiceBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ChoiceBox() override;

    void AddChoice(const char* text);     // the first one is then the selected one
    void AddChoiceFrom(const char* name); // with the text of its own block, a child of this one's
    void DeleteChoices();

    i32 GetChoice() const; // -1: there is none
    std::string GetChoiceText() const;
    void Choose(i32 row);     // beside the rows: nothing
    void ShowChoice(i32 row); // the same, and nobody hears of it

private:
    void AddRow(const std::string& block, const char* text);

    const std::string m_block;
    bool m_isQuiet = false;
};

// A row of a list, from a template that all its rows share. Null: the layout has none.
ListItemBase* MakeTextRow(const char* block, const char* text);
