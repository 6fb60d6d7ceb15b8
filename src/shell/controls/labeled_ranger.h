// A slider with a title above it and a label below each of its positions, from the child blocks "titlestatic",
// "valuestatic0", "valuestatic1" and so on.
#pragma once

#include "controls/ranger.h"

#include <memory>
#include <vector>

class ozu_Static;

class LabeledRanger : public ozu_Ranger
{
public:
    LabeledRanger(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~LabeledRanger() override;

private:
    i32 AddLabels(const std::string& block);
    std::unique_ptr<ozu_Static> MakeLabel(const std::string& block);

    std::unique_ptr<ozu_Static> m_pTitleStatic;
    std::vector<std::unique_ptr<ozu_Static>> m_valueStatics;
};
