// The heads of the columns of a network list: each shows a picture and which way the list is sorted by it.
#pragma once

#include "controls/header.h"
#include "controls/step_switch.h"
#include "media/forward.h"

// Off, upwards, downwards. Reads "icon" from its layout block.
class ozu_IconSwitch : public ozu_StepSwitch
{
public:
    ozu_IconSwitch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_IconSwitch() override;

    void Draw(const PaintRequest& paint) override;

private:
    ozu_Image* m_icon = nullptr; // one use of the image cache
};

class ozu_IconHeader : public ozu_Header
{
public:
    ozu_IconHeader(i32* result, i32 id, const char* block);
    using ozu_Header::ozu_Header; // without columns
};
