/*
 * Offers paint names as choices and translates between the chosen row and its file. Both string
 * lists go by position, so they must keep the same order.
 */
#include "multiplayer/cammo_box.h"

#include "controls/string_table.h"

#include <algorithm>

CammoBox::CammoBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ChoiceBox(result, id, block, std::move(callback), action)
    , m_files(ReadStrings("cammo.files"))
{
    if (*result != result::k_Ok)
        return;
    for (const std::string& name : ReadStrings("cammo.names"))
        AddChoice(name.c_str());
}

std::string CammoBox::GetFile() const
{
    // Without a choice the row is -1, which becomes a huge unsigned number and fails the test
    // below.
    const auto row = static_cast<std::size_t>(GetChoice());
    return row < m_files.size() ? m_files[row] : "";
}

void CammoBox::ShowFile(std::string_view file)
{
    const auto it = std::ranges::find(m_files, file);
    ShowChoice(it != m_files.end() ? static_cast<i32>(it - m_files.begin()) : 0);
}
