// A slider whose places look like keys side by side: a press on one of them takes it at once.
#pragma once

#include "controls/ranger.h"

class PickRanger : public ozu_Ranger
{
public:
    using ozu_Ranger::ozu_Ranger;

    void OnLeftDownInside(const ozu_MouseEvent& event) override;
};
