// A text made of runs, each with its own font, colours and place. By itself it shows one run of the whole text; whoever
// derives from it reads markup and arranges the runs.
#pragma once

#include "media/text/text_base.h"

#include <deque>
#include <string>
#include <string_view>

class ozu_HyperText
{
public:
    static constexpr u32 k_DefaultMaxLength = 1024;

    ozu_HyperText(i32* result, const char* block); // reads "hypertext" and "hypermaxlength"
    explicit ozu_HyperText(const char* text, u32 maxLength = k_DefaultMaxLength);
    virtual ~ozu_HyperText() = default;

    const std::string& GetHyperText() const { return m_hyperText; }
    virtual i32 SetText(const char* text, u32 count = 0xFFFFFFFF); // cut to the greatest length
    virtual i32 AppendText(const char* text);

    // The runs lie relative to the rectangle's corner and are cut at its edges.
    i32 Draw(ozu_Surface* surface, const RECT* rect, i32 dx, i32 dy);

protected:
    struct Run
    {
        ozu_TextBase text { "", u32 { 0 } };
        ozu_Font* font = nullptr; // null: takes its room and shows nothing
        i32 x = 0, y = 0;
        i32 width = 0, height = 0;
    };

    // Null: all runs anew. A text: its runs behind those that are there.
    virtual i32 Rebuild(const char* added);
    Run& MakeRun(std::string_view text); // in the current style, at (0, 0)

    std::string m_hyperText;
    std::deque<Run> m_runs;
    ozu_TextBase::Style m_runStyle;     // of the next run
    ozu_TextBase::Style m_fallbackFont; // where a run's own cannot be had

private:
    void Init(const char* text, u32 maxLength);

    u32 m_hyperMaxLength = k_DefaultMaxLength;
};
