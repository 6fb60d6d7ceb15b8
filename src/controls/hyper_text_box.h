// Shows a text with tags (media/text/text_tags.h), broken into lines, and a scroll bar right of it when the text is
// higher than the box. Reads "hypertext", "hypermaxlength" and "alwaysranger" from its layout block; the scroll bar is
// the block "rangery".
#pragma once

#include "controls/hyper_text.h"
#include "ui/control.h"

#include <memory>

class ozu_Ranger;

class ozu_HyperTextBox : public ozu_Control, public ozu_HyperText
{
public:
    ozu_HyperTextBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_HyperTextBox(
        i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_HyperTextBox() override;

    // k_Missing: there is a tag that nobody knows. What stands before it shows.
    virtual i32 SetHyperText(const char* text) { return SetText(text); }
    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;
    i32 AppendText(const char* text) override; // goes on in the style of the last tag

    bool IsComposite() const override { return true; }
    ozu_Ranger& GetRanger() const { return *m_ranger; } // its y value is how far the text has moved up
    i32 GetContentHeight() const { return m_contentHeight; }

    void Resize(i32 width, i32 height) override;
    void ShowTree() override;
    void Draw(const PaintRequest& paint) override;
    void OnInput(const ozu_MouseEvent& event) override; // the wheel scrolls

protected:
    i32 Rebuild(const char* added) override;
    void UpdateRanger();

    std::unique_ptr<ozu_Ranger> m_ranger;
    bool m_alwaysRanger = false; // also when there is nothing to scroll

private:
    static constexpr i32 k_RangerWidth = 10; // where the layout has none

    i32 Init(const char* block);
    i32 CreateRanger(const char* block);
    std::size_t FindBreak(const Run& run) const;
    void LayOut(std::string_view segment);
    void StartLine();

    i32 m_contentHeight = 0;
    POINT m_pen; // where the next run goes
};
