// Whatever a handler does to the windows and controls around it, nothing goes on with what is gone. The address
// sanitizer sees what this test does not.
#include "controls/button.h"
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "controls/text_field.h"
#include "support/ui_test.h"

#include <random>

namespace {

// Keeps a random crowd of windows and controls whose reports come back to OnReport, which changes
// or deletes others, or the sender itself, while the caller is still at work. The test drives this
// with random input and checks after each step that the interface holds nothing dead.
class HandlersTest : public UiTest
{
protected:
    static constexpr std::size_t k_MostRegions = 60;

    struct Troublemaker : ozu_Action
    {
        explicit Troublemaker(HandlersTest& test)
            : m_test(test)
        { }
        void Execute(ozu_Control* control, i32, std::intptr_t) override { m_test.OnReport(control); }

        HandlersTest& m_test;
    };

    // Three reports in four do nothing, and m_depth stops a chain of reports at three levels,
    // since a change made here can cause further reports. The counter belongs to the test and not
    // to the control, so it can still be lowered after the control is deleted.
    void OnReport(ozu_Control* control)
    {
        if (m_depth > 2 || Below(4) != 0)
            return;
        ++m_depth;
        if (Below(8) == 0)
            delete control;
        else
            ChangeSomething();
        --m_depth;
    }

    // Numbers that the test draws are never below zero.
    i32 Below(i32 limit) { return static_cast<i32>(m_random() % static_cast<u32>(limit)); }

    template <class T> T* Pick()
    {
        // Deleted regions stay in the list until the next pick. They have to go before the
        // dynamic_cast below, which must not touch a dead object, so IsLive is asked first.
        std::erase_if(m_regions, [](const ozu_Region* region) { return !IsLive(region); });
        std::vector<T*> choice;
        for (ozu_Region* region : m_regions) {
            if (auto* wanted = dynamic_cast<T*>(region))
                choice.push_back(wanted);
        }
        return choice.empty() ? nullptr : choice[static_cast<std::size_t>(Below(static_cast<i32>(choice.size())))];
    }

    template <class T, class... Args> T& Add(Args&&... args)
    {
        // Positions run from 0 to 199 and sizes from 20 to 219, so regions overlap often and none
        // is empty.
        T& region = New<T>(ozu_UniqueId(), Below(200), Below(200), 20 + Below(200), 20 + Below(200), args...);
        m_regions.push_back(&region);
        return region;
    }

    ozu_Control& AddControl()
    {
        switch (Below(8)) {
        case 0: return Add<ozu_Switch>(nullptr, nullptr, 0, 3);
        case 1: return Add<ozu_Ranger>(ozu_Ranger::Type::ScrollBar, ozu_Ranger::Orientation::Both, nullptr, nullptr);
        case 2: return Add<ozu_TextField>("text", nullptr, nullptr);
        case 3: return Add<ozu_ListBox>(nullptr, nullptr);
        default: return Add<ozu_Button>(nullptr, nullptr);
        }
    }

    void AddSomething()
    {
        auto* window = Pick<ozu_Window>();
        // Picked before the new control exists, so a control is never put into itself.
        auto* group = Pick<ozu_Control>();
        if (window == nullptr || Below(4) == 0) {
            m_ui.AddWindow(&Add<ozu_Window>(0u, static_cast<u32>(1 + Below(4))));
            return;
        }
        ozu_Control& control = AddControl();
        control.SetAction(&m_troublemaker);
        // The tip window is not entered in m_regions, so Pick does not hand it out.
        if (Below(3) == 0)
            control.SetTipWindow(&New<ozu_Window>(ozu_UniqueId(), 0, 0, 40, 10, 0u, ozu_Window::k_TipLayer));
        // A list box takes the control as an item whenever one was picked; another control takes
        // it as a child one time in three. Otherwise it goes to the window.
        if (auto* list = dynamic_cast<ozu_ListBox*>(group))
            list->AddItem(&control);
        else if (group != nullptr && Below(3) == 0)
            group->AddChild(&control);
        else
            window->AddChild(&control);
    }

    void ChangeSomething()
    {
        if (m_regions.size() < k_MostRegions && Below(3) == 0)
            AddSomething();

        auto* region = Pick<ozu_Region>();
        auto* control = Pick<ozu_Control>();
        auto* window = Pick<ozu_Window>();
        // The region needs no check: a control is a region as well, so if there is a control to
        // pick, there was a region too. All three may be the same object or lie within each other.
        if (control == nullptr || window == nullptr)
            return;
        const bool on = Below(2) != 0;
        switch (Below(16)) {
        case 0: delete control; break;
        case 1:
            if (Below(4) == 0)
                delete window;
            else
                window->SetModal(on);
            break;
        case 2: m_ui.RemoveWindow(window->GetId()); break;
        // The window may be in the interface already, or may have been removed by case 2.
        case 3: m_ui.AddWindow(window); break;
        case 4: region->HideTree(); break;
        case 5: region->ShowTree(); break;
        case 6: region->Enable(on, true); break;
        case 7: control->TakeFocus(); break;
        case 8: control->Engage(); break;
        case 9:
            if (control->GetParent() != nullptr)
                control->GetParent()->RemoveChild(control->GetId());
            break;
        // Two numbers of sixteen bring back controls without a parent, so that those taken out by
        // case 9 do not pile up.
        case 14:
        case 15:
            if (control->GetParent() == nullptr)
                window->AddChild(control);
            break;
        case 10: region->Move(Below(200), Below(200)); break;
        case 11: window->SetCloseOnOutsideClick(on); break;
        case 12: m_ui.PostAction(new Troublemaker(*this)); break;
        case 13:
            // Runs a frame inside a handler, but only in the outermost one. At depth 0 the test
            // runs the frames itself.
            if (m_depth == 1)
                RunFrame();
            break;
        }
    }

    // Presses and releases are not paired, so a button or key may stay down over many steps while
    // controls vanish beneath it.
    void UseSomething()
    {
        const char* key = Below(2) != 0 ? "Tab" : "Space";
        switch (Below(6)) {
        case 0: m_player.Press(); break;
        case 1: m_player.Release(); break;
        case 2: m_player.PressKey(key); break;
        case 3: m_player.ReleaseKey(key); break;
        default: m_player.MoveTo({ Below(400), Below(400) }); break;
        }
    }

    std::mt19937 m_random;
    std::vector<ozu_Region*> m_regions;
    Troublemaker m_troublemaker { *this };
    i32 m_depth = 0;
};

} // namespace

TEST_F(HandlersTest, MayDoAnythingAtAnyTime)
{
    for (u32 seed = 0; seed < 20; ++seed) {
        // Each round draws its own fixed series of numbers, so the seed and step in the message
        // tell where it failed.
        m_random.seed(seed);
        for (i32 step = 0; step < 300; ++step) {
            if (Below(3) == 0)
                ChangeSomething();
            UseSomething();
            // One step in twenty lasts long enough for things that wait on time, such as a held
            // button that repeats.
            Run(Below(20) == 0 ? 600 : 10);
            // The capture, the focus and the engaged control are plain pointers, so deleting a
            // region has to clear those that point to it.
            for (const ozu_Region* held : { g_pMouseCapture, static_cast<ozu_Region*>(g_pFocusControl),
                     static_cast<ozu_Region*>(g_pEngagedControl) })
                ASSERT_TRUE(held == nullptr || IsLive(held)) << "seed " << seed << ", step " << step;
        }
        // Deleting a region may take others with it. Pick drops those before it chooses again, so
        // nothing is deleted twice.
        while (auto* region = Pick<ozu_Region>())
            delete region;
    }
}
