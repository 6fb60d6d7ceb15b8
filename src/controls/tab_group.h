// Tabs along one side of their pages. All children are tabs; once there is one, one is on.
#pragma once

#include "controls/switch_group.h"

class ozu_TabGroup : public ozu_SwitchGroup
{
public:
    enum class Alignment { Left, Top, Right, Bottom };

    ozu_TabGroup(i32* result, i32 id, const char* block);
    // As large as its tabs and pages need. Without autoArrange the tabs stay where they are, and only the pages are
    // placed.
    ozu_TabGroup(i32* result, i32 id, i32 x, i32 y, Alignment alignment, bool autoArrange);

    Alignment SetAlignment(Alignment alignment); // returns the old one

    i32 AddChild(ozu_Region* child) override;
    void RemoveChild(i32 id) override;

protected:
    virtual void Arrange();

private:
    i32 InitFromLdl(const char* name);
    void FitSize();

    Alignment m_alignment = Alignment::Top;
    bool m_autoArrange = true;
    bool m_fitsSize = false;
};
