// What tests of windows and controls stand on. Machine, window and time come from MachineTest.
#pragma once

#include "media/input/direct_keyboard.h"
#include "media/input/direct_mouse.h"
#include "media/pixels/blitter.h"
#include "media/resources/file_formats.h"
#include "support/machine_test.h"
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

// A UI root of 640 x 480 on the machine's screen, with a blitter, mouse, keyboard and an empty layout. While time
// passes, a frame runs every ten milliseconds and at the end. The pointer has no picture, so that it covers nothing.
class UiTest : public MachineTest
{
protected:
    explicit UiTest(plat::HeadlessMachine::Options options = {});
    ~UiTest() override;

    void Run(u32 ms) override;
    void RunFrame() { m_ui.RunFrame(); }

    // Layout text: "panel {\n\tint\twidthpix\t100\n}\n".
    void AddLayout(const std::string& text);

    // A picture of one colour, 0xAARRGGBB, as a TGA file of the game. The second form asks for each pixel.
    void WritePicture(const std::string& name, u32 width, u32 height, u32 colour);
    void WritePicture(
        const std::string& name, u32 width, u32 height, const std::function<u32(u32 x, u32 y)>& getColour);

    // Makes a library object that goes away with the test, unless somebody deletes it first. Fails when it reports an
    // error.
    template <class T, class... Args> T& New(Args&&... args)
    {
        i32 result = result::k_Ok;
        T* object = ::Make<T>(&result, std::forward<Args>(args)...);
        if (object == nullptr)
            throw std::runtime_error("the object reports " + std::to_string(result));
        return Keep(object);
    }

    // The same for one that somebody else has made.
    template <class T> T& Keep(T* object)
    {
        m_objects.push_back(object);
        return *object;
    }

    void DeleteObjects(); // before the test ends, where something that they use goes earlier

    // What the UI root composed, 0xRRGGBB with five bits a channel.
    u32 ColorAt(i32 x, i32 y) const;

    ozu_Window& OpenWindow(const RECT& rect, u32 layer = 0); // on the screen

private:
    static ozu_UI& MakeUI(plat::WindowId window);

protected:
    ozu_UI& m_ui;

private:
    std::vector<ozu_Base*> m_objects;
    std::unique_ptr<ozu_Blitter> m_blitter;
    std::unique_ptr<ozu_FileFormats> m_formats;
    std::unique_ptr<ozu_DirectKeyboard> m_keyboard;

protected:
    std::unique_ptr<ozu_DirectMouse> m_mouse;
};

// A window over the whole screen for controls, and a memory of what they report.
class ControlTest : public UiTest
{
protected:
    explicit ControlTest(plat::HeadlessMachine::Options options = {});

    // Builds a control from a layout block with these attributes ("int\tperiod\t100\n") and puts it into the window.
    // Unless they say otherwise, it is 100 x 20 and lies at (10, 10). Child blocks may follow the attributes.
    template <class T> T& Make(const std::string& attributes = {})
    {
        const std::string block = MakeBlock(attributes);
        T* control = nullptr;
        if constexpr (std::is_constructible_v<T, i32*, i32, const char*, ozu_ControlCallback, ozu_Action*>)
            control = &New<T>(ozu_UniqueId(), block.c_str(), nullptr, &m_recorder);
        else
            control = &New<T>(ozu_UniqueId(), block.c_str());
        m_window.AddChild(control);
        return *control;
    }

    struct Report
    {
        ozu_Control* control;
        i32 event;
        std::intptr_t data;
        bool operator==(const Report&) const = default;
    };

    using Reports = std::vector<Report>;

    // What the controls have reported since the last question.
    Reports TakeReports() { return std::exchange(m_recorder.reports, {}); }
    Reports TakeActs();            // the same without the pointer's coming and going
    std::vector<i32> TakeEvents(); // of those acts

private:
    struct Recorder : ozu_Action
    {
        void Execute(ozu_Control* control, i32 event, std::intptr_t data) override
        {
            reports.push_back({ control, event, data });
        }
        Reports reports;
    };

    std::string MakeBlock(const std::string& attributes);

    i32 m_blocks = 0;

protected:
    ozu_Window& m_window;
    Recorder m_recorder;
};
