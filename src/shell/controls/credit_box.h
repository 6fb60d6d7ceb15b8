// Shows a long text page by page; each page fades in from black and out again. The text is a file with tags at the
// beginning of lines (media/text/text_tags.h): bold, italic, points, typeface and colour of this and the following
// lines. <E> makes its line the last one of the page.
#pragma once

#include "ui/control.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

class ozu_Static;

class CreditBox : public ozu_Control
{
public:
    CreditBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~CreditBox() override;

    i32 SetText(const char* name, const char* type); // of the file; null: none
    void SetRunning(bool running);                   // from the page's beginning
    bool IsRunning() const { return m_bRunning; }

    void ShowTree() override;
    void HideTree() override;
    void Tick() override;
    void Draw(const PaintRequest& paint) override;

private:
    using ozu_Control::SetText;

    i32 InitFromLdl(const char* block);
    i32 MakeLines();
    Style GetBoxStyle() const;
    void ReleaseText();

    void Step();
    void LayOutPage();
    void ClearPage();
    std::string_view TakeLine(std::string_view* text, ozu_Static& line);
    u32 GetFadedColour(u32 colour) const;
    void ArrangeLines();

    static constexpr i32 k_Lines = 64; // of a page; a longer one shows its last lines

    i32 m_nSteps = 10; // from black to full colour
    f32 m_fGammaStep = 0.1f;
    u32 m_nPeriod = 0; // milliseconds between steps
    u32 m_dwLastStep = 0;
    bool m_bRunning = false;
    bool m_bResumeOnShow = false;
    bool m_bFadingOut = false;
    i32 m_nLevel = 0;

    std::array<std::unique_ptr<ozu_Static>, k_Lines> m_apLines;
    i32 m_nLineCount = 0;
    i32 m_nNextLine = 0;

    u8* m_file = nullptr;
    std::string_view m_page, m_nextPage; // from the page to the end of the text
};
