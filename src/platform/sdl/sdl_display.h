#pragma once

#include <map>

#include "platform/sdl/sdl_picture.h"
#include "platform/sdl/sdl_thread.h"

namespace plat {

// The pictures of all windows. A window keeps its last one when the screen is closed.
class SdlDisplay final : public Display
{
public:
    // A window with data of this name is the program's own. For an exclusive screen it covers everything; a host's
    // window stays as the host made it.
    static constexpr char k_OwnWindow[] = "kx3shell";

    explicit SdlDisplay(SdlThread& thread)
        : m_thread(thread)
    { }

    u32 Level() const override;
    u32 OfferedDepth(bool) const override { return 16; }
    std::vector<Adapter> Adapters() const override;
    std::unique_ptr<Screen> Open(WindowId, const Mode&, bool exclusive) override;

    // For the platform thread.
    u32 Show(); // what changed; returns in how many ms it wants to be called again at the latest
    void OnWindowEvent(const SDL_WindowEvent&);
    void Forget(WindowId);
    SdlPicture* PictureOf(WindowId) const;               // null: none yet
    Rect VisibleRect(SDL_Window*) const;                 // of its picture, or of the window where it has none
    WindowId MainWindow() const { return m_mainWindow; } // 0: none has a picture

private:
    SdlThread& m_thread;
    std::map<WindowId, std::shared_ptr<SdlPicture>> m_pictures;
    WindowId m_mainWindow = 0; // the one that got a picture last
};

} // namespace plat
