#include "support/ui_test.h"

#include "core/base/byte_writer.h"
#include "core/base/run_reset.h"
#include "core/layout/layout.h"
#include "core/layout/registry.h"
#include "media/input/input.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "media/resources/file_formats.h"
#include "platform/keys.h"

#include <algorithm>
#include <array>
#include <cstring>

static constexpr u32 k_FrameMs = 10;

// One change of a key each time it is asked.
class UiTest::Keyboard : public ozu_Keyboard
{
public:
    explicit Keyboard(plat::WindowId window)
        : m_device(plat::Current().GetInput().Keyboard(window))
    {
        m_device->Acquire();
    }

    i32 Poll() override
    {
        plat::Change change;
        if (m_device->Next(change) != plat::Read::Ok)
            return k_NothingNew;
        m_event.scanCode = change.offset;
        m_event.down = static_cast<u32>(change.value);
        m_event.time = change.time;
        return result::k_Ok;
    }

private:
    std::unique_ptr<plat::Device> m_device;
};

ozu_UI& UiTest::MakeUI(plat::WindowId window)
{
    RunReset::RunAll();
    CreateShellHeap();
    i32 result = result::k_Ok;
    ozu_UI* ui = ::Make<ozu_UI>(&result, window, 640u, 480u, 16u, nullptr);
    if (ui == nullptr)
        throw std::runtime_error("no UI root: " + std::to_string(result));
    return *ui;
}

UiTest::UiTest()
    : m_ui(MakeUI(GetWindow()))
    , m_blitter(new ozu_Blitter)
    , m_formats(new ozu_FileFormats)
    , m_keyboard(new Keyboard(GetWindow()))
    , m_mouse(m_machine.GetInput().Mouse(GetWindow(), false))
{
    m_ui.SetBlitter(m_blitter);
    m_ui.SetFileFormats(m_formats);
    m_ui.SetKeyboard(m_keyboard);

    m_mouse->Acquire();
    const POINT pointer = m_machine.GetWindows().PointerPosition();
    m_mouseState.x = pointer.x;
    m_mouseState.y = pointer.y;
}

UiTest::~UiTest()
{
    while (!m_objects.empty()) {
        if (IsLive(m_objects.back()))
            delete m_objects.back();
        m_objects.pop_back();
    }
    m_ui.SetKeyboard(nullptr);
    delete m_keyboard;
    delete &m_ui;
    delete m_formats;
    delete m_blitter;
    DestroyShellHeap();
}

void UiTest::AddLayout(const std::string& text)
{
    g_ldl->ParseText(text);
}

void UiTest::WritePicture(const std::string& name, u32 width, u32 height, u32 colour)
{
    ByteWriter file;
    file.Write(std::array<u8, 12> { 0, 0, 2 }); // colours as they are, not packed
    file.WriteU16(static_cast<u16>(width));
    file.WriteU16(static_cast<u16>(height));
    file.WriteU8(32);
    file.WriteU8(0);
    for (u32 i = 0; i < width * height; ++i)
        file.WriteU32(colour);
    WriteGameFile(name, std::string(file.GetBytes().begin(), file.GetBytes().end()));
}

u32 UiTest::ColorAt(i32 x, i32 y) const
{
    const ozu_Surface& screen = *m_ui.GetScreenSurface();
    u16 pixel = 0;
    std::memcpy(&pixel, screen.GetBits() + y * screen.GetPitch() + x * 2, sizeof(pixel));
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

// ---- frames ---------------------------------------------------------------------------------------------------

void UiTest::Run(u32 ms)
{
    for (u32 left = ms; left != 0;) {
        const u32 step = std::min(left, k_FrameMs);
        MachineTest::Run(step);
        RunFrame();
        left -= step;
    }
}

void UiTest::RunFrame()
{
    m_ui.TickAll(nullptr);
    std::vector<ozu_MouseEvent> events = ReadMouse();
    m_ui.ProcessMouse(events);
    m_ui.ProcessKeyboard();
    m_ui.RunPostedActions();
    m_ui.Present();
}

// Every change is an event; a mouse that rests reports that, too.
std::vector<ozu_MouseEvent> UiTest::ReadMouse()
{
    std::vector<ozu_MouseEvent> events;
    plat::Change change;
    while (m_mouse->Next(change) == plat::Read::Ok) {
        m_mouseState.time = change.time;
        switch (change.offset) {
        case plat::k_MouseX: m_mouseState.x += change.value; break;
        case plat::k_MouseY: m_mouseState.y += change.value; break;
        case plat::k_MouseWheel: m_mouseState.wheel += change.value; break;
        case plat::k_MouseButtons: m_mouseState.leftButton = static_cast<u32>(change.value); break;
        case plat::k_MouseButtons + 1: m_mouseState.rightButton = static_cast<u32>(change.value); break;
        default: break;
        }
        events.push_back(m_mouseState);
    }
    if (events.empty()) {
        m_mouseState.time = plat::NowMs();
        events.push_back(m_mouseState);
    }
    return events;
}

// ---- controls -------------------------------------------------------------------------------------------------

ControlTest::ControlTest()
    : m_window(OpenWindow(m_ui.GetRect()))
{
    m_ui.GetRegistry()->Register(&m_window, "window");
}

std::string ControlTest::MakeBlock(const std::string& attributes)
{
    const std::string name = "window.control" + std::to_string(++m_blocks);
    AddLayout(name + " {\nint\txpix\t10\nint\typix\t10\nint\twidthpix\t100\nint\theightpix\t20\n" + attributes + "}\n");
    return name;
}
