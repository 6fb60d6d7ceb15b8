// The small window that explains a control while the pointer rests on it. The control makes, shows and deletes it; its
// text comes from the child block "tip".
#pragma once

#include "ui/window.h"

#include <memory>

class ozu_Control;

class ozu_TipWindow : public ozu_Window
{
public:
    ozu_TipWindow(i32* result, i32 id, const char* block);
    ~ozu_TipWindow() override;

    ozu_Control* GetLabel() const { return m_label.get(); } // null without a "tip" block

private:
    i32 InitFromLdl(const char* block);

    std::unique_ptr<ozu_Control> m_label;
};
