#pragma once

#include "platform/headless/headless_clock.h"
#include "platform/headless/headless_input.h"

#include <deque>

namespace plat {

// A message box that the program showed.
struct Box
{
    Alert alert;
    std::string title, text;
    bool withCancel;
    Answer answer;
};

class HeadlessWindows : public Windows
{
public:
    struct Options
    {
        bool refusesToOpen = false;
        bool refusesToMinimise = false; // and to restore
    };

    HeadlessWindows(Journal& journal, HeadlessClock& clock, HeadlessInput& input, Options options);

    WindowId Open(std::string_view title, i32 width, i32 height) override;
    void Close(WindowId) override;
    bool Next(WindowId, Message&) override;
    void Post(const Message&) override;
    void Default(const Message&) override;
    void Minimise(WindowId) override;
    bool Restore(WindowId) override;
    bool IsMinimised(WindowId) const override;
    bool IsForeground(WindowId) const override;
    void TakeFocus(WindowId) override;
    void ShowPointer(bool) override;
    Point PointerPosition() const override;
    void MovePointer(Point) override;
    Answer Ask(WindowId owner, Alert, std::string_view title, std::string_view text, bool withCancel) override;

    // What the player does and sees.
    WindowId GetForeground() const; // 0: none of the program's
    void SwitchAway();              // to another program
    void SwitchBack();              // to the window that had the foreground last
    void AnswerNext(Answer);        // the first box that no answer waits for gets Ok
    std::vector<Box> GetBoxes() const;
    bool IsPointerShown() const;

private:
    struct Window
    {
        WindowId id;
        i32 width, height;
        bool minimised = false;
    };

    Window* FindWindow(WindowId);
    const Window* FindWindow(WindowId) const;
    void Put(const Message&);
    void SetForeground(std::optional<WindowId>);
    void SwitchTo(Window&);
    void Uncover(const Window&);

    Journal& m_journal;
    HeadlessClock& m_clock;
    HeadlessInput& m_input;
    const Options m_options;

    mutable std::recursive_mutex m_mutex;
    std::vector<Window> m_windows;
    WindowId m_lastId = 0;
    std::optional<WindowId> m_foreground = 0; // nothing: another program has it
    WindowId m_lastForeground = 0;
    std::deque<Message> m_messages;
    bool m_pointerShown = true;
    std::deque<Answer> m_answers;
    std::vector<Box> m_boxes;
};

} // namespace plat
