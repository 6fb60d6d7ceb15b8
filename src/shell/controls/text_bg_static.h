// The shell's label: only its text, on a ground of one colour when "usetextbg" is true ("textbgred", "textbggreen",
// "textbgblue", all three).
#pragma once

#include "controls/static.h"

class TextBgStatic : public ozu_Static
{
public:
    TextBgStatic(i32* result, i32 id, const char* block);

    void Draw(const PaintRequest& paint) override;

private:
    u32 m_crTextBg = 0;
    bool m_bUseTextBg = false;
};
