// A program as a player meets it: the application window with all its devices, a dialog that comes from layout text
// alone, and a hand that uses it.
#include "controls/button.h"
#include "controls/text_field.h"
#include "core/layout/layout.h"
#include "support/machine_test.h"
#include "ui/app.h"
#include "ui/registry.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <functional>

namespace {

// Each control takes position and size from place and sets its own ypix. With the dialog at (100,
// 100), the field lies at (110, 150), OK at (110, 200) and Quit at (110, 250), each 100 x 20.
constexpr const char* k_Dialog = "dialog {\n int xpix 100\n int ypix 100\n int widthpix 300\n int heightpix 200\n"
                                 " bool draggable TRUE\n"
                                 " place {\n  int xpix 10\n  int widthpix 100\n  int heightpix 20\n }\n"
                                 " name :dialog.place {\n  int ypix 50\n }\n"
                                 " ok :dialog.place {\n  int ypix 100\n  string text \"OK\"\n }\n"
                                 " quit :dialog.place {\n  int ypix 150\n  string text \"Quit\"\n }\n"
                                 "}\n";

class Act : public ozu_Action
{
public:
    explicit Act(std::function<void(ozu_Control*)> act)
        : m_act(std::move(act))
    { }
    void Execute(ozu_Control* control, i32 event, std::intptr_t) override
    {
        // An action posted to the UI arrives without a control, so null counts as its cue. From a
        // control only clicks pass, not presses or other events.
        if (event == ozu_Button::k_Clicked || control == nullptr)
            m_act(control);
    }

private:
    std::function<void(ozu_Control*)> m_act;
};

// Here the application runs its own loop. The app is a member, so it is built after the
// MachineTest base and destroyed before it.
class ProgramTest : public MachineTest
{
protected:
    ProgramTest() { EXPECT_EQ(m_app.Startup(), result::k_Ok); }

    void Run(u32 ms) override
    {
        const u32 start = plat::NowMs();
        // Stops early once the program wants to quit. The unsigned difference stays right even if
        // the clock wraps round.
        while (!m_app.IsQuitting() && plat::NowMs() - start < ms) {
            m_app.ProcessMessages();
            m_app.RunFrame();
        }
    }

    template <class T, class... Args> std::unique_ptr<T> New(Args&&... args)
    {
        i32 result = result::k_Ok;
        std::unique_ptr<T> object(Make<T>(&result, ozu_UniqueId(), std::forward<Args>(args)...));
        EXPECT_EQ(result, result::k_Ok);
        return object;
    }

    ozu_App m_app { nullptr, 0, nullptr, "test", 640, 480, 16, false };
};

} // namespace

TEST_F(ProgramTest, ADialogFromLayoutTextIsClickedTypedIntoTabbedThroughAndDragged)
{
    g_ldl->ParseText(k_Dialog);
    const auto dialog = New<ozu_Window>("dialog", 0u, 2u);
    const auto name = New<ozu_TextField>("dialog.name", nullptr, nullptr);

    std::string story;
    Act greet([&](ozu_Control*) { story += "Hello " + std::string(name->GetText()) + ". "; });
    Act quit([&](ozu_Control* control) {
        // Runs later, not within the click: it is posted before "Quit? " is added, yet "Good bye."
        // follows it in the story. It refers to the test's own story and app, which are still
        // there by then.
        m_app.GetUI()->PostAction(new Act([&](ozu_Control*) {
            story += "Good bye.";
            m_app.RequestQuit();
        }));
        story += std::string(control->GetText()) + "? ";
    });
    const auto okButton = New<ozu_Button>("dialog.ok", nullptr, &greet);
    const auto quitButton = New<ozu_Button>("dialog.quit", nullptr, &quit);
    // Comes after all the controls have been made, so that there are children to attach.
    ozu_Ldl::AttachChildren("dialog");
    m_app.GetUI()->AddWindow(dialog.get());
    Run(50);

    Click(120, 160);
    Type("Ann");
    TapKey("Tab");
    TapKey("Enter");
    // Grabs the dialog where no control lies and moves it by 100 both ways, so every control moves
    // along.
    Drag({ 350, 120 }, { 450, 220 });
    EXPECT_EQ(dialog->GetRect(), (RECT { 200, 200, 500, 400 }));
    // Hits the field at its new place, to the right of the text, so the letter goes to the end and
    // makes "Anna".
    Click(300, 260);
    Type("a");
    // The dialog now begins at x = 200, so this click lies outside it and must add nothing to the
    // story.
    Click(120, 260); // where the field was
    Click(220, 310);
    Click(220, 360);
    EXPECT_EQ(story, "Hello Ann. Hello Anna. Quit? Good bye.");
    EXPECT_TRUE(m_app.IsQuitting());
}
