// The paints for a machine. Each of them is a file that the game opens.
#pragma once

#include "multiplayer/choice_box.h"

class CammoBox : public ChoiceBox
{
public:
    CammoBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    std::string GetFile() const;          // of the chosen one; empty: it has none
    void ShowFile(std::string_view file); // the first one for files that are not there

private:
    std::vector<std::string> m_files;
};
