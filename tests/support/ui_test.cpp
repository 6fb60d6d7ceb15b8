/*
 * Stands up a UI root for a test on the headless machine and takes it down again in a fixed order.
 * The root is made first and then handed the blitter, file formats, keyboard and mouse, which the
 * test owns. Run cuts time into small steps, each of which ends in window messages and one frame.
 * Controls are built from generated layout blocks, and what they report gathers in a recorder
 * until a test takes it.
 */
#include "support/ui_test.h"

#include "core/base/byte_writer.h"
#include "core/layout/layout.h"
#include "support/pixels.h"
#include "ui/direct_ui.h"
#include "ui/registry.h"

#include <algorithm>
#include <array>

static constexpr u32 k_FrameMs = 10;

ozu_UI& UiTest::MakeUI(plat::WindowId window)
{
    i32 result = result::k_Ok;
    ozu_UI* ui = ::Make<ozu_DirectUI>(&result, window, 640u, 480u, 16u, nullptr, false);
    if (ui == nullptr)
        throw std::runtime_error("no UI root: " + std::to_string(result));
    return *ui;
}

// Turns a failure into an exception with the reported code, so that no device member starts out
// null.
template <class T, class... Args> static std::unique_ptr<T> MakeDevice(Args&&... args)
{
    i32 result = result::k_Ok;
    std::unique_ptr<T> device(::Make<T>(&result, std::forward<Args>(args)...));
    if (device == nullptr)
        throw std::runtime_error("a device reports " + std::to_string(result));
    return device;
}

UiTest::UiTest(plat::HeadlessMachine::Options options)
    : MachineTest(std::move(options))
    , m_ui(MakeUI(GetWindow()))
    , m_blitter(new ozu_Blitter)
    , m_formats(new ozu_FileFormats)
    , m_keyboard(MakeDevice<ozu_DirectKeyboard>())
    , m_mouse(MakeDevice<ozu_DirectMouse>(nullptr, true))
{
    m_ui.SetBlitter(m_blitter.get());
    m_ui.SetFileFormats(m_formats.get());
    m_ui.SetKeyboard(m_keyboard.get());
    m_ui.SetMouse(m_mouse.get());
    m_mouse->StartThread();
}

void UiTest::DeleteObjects()
{
    // The newest goes first. Something else may have deleted an object by now; such a pointer is
    // only dropped from the list.
    while (!m_objects.empty()) {
        if (IsLive(m_objects.back()))
            delete m_objects.back();
        m_objects.pop_back();
    }
}

UiTest::~UiTest()
{
    // The objects go while the root still stands. The root then lets go of each device before that
    // is deleted, while the blitter and the file formats stay until the root is gone.
    DeleteObjects();
    m_ui.SetMouse(nullptr);
    m_mouse.reset();
    m_ui.SetKeyboard(nullptr);
    m_keyboard.reset();
    delete &m_ui;
    m_formats.reset();
    m_blitter.reset();
}

void UiTest::AddLayout(const std::string& text)
{
    g_ldl->ParseText(text);
}

void UiTest::WritePicture(const std::string& name, u32 width, u32 height, u32 colour)
{
    WritePicture(name, width, height, [=](u32, u32) { return colour; });
}

void UiTest::WritePicture(
    const std::string& name, u32 width, u32 height, const std::function<u32(u32 x, u32 y)>& getColour)
{
    ByteWriter file;
    file.Write(std::array<u8, 12> { 0, 0, 2 }); // colours as they are, not packed
    file.WriteU16(static_cast<u16>(width));
    file.WriteU16(static_cast<u16>(height));
    file.WriteU8(32);
    // With 0 here a TGA file begins with its lowest row. For a height of 2 the loop asks for row 1
    // and then row 0, so y still counts from the top.
    file.WriteU8(0);
    for (u32 row = height; row-- > 0;) { // from the bottom up
        for (u32 x = 0; x < width; ++x)
            file.WriteU32(getColour(x, row));
    }
    WriteGameFile(name, file.GetBytes());
}

u32 UiTest::ColorAt(i32 x, i32 y) const
{
    const ozu_Surface& screen = *m_ui.GetScreenSurface();
    const u16 pixel = GetPixel(screen, x, y);
    // One more bit of green moves red and green up by one. The lowest green bit is dropped, so
    // that both formats give the same answer: white, 0xFFFF in Rgb565, comes out as 0xF8F8F8.
    const u32 wide = screen.GetFormat() == PixelFormat::Rgb565;
    return (pixel >> (10 + wide) & 31u) << 19 | (pixel >> (5 + wide) & 31u) << 11 | (pixel & 31u) << 3;
}

ozu_Window& UiTest::OpenWindow(const RECT& rect, u32 layer)
{
    auto& window = New<ozu_Window>(
        ozu_UniqueId(), rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, 0u, layer);
    m_ui.AddWindow(&window);
    return window;
}

void UiTest::Run(u32 ms)
{
    // 25 ms become steps of 10, 10 and 5 with three frames; 0 ms run no frame.
    for (u32 left = ms; left != 0;) {
        const u32 step = std::min(left, k_FrameMs);
        MachineTest::Run(step);
        for (plat::Message message; m_machine.GetWindows().Next(GetWindow(), message);)
            m_ui.OnWindowMessage(message);
        m_ui.RunFrame();
        left -= step;
    }
}

// ---- controls -------------------------------------------------------------------------------------------------

ControlTest::ControlTest(plat::HeadlessMachine::Options options)
    : UiTest(std::move(options))
    , m_window(OpenWindow(m_ui.GetRect()))
{
    m_ui.GetRegistry()->Register(&m_window, "window");
}

ControlTest::Reports ControlTest::TakeActs()
{
    Reports acts = TakeReports();
    // TakeReports has emptied the recorder, so the activations left out here are gone for later
    // questions too.
    std::erase_if(acts, [](const Report& report) { return report.event == ozu_Control::k_Activation; });
    return acts;
}

std::vector<i32> ControlTest::TakeEvents()
{
    std::vector<i32> events;
    for (const Report& act : TakeActs())
        events.push_back(act.event);
    return events;
}

std::string ControlTest::MakeBlock(const std::string& attributes)
{
    // The counter gives every control a block of its own: window.control1, window.control2. The
    // attributes come behind the default place and size, so that they can replace them.
    const std::string name = "window.control" + std::to_string(++m_blocks);
    AddLayout(name + " {\nint\txpix\t10\nint\typix\t10\nint\twidthpix\t100\nint\theightpix\t20\n" + attributes + "}\n");
    return name;
}
