/*
 * Compares the screen surface with a model built beside it: the windows as they stood after the
 * last frame, with the pointer's picture laid over them except where it is black. ShowFrame renews
 * that model in m_shown, the tests then move, paint, suspend or animate, and FindFault looks for
 * differences, while IsAllShown compares the surface with what the machine displays. ShowFrame
 * must run before the first FindFault, because m_shown starts empty. Two derived fixtures supply
 * another pixel layout and a clock that runs by itself.
 */
#include "core/base/byte_writer.h"
#include "core/base/rect.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "support/rects.h"
#include "support/ui_test.h"

#include <cstring>
#include <random>

namespace {

// Red is in the lowest byte, so 0x804020 means red 0x20, green 0x40 and blue 0x80, the order in
// which PaintWindows hands them to PackColour.
constexpr u32 k_Ground = 0x804020;

struct Pointer
{
    const char* name;
    u32 width, height;
    i32 hotSpotX, hotSpotY;
};
constexpr Pointer k_Pointers[] = { { "arrow.tga", 19, 30, 2, 3 }, { "cross.tga", 64, 64, 32, 32 } };

// Windows with a pointer of two pictures over them. Frames run when a test asks for one.
class CursorTest : public UiTest
{
protected:
    explicit CursorTest(plat::HeadlessMachine::Options options = {})
        : UiTest(std::move(options))
        , m_windows { &OpenWindow({ 40, 30, 340, 230 }), &OpenWindow({ 200, 150, 560, 420 }),
            &OpenWindow({ 590, 400, 700, 500 }) }
    {
        m_ui.SetBackgroundColor(k_Ground);
        for (i32 slot = 0; slot < 2; ++slot) {
            const Pointer& pointer = k_Pointers[slot];
            WriteNoise(pointer);
            EXPECT_EQ(m_mouse->SetCursorImage(slot, pointer.name), result::k_Ok);
            EXPECT_EQ(m_mouse->SetHotSpot(pointer.hotSpotX, pointer.hotSpotY, slot), result::k_Ok);
        }
        m_mouse->SetFrameRange(0, 1);
        m_mouse->SetAnimDelay(~0u);
    }

    void Run(u32 ms) override { MachineTest::Run(ms); }

    // Every third pixel is black and lets the screen through.
    void WriteNoise(const Pointer& pointer)
    {
        ByteWriter file;
        // A Targa header of 18 bytes: type 2 is uncompressed true colour, and the zero in its last
        // byte says that the rows run from the bottom up.
        file.Write(std::array<u8, 12> { 0, 0, 2 });
        file.WriteU16(static_cast<u16>(pointer.width));
        file.WriteU16(static_cast<u16>(pointer.height));
        file.WriteU8(24);
        file.WriteU8(0);
        // i / 3 is the pixel's number, so bytes 0 to 2 are black and bytes 3 to 8 are not. The bit
        // 0x40 keeps a coloured channel at 64 or more, which is still not zero when cut to 5 bits,
        // so such a pixel cannot be mistaken for a transparent one.
        for (u32 i = 0; i < pointer.width * pointer.height * 3; ++i)
            file.WriteU8(i / 3 % 3 == 0 ? 0 : static_cast<u8>(0x40 | m_random()));
        WriteGameFile(pointer.name, file.GetBytes());
    }

    // Gives 0 to below - 1; below must be greater than 0, or the remainder is undefined.
    i32 Number(i32 below) { return static_cast<i32>(m_random() % static_cast<u32>(below)); }

    void PaintSomething(ozu_Window& window)
    {
        // The corner lies inside the window, but the far sides can lie up to 79 pixels outside it.
        // The window's surface changes at once, the screen not before the next frame.
        const i32 x = Number(window.GetWidth()), y = Number(window.GetHeight());
        const RECT rect { x, y, x + 1 + Number(80), y + 1 + Number(80) };
        m_ui.GetBlitter()->Fill(window.GetColourSurface(), &rect, m_random() & 0xFFFFFF, 0);
        window.Invalidate(&rect);
    }

    void ShowFrame()
    {
        RunFrame();
        m_shown = PaintWindows();
    }

    static u16* RowOf(const ozu_Surface& surface, i32 y)
    {
        return reinterpret_cast<u16*>(surface.GetBits() + y * surface.GetPitch());
    }

    using Picture = std::vector<u16>;

    Picture PaintWindows()
    {
        const u16 ground = static_cast<u16>(*m_ui.GetScreenSurface()->PackColour(0x20, 0x40, 0x80));
        Picture picture(640 * 480, ground);
        // Child 0 lies on top, so the last child is painted first; with three windows i runs 2, 1,
        // 0.
        for (u32 i = m_ui.GetChildCount(); i-- > 0;) {
            const auto& window = static_cast<const ozu_Window&>(*m_ui.GetChildAt(static_cast<i32>(i)));
            Paint(&picture, *window.GetColourSurface(), window.GetX(), window.GetY(), false);
        }
        return picture;
    }

    static void Paint(Picture* picture, const ozu_Surface& surface, i32 left, i32 top, bool keyed)
    {
        // Starts at the first row and column that are on the screen: for a left of -50 that is
        // column 50, which lands on screen column 0.
        for (i32 y = std::max(0, -top); y < static_cast<i32>(surface.GetHeight()) && top + y < 480; ++y) {
            for (i32 x = std::max(0, -left); x < static_cast<i32>(surface.GetWidth()) && left + x < 640; ++x) {
                const u16 pixel = RowOf(surface, y)[x];
                if (!keyed || pixel != 0)
                    (*picture)[static_cast<u32>((top + y) * 640 + left + x)] = pixel;
            }
        }
    }

    // Where the screen is not the last frame with the pointer on top.
    RECT FindFault(std::optional<i32> picture, POINT place)
    {
        Picture expected = m_shown;
        if (picture) {
            const Pointer& pointer = k_Pointers[*picture];
            ozu_CursorImage* image = m_ui.GetCursorImageCache()->Load(pointer.name);
            Paint(&expected, *image->GetSurface(), place.x - pointer.hotSpotX, place.y - pointer.hotSpotY, true);
            // Load took a share of the image; without giving it back the cache would count a
            // picture that no slot holds.
            m_ui.GetCursorImageCache()->Release(image);
        }
        RECT fault;
        for (i32 y = 0; y < 480; ++y) {
            const u16* row = RowOf(*m_ui.GetScreenSurface(), y);
            const u16* wanted = &expected[static_cast<u32>(y * 640)];
            for (i32 x = 0; x < 640; ++x) {
                const RECT before = fault, pixel { x, y, x + 1, y + 1 };
                if (row[x] != wanted[x])
                    ozu_Rect::Union(&fault, &before, &pixel);
            }
        }
        return fault;
    }

    // Whether the player sees all that was drawn.
    bool IsAllShown()
    {
        for (i32 y = 0; y < 480; ++y) {
            for (i32 x = 0; x < 640; ++x) {
                if (m_machine.GetPicture().GetPixel(x, y) != RowOf(*m_ui.GetScreenSurface(), y)[x])
                    return false;
            }
        }
        return true;
    }

    POINT GetPlace() const { return { m_mouse->GetState().x, m_mouse->GetState().y }; }

    std::mt19937 m_random { 5 };
    std::array<ozu_Window*, 3> m_windows;
    Picture m_shown;
};

class CursorOf555Test : public CursorTest
{
protected:
    CursorOf555Test()
        : CursorTest({ .display = { .green6 = false } })
    { }
};

class CursorThreadsTest : public CursorTest
{
protected:
    CursorThreadsTest()
        : CursorTest({ .realTime = true })
    { }
};

} // namespace

// Random steps run against a small model: drawn and place say which picture is on the screen and
// where, current says which one is chosen. A new position or index reaches the screen in a Run
// while the mouse is not suspended; a frame alone must leave the pointer where it was.
TEST_F(CursorTest, ScreenIsTheLastFrameWithThePointerOnTop)
{
    std::optional<i32> drawn; // the picture that is on the screen
    POINT place;
    i32 current = 0;
    bool suspended = false;
    ShowFrame();

    for (int step = 0; step < 500; ++step) {
        ozu_Window& window = *m_windows[static_cast<u32>(Number(3))];
        const POINT before = GetPlace();
        const i32 act = Number(9);
        switch (act) {
        case 0: m_player.MoveTo({ Number(640), Number(480) }); break;
        case 1:
        case 2: m_player.MoveTo({ before.x + Number(21) - 10, before.y + Number(21) - 10 }); break;
        case 3: m_mouse->SetCursorIndex(current = Number(2)); break;
        case 4: window.Move(Number(600) - 50, Number(440) - 50); break;
        case 5:
            // Suspend is called for either value of release, which decides whether the pointer
            // leaves the screen or stays where it is. Resume alone does not bring it back in the
            // model; the next Run does.
            if (suspended) {
                m_mouse->Resume();
            } else if (const bool release = Number(2) != 0; m_mouse->Suspend(release) == result::k_Ok && release) {
                drawn.reset();
            }
            suspended = !suspended;
            break;
        case 6:
            PaintSomething(window);
            m_ui.Redraw(&window);
            ShowFrame();
            break;
        default: PaintSomething(window); break;
        }
        if (Number(2) == 0) {
            ShowFrame();
        } else {
            Run(ozu_Mouse::k_Period);
            if (!suspended) {
                drawn = current;
                place = GetPlace();
            }
        }
        ASSERT_EQ(FindFault(drawn, place), RECT {}) << "step " << step << ", act " << act;
        ASSERT_TRUE(step % 50 != 0 || IsAllShown()) << "step " << step << ", act " << act;
    }
}

TEST_F(CursorOf555Test, PointerHasItsColoursInTheOtherPixelLayout)
{
    ShowFrame();
    m_player.MoveTo({ 100, 100 });
    Run(10);
    EXPECT_EQ(FindFault(0, { 100, 100 }), RECT {});
    EXPECT_TRUE(IsAllShown());
}

TEST_F(CursorTest, RestingPointerTouchesNoPixelAndAMovingOneOnlyItsOwn)
{
    ShowFrame();
    m_player.MoveTo({ 100, 100 });
    Run(50);

    const u64 updates = m_machine.GetPicture().GetUpdates();
    Run(500);
    EXPECT_EQ(m_machine.GetPicture().GetUpdates(), updates);

    const u64 copied = m_machine.GetPicture().GetCopied();
    m_player.MoveTo({ 400, 300 });
    Run(10);
    // Two pictures of 19 by 30 pixels make 1140: the old place restored and the new one drawn. The
    // places are too far apart to overlap.
    EXPECT_LE(m_machine.GetPicture().GetCopied() - copied, 2 * k_Pointers[0].width * k_Pointers[0].height);
}

TEST_F(CursorTest, PointerChangesItsPictureInARhythm)
{
    ShowFrame();
    m_mouse->SetAnimDelay(95);
    Run(10);
    const u32 start = plat::NowMs();
    i32 before = 0, changes = 0;
    while (plat::NowMs() - start < 1000) {
        Run(10);
        const i32 now = FindFault(0, GetPlace()) == RECT {} ? 0 : 1;
        ASSERT_EQ(FindFault(now, GetPlace()), RECT {});
        changes += now != before;
        before = now;
    }
    // Ten delays of 95 ms make 950 and an eleventh would end at 1045, so one second holds ten
    // changes.
    EXPECT_EQ(changes, 10);
}

TEST_F(CursorTest, PictureThatIsTakenAwayLeavesTheScreen)
{
    ShowFrame();
    Run(10);
    const POINT place = GetPlace();
    // No time runs between these calls and the checks after them, so a changed image must reach
    // the screen at once.
    EXPECT_EQ(m_mouse->SetCursorImage(0, "cross.tga"), result::k_Ok);
    EXPECT_EQ(m_mouse->SetCursorImage(0, "missing.tga"), ozu_ImageFormat::k_Undecodable);
    EXPECT_EQ(FindFault(1, place), RECT {}) << "a picture that cannot be had changes nothing";

    m_mouse->SetCursorImage(0, nullptr);
    EXPECT_EQ(FindFault({}, place), RECT {});
    EXPECT_EQ(m_ui.GetCursorImageCache()->GetCount(), 1u) << "the arrow is given back";

    m_mouse->SetCursorIndex(1);
    Run(10);
    EXPECT_EQ(FindFault(1, place), RECT {});
    m_mouse->SetVisibility(-1);
    Run(10);
    EXPECT_EQ(FindFault({}, place), RECT {}) << "a film plays";
}

// No frame and no wait: only the ticker can move the pointer.
TEST_F(CursorThreadsTest, PointerFollowsTheHandWhileTheProgramIsBusy)
{
    ShowFrame();
    for (i32 x = 50; x < 600; x += 50) {
        // This is the top left corner of the arrow at x, 300. Rows run from the bottom, so it is
        // pixel 29 * 19 = 551 of the file; 551 % 3 is 2, so it is coloured and the arrow changes
        // the screen there.
        const auto corner = [&] { return m_machine.GetPicture().GetPixel(x - 2, 300 - 3); };
        const u16 before = corner();
        m_player.MoveTo({ x, 300 });
        const u32 start = plat::NowMs();
        while (corner() == before && plat::NowMs() - start < 5000) { }
        EXPECT_NE(corner(), before) << x;
    }
}

TEST_F(CursorThreadsTest, FramesAndPointerShareTheScreen)
{
    const u32 start = plat::NowMs();
    while (plat::NowMs() - start < 500) {
        m_player.MoveTo({ Number(640), Number(480) });
        m_mouse->SetCursorIndex(Number(2));
        PaintSomething(*m_windows[static_cast<u32>(Number(3))]);
        ShowFrame();
    }
    m_mouse->SetCursorIndex(0);
    m_player.MoveTo({ 320, 240 });
    Run(100);
    // Suspend(false) leaves the pointer drawn but holds it still, so that nothing changes the
    // surface while it is compared.
    m_mouse->Suspend(false);
    EXPECT_EQ(FindFault(0, { 320, 240 }), RECT {});
    EXPECT_TRUE(IsAllShown());
    m_mouse->Resume();
}
