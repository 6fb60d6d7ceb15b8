#include "shell/controls/page_window.h"

#include "controls/static.h"
#include "media/pixels/surface.h"
#include "support/ui_test.h"

// Windows of 100 x 50 at (0, 0), over a green ground, with a label at (10, 10).
class PageWindowTest : public UiTest
{
protected:
    PageWindowTest()
    {
        AddLayout("page {\nint\twidthpix\t100\nint\theightpix\t50\n}\n");
        WritePicture("red.tga", 20, 10, 0xFFFF0000);
        m_ui.SetBackgroundColor(0x00FF00);
    }

    template <class T> T& OpenPage(bool transparent)
    {
        T& window = New<T>(ozu_UniqueId(), "page", 16u, 2u);
        m_ui.AddWindow(&window);
        if (transparent) {
            window.SetChromaKey(255, 0, 255);
            window.SetTransparent(true, false);
        }
        m_label = &New<ozu_Static>(ozu_UniqueId(), 10, 10, 20, 10, nullptr, 0u);
        m_label->SetGroups(1, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy);
        m_label->SetImage("red.tga", 0, ImageState::Normal);
        window.AddChild(m_label);
        Run(20);
        return window;
    }

    ozu_Static* m_label = nullptr;
};

TEST_F(PageWindowTest, OfATransparentOneOnlyTheControlsShow)
{
    const struct
    {
        bool transparent;
        u32 ground; // beside the label, and where it stood before it moved away
    } k_Cases[] = { { false, 0 }, { true, 0x00F800 } };
    for (const auto& c : k_Cases) {
        auto& window = OpenPage<ShellPageWindow>(c.transparent);
        EXPECT_EQ(ColorAt(60, 30), c.ground);
        EXPECT_EQ(ColorAt(15, 15), 0xF80000u);
        m_label->Move(50, 10);
        window.DrawTree({});
        window.Redraw(nullptr);
        Run(20);
        EXPECT_EQ(ColorAt(15, 15), c.ground);
        m_ui.RemoveWindow(window.GetId());
    }
}

TEST_F(PageWindowTest, AClickOutsideHidesAPopupForNow)
{
    for (const auto button : { plat::Player::Left, plat::Player::Right }) {
        auto& window = OpenPage<ShellPopupWindow>(false);
        Click(300, 300, button);
        EXPECT_FALSE(window.IsHidden()); // not told to
        window.SetCloseOnOutsideClick(true);
        Click(15, 15, button);
        EXPECT_FALSE(window.IsHidden());
        Click(300, 300, button);
        EXPECT_TRUE(window.IsHidden());
        window.ShowTree();
        EXPECT_FALSE(m_label->IsHidden()); // as it was
        Run(20);
        EXPECT_EQ(ColorAt(15, 15), 0xF80000u);
        m_ui.RemoveWindow(window.GetId());
    }
}
