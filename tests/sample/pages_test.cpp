// Draws the pages that pages.txt describes. The pictures are in build/.../sample.
#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "controls/text_box.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "sample/sample_game_test.h"
#include "shell/controls/credit_box.h"
#include "shell/controls/list_items.h"
#include "shell/controls/movie_screen.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/value_spinner.h"
#include "shell/layout_names.h"
#include "support/source_folder.h"
#include "ui/registry.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

using Words = std::vector<std::string>;

// Cuts text at each mark and trims the spaces around every part. With '|', "a || b" gives "a", ""
// and "b": an empty part in the middle is kept, while a mark at the very end adds none, and an
// empty text gives no parts at all.
static Words Split(const std::string& text, char mark)
{
    Words parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, mark);) {
        // In a part of nothing but spaces the search returns npos, so this erases the whole part.
        // The next line then finds nothing either, and npos + 1 wraps to 0, which is harmless on
        // an empty string.
        part.erase(0, part.find_first_not_of(' '));
        part.erase(part.find_last_not_of(' ') + 1);
        parts.push_back(part);
    }
    return parts;
}

// Turns text steps into calls on live controls. Perform finds the method for a verb, and the
// methods look their controls up by name, mostly through GetPath. One object serves all pages of
// the test, so m_window and m_rowBlocks keep their values from one page to the next until a later
// step changes them.
class PagesTest : public SampleGameTest
{
protected:
    // A line of pages.txt: what to do, with which control or window, and how.
    void Perform(const std::string& step);

private:
    using Step = void (PagesTest::*)(const std::string& name, const std::string& how);
    // All steps share one signature so that a single table can hold them. A method that needs only
    // the name leaves its second parameter unnamed.
    static const std::map<std::string, Step> k_Steps;

    // A name stands for something in the window that was opened last, or is a whole path.
    std::string GetPath(const std::string& name) const
    {
        // With the window "shop" open, "list" is tried as "shop.list" first and taken as it stands
        // only if no such block exists. That is also why a path that has been resolved already, as
        // Fill passes to SetText, can go through here again.
        const std::string path = m_window + '.' + name;
        return LdlBlockExists(path.c_str()) ? path : name;
    }
    // The cast is to a reference, so a control of another type throws std::bad_cast, which Perform
    // reports as a failure of the step.
    template <class T = ozu_Control> T& Get(const std::string& name) { return dynamic_cast<T&>(Find(GetPath(name))); }
    ozu_Region& GetRegion(const std::string& name) { return *ozu_Ldl::GetRegion(GetPath(name).c_str()); }
    ozu_ListBox& GetList(const std::string& name);
    void AddRow(const std::string& list, const Words& cells);

    void ChooseBackground(const std::string& number, const std::string&) { ShowBackground(std::stoi(number)); }
    void OpenWindow(const std::string& name, const std::string&);
    void SetText(const std::string& name, const std::string& text);
    void Fill(const std::string& name, const std::string& texts);
    void SetRowBlock(const std::string& list, const std::string& block) { m_rowBlocks[list] = block; }
    void AddRows(const std::string& list, const std::string& rows);
    void AddCells(const std::string& list, const std::string& cells) { AddRow(list, Split(cells, '|')); }
    void Clear(const std::string& list, const std::string&) { GetList(list).Clear(true); }
    void Choose(const std::string& list, const std::string& rows);
    void SetState(const std::string& name, const std::string& state);
    void SetValue(const std::string& name, const std::string& value);
    void Hide(const std::string& name, const std::string&) { GetRegion(name).HideTree(); }
    void Show(const std::string& name, const std::string&) { GetRegion(name).ShowTree(); }
    void Disable(const std::string& name, const std::string&) { GetRegion(name).Enable(false, true); }
    void Enable(const std::string& name, const std::string&) { GetRegion(name).Enable(true, true); }
    void Focus(const std::string& name, const std::string&) { Get(name).TakeFocus(); }
    void Point(const std::string& name, const std::string&) { m_player.MoveTo(PointAt(GetPath(name))); }
    void Drop(const std::string& name, const std::string&) { Get<ozu_DropDown>(name).ShowPopup(true); }
    void Move(const std::string& name, const std::string& place);
    void PlayFilm(const std::string& name, const std::string& film);
    void Say(const std::string& chat, const std::string& line);
    void Wait(const std::string& ms, const std::string&) { Run(static_cast<u32>(std::stoi(ms))); }

    // The argument of the last "open", set even when it is a pattern with '*'. It is empty until
    // the first window is opened.
    std::string m_window;
    std::map<std::string, std::string> m_rowBlocks; // by list
};

const std::map<std::string, PagesTest::Step> PagesTest::k_Steps {
    { "background", &PagesTest::ChooseBackground },
    { "open", &PagesTest::OpenWindow },
    { "text", &PagesTest::SetText },
    { "fill", &PagesTest::Fill },
    { "list", &PagesTest::SetRowBlock },
    { "rows", &PagesTest::AddRows },
    { "row", &PagesTest::AddCells },
    { "clear", &PagesTest::Clear },
    { "choose", &PagesTest::Choose },
    { "state", &PagesTest::SetState },
    { "value", &PagesTest::SetValue },
    { "hide", &PagesTest::Hide },
    { "show", &PagesTest::Show },
    { "disable", &PagesTest::Disable },
    { "enable", &PagesTest::Enable },
    { "focus", &PagesTest::Focus },
    { "point", &PagesTest::Point },
    { "drop", &PagesTest::Drop },
    { "move", &PagesTest::Move },
    { "film", &PagesTest::PlayFilm },
    { "say", &PagesTest::Say },
    { "wait", &PagesTest::Wait },
};

// Splits a step into verb, name and the rest of the line: "text title Hello there" gives "text",
// "title" and "Hello there". A step of two words, such as "background 3", leaves the rest empty.
void PagesTest::Perform(const std::string& step)
{
    SCOPED_TRACE(step);
    std::istringstream words(step);
    std::string verb, name, how;
    words >> verb >> name >> std::ws;
    std::getline(words, how);
    try {
        const Step act = k_Steps.at(verb);
        // These verbs take any number of names. "hide a b c" was read as the name "a" and the rest
        // "b c", so the two are joined again and split at the spaces, and the method runs three
        // times. The other verbs run once and get the rest of the line whole.
        const bool isForEach
            = verb == "open" || verb == "hide" || verb == "show" || verb == "disable" || verb == "enable";
        for (const std::string& one : isForEach ? Split(name + ' ' + how, ' ') : Words { name })
            (this->*act)(one, how);
    } catch (const std::exception& fault) {
        // An unknown verb, a number that std::stoi cannot read and a control of the wrong type all
        // arrive here as exceptions. The step is given up, SCOPED_TRACE names it in the report,
        // and the steps after it are still performed.
        ADD_FAILURE() << fault.what();
    }
}

// ---- windows and texts ----------------------------------------------------------------------------------------------

// "low_blank_5_*" is every window whose name begins so.
void PagesTest::OpenWindow(const std::string& name, const std::string&)
{
    m_window = name;
    if (!name.ends_with('*'))
        return Open({ name.c_str() });
    // The pattern is compared without its '*'. Only data() is passed on, not the length, so the
    // names in the table have to end with a null character.
    for (const std::string_view window : g_WindowNames) {
        if (window.starts_with(name.substr(0, name.size() - 1)))
            Open({ window.data() });
    }
}

// What the program itself says goes by the name of its block.
static std::string GetWords(const std::string& text)
{
    return LdlBlockExists(text.c_str()) ? ReadLdlText(text.c_str()) : text;
}

// Writes a text in the way that suits the control. A credit box and a picture get the text as it
// was written in the step; only the plain case uses the words looked up by GetWords.
void PagesTest::SetText(const std::string& name, const std::string& text)
{
    ozu_Control& control = Get(name);
    std::string lines = GetWords(text);
    // pages.txt holds one step per line, so a line break is written there as a backslash and an n.
    // Each replacement removes one such pair and adds no backslash, so the search comes to an end.
    for (std::size_t at; (at = lines.find("\\n")) != lines.npos;)
        lines.replace(at, 2, "\n");
    if (auto* credits = dynamic_cast<CreditBox*>(&control)) {
        credits->SetText(text.c_str(), "TXT");
        credits->SetRunning(true);
    } else if (text.ends_with(".bmp")) {
        control.SetImage(text.c_str(), 0, ImageState::Normal);
    } else {
        control.SetText(lines.c_str());
    }
    // Puts the box back to the value 0, so that the picture does not depend on where earlier steps
    // had left it.
    if (auto* box = dynamic_cast<ozu_TextBox*>(&control))
        box->GetVerticalRanger().SetValue(0, 0);
    control.DrawTree({});
}

// Sets several children of one control: "title=Salt | price=5" writes "Salt" to its child "title"
// and "5" to "price". Only the first '=' of a part divides it, so a text may contain more of them,
// but it cannot contain '|'.
void PagesTest::Fill(const std::string& name, const std::string& texts)
{
    for (const std::string& text : Split(texts, '|')) {
        const std::size_t sign = text.find('=');
        SetText(GetPath(name) + '.' + text.substr(0, sign), text.substr(sign + 1));
    }
}

// The first word of the line selects the style: "system Ready" takes its colour from the block
// "systemmessage" under the chat box. For "system" and "error" the style's own text is put in
// front as well. A line without a space has no message, and substr throws.
void PagesTest::Say(const std::string& chat, const std::string& line)
{
    const std::string kind = line.substr(0, line.find(' '));
    const ozu_TextBase style((GetPath(chat) + '.' + kind + "message").c_str());
    const std::string sign = kind == "system" || kind == "error" ? std::string(style.GetText()) + ' ' : "";
    const std::string said = sign + GetWords(line.substr(kind.size() + 1));
    Get<ozu_TextBox>(chat).AddText(said.c_str(), style.GetTextStyle().colour, 0, 0);
}

// ---- lists ----------------------------------------------------------------------------------------------------------

ozu_ListBox& PagesTest::GetList(const std::string& name)
{
    // A drop-down is answered with the list box inside it, so that Clear and Choose work on both
    // kinds of control.
    auto* dropDown = dynamic_cast<ozu_DropDown*>(&Get(name));
    return dropDown != nullptr ? dropDown->GetListBox() : Get<ozu_ListBox>(name);
}

// Here '|' separates rows, while AddCells uses it to separate cells: "A | B" makes two rows of one
// cell here and one row of two cells there.
void PagesTest::AddRows(const std::string& list, const std::string& rows)
{
    for (const std::string& row : Split(rows, '|'))
        AddRow(list, { row });
}

static NetCell MakeNetCell(const std::string& text)
{
    if (text == "+")
        return NetMark { true };
    // Only a text that is written exactly as the number prints becomes a number. "12" does, but
    // "007" and "12 km" stay text, because neither equals what std::to_string gives.
    if (const i32 number = ParseInt(text); std::to_string(number) == text)
        return number;
    return text;
}

// The player's own row is bold: "=Nell".
static NetListRow MakeNetRow(const Words& cells)
{
    NetListRow row;
    for (const std::string& cell : cells) {
        const bool isOwn = cell.starts_with('=');
        // The flag counts as 0 or 1 here, so the '=' is skipped only where there is one. A single
        // marked cell makes the whole row bold.
        row.cells.push_back(MakeNetCell(cell.substr(isOwn)));
        row.isBold |= isOwn;
    }
    return row;
}

// Expects at least one cell, since the first one becomes the row itself.
void PagesTest::AddRow(const std::string& list, const Words& cells)
{
    const std::string path = GetPath(list), item = path + ".item";
    ozu_Control& control = Find(path);
    // Rows of this kind take plain values instead of controls, so no list items are made for them.
    if (auto* rows = dynamic_cast<NetRows*>(&control))
        return rows->AddListRow(MakeNetRow(cells));

    TextListItem* row = nullptr;
    for (const std::string& text : cells) {
        const std::string& block = LdlBlockExists(item.c_str()) ? item : m_rowBlocks.at(path);
        auto& cell = New<TextListItem>(ozu_UniqueId(), block.c_str());
        ozu_Ldl::Unregister(&cell);
        cell.SetText(text.c_str());
        // The first cell is the parent of all the others, and only this one is handed to the list.
        if (row == nullptr)
            row = &cell;
        else
            row->AddChild(&cell);
    }
    if (auto* popup = dynamic_cast<PopupList*>(&control))
        popup->AddItem(row);
    else if (auto* dropDown = dynamic_cast<ozu_DropDown*>(&control))
        dropDown->AddItem(row);
    else
        dynamic_cast<ozu_ListBox&>(control).AddItem(row);
}

void PagesTest::Choose(const std::string& list, const std::string& rows)
{
    // Several numbers need multiple selection, so it is set before the first row is selected. With
    // a single number it is switched off again.
    const Words numbers = Split(rows, ' ');
    GetList(list).SetMultiSelect(numbers.size() > 1);
    for (const std::string& number : numbers)
        GetList(list).SelectItem(std::stoi(number));
}

// ---- other controls -------------------------------------------------------------------------------------------------

void PagesTest::SetState(const std::string& name, const std::string& state)
{
    auto& control = Get<ozu_Switch>(name);
    // State 2 needs three states, so the count is raised to at least the state plus one. It is
    // never lowered.
    control.SetNumStates(std::max(control.GetNumStates(), std::stoi(state) + 1));
    control.SetState(std::stoi(state));
}

void PagesTest::SetValue(const std::string& name, const std::string& value)
{
    if (auto* spinner = dynamic_cast<ValueSpinner*>(&Get(name)))
        spinner->SetValue(std::stoi(value));
    else
        Get<ozu_Ranger>(name).SetValue(std::stoi(value), 0);
}

void PagesTest::Move(const std::string& name, const std::string& place)
{
    // For "120 -40" the first std::stoi stops at the space, and the second starts at it and skips
    // it. A place without a space throws. The name is not resolved by GetPath, so it must be the
    // full one.
    ozu_Ldl::GetRegion(name.c_str())->Move(std::stoi(place), std::stoi(place.substr(place.find(' '))));
}

void PagesTest::PlayFilm(const std::string& name, const std::string& film)
{
    auto& screen = Get<MovieScreen>(name);
    screen.SetMovie(film.c_str());
    screen.SetPlaying(true, -1);
}

// ---------------------------------------------------------------------------------------------------------------------

// What was done for each page, by its name. "like PAGE" stands for all that was done for that one.
static std::vector<std::pair<std::string, Words>> ReadPages()
{
    std::ifstream file(GetSourceFolder() + "/tests/sample/pages.txt");
    // The first entry has no name and collects the steps that stand before the first "page" line.
    std::vector<std::pair<std::string, Words>> pages { { "", {} } };
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line.starts_with('#'))
            continue;
        // Fetched anew for each line, because adding a page can move the vector's elements and
        // leave an older reference dangling.
        Words& steps = pages.back().second;
        if (line.starts_with("page ")) {
            pages.emplace_back(line.substr(5), Words());
        } else if (line.starts_with("like ")) {
            // The steps are copied as they are at this moment, so the other page must stand
            // further up in the file. Any "like" of its own has been expanded by then.
            const auto other = std::ranges::find(pages, line.substr(5), &std::pair<std::string, Words>::first);
            steps.insert(steps.end(), other->second.begin(), other->second.end());
        } else {
            steps.push_back(line);
        }
    }
    return pages;
}

TEST_F(PagesTest, AreDrawn)
{
    for (const auto& [page, steps] : ReadPages()) {
        SCOPED_TRACE(page);
        for (const std::string& step : steps)
            Perform(step);
        // The unnamed entry comes first and its windows are not closed, so what it sets up is
        // there for the pages that follow.
        if (page.empty()) // what all have in common
            continue;
        Run(60);
        // The picture is saved before the check, so a page that fails it can still be looked at.
        // Both need the windows open, hence CloseAll comes last.
        Save(page);
        ExpectNothingIsCut();
        CloseAll();
    }
}
