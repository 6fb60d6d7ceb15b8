// The outermost object of a program: keeps its start-up parameters and options, owns the application window and runs
// it until somebody asks to quit.
#pragma once

#include "core/base/heap_string.h"

#include <memory>
#include <vector>

class ozu_App;

class ozu_AppRunner
{
public:
    ozu_AppRunner();
    // A host window of 0: the program opens its own. The options get their meaning from the subclass.
    ozu_AppRunner(i32* result, plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth,
        u32 intOptions, u32 floatOptions, u32 stringOptions);
    ozu_AppRunner(const ozu_AppRunner&) = delete;
    ozu_AppRunner& operator=(const ozu_AppRunner&) = delete;
    virtual ~ozu_AppRunner();

    virtual i32 CreateApp(
        plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, bool exclusive);
    virtual i32 DestroyApp();
    virtual i32 Start(); // makes and starts the application window unless there is one
    virtual i32 Stop();
    virtual i32 Run(); // returns when the application window is quitting

    ozu_App* GetApp() const { return m_app.get(); }

    u32 SetIntOption(u32 index, u32 value) { return m_intOptions[index] = value; }
    u32 GetIntOption(u32 index) const { return m_intOptions[index]; }
    f32 SetFloatOption(u32 index, f32 value) { return m_floatOptions[index] = value; }
    f32 GetFloatOption(u32 index) const { return m_floatOptions[index]; }
    HeapString& SetStringOption(u32 index, const char* text) { return m_stringOptions[index] = text; }
    HeapString& GetStringOption(u32 index) { return m_stringOptions[index]; }
    const HeapString& GetStringOption(u32 index) const { return m_stringOptions[index]; }
    bool HasStringOption(u32 index) const { return m_stringOptions[index].c_str() != nullptr; }

protected:
    std::unique_ptr<ozu_App> m_app;
    plat::WindowId m_hostWindow = 0;
    HeapString m_name; // of the window, too
    u32 m_width = 0, m_height = 0;
    u32 m_depth = 0;

private:
    std::vector<u32> m_intOptions;
    std::vector<f32> m_floatOptions;
    std::vector<HeapString> m_stringOptions;
};
