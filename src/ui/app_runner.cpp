/*
 * Makes the application window, alternates its messages and frames until it is quitting, and takes
 * it down. Start must come before Run, which otherwise returns k_Missing; Stop may come at any
 * time.
 */
#include "ui/app_runner.h"

#include "core/base/result.h"
#include "ui/app.h"

ozu_AppRunner::ozu_AppRunner() = default;

// The three option numbers are sizes: each vector starts with that many zero or empty entries. The
// accessors do not check the index.
ozu_AppRunner::ozu_AppRunner(i32* result, plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth,
    u32 intOptions, u32 floatOptions, u32 stringOptions)
    : m_hostWindow(hostWindow)
    , m_name(name)
    , m_width(width)
    , m_height(height)
    , m_depth(depth)
    , m_intOptions(intOptions)
    , m_floatOptions(floatOptions)
    , m_stringOptions(stringOptions)
{
    *result = result::k_Ok;
}

// Defined here because deleting m_app needs the complete ozu_App, which the header merely
// declares.
ozu_AppRunner::~ozu_AppRunner() = default;

i32 ozu_AppRunner::CreateApp(
    plat::WindowId hostWindow, const char* name, u32 width, u32 height, u32 depth, bool exclusive)
{
    i32 result = result::k_Ok;
    m_app = std::make_unique<ozu_App>(&result, hostWindow, this, name, width, height, depth, exclusive);
    return result;
}

i32 ozu_AppRunner::DestroyApp()
{
    if (m_app == nullptr)
        return result::k_Missing;
    m_app.reset();
    return result::k_Ok;
}

i32 ozu_AppRunner::Start()
{
    if (m_app != nullptr)
        return result::k_Ok;

    // CreateApp is virtual, so a subclass can supply its own application class before Startup
    // runs.
    const i32 result = CreateApp(m_hostWindow, m_name.c_str(), m_width, m_height, m_depth, false);
    return result == result::k_Ok ? m_app->Startup() : result;
}

i32 ozu_AppRunner::Stop()
{
    if (m_app != nullptr) {
        // Called while the object is whole, so a subclass's Shutdown runs; the destructor would
        // reach just the base version.
        m_app->Shutdown();
        DestroyApp();
    }
    return result::k_Ok;
}

i32 ozu_AppRunner::Run()
{
    if (m_app == nullptr)
        return result::k_Missing;

    // The test comes last: at least one pass runs, and the frame after a quit request is still
    // drawn.
    do {
        m_app->ProcessMessages();
        m_app->RunFrame();
    } while (!m_app->IsQuitting());
    return result::k_Ok;
}
