// kx3host loads the shell's library as a game would.
#include "host/host.h"

#include <SDL.h>
#include <dlfcn.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>

namespace {

// Where the shell runs when it shall not open a window itself.
class OwnWindow
{
public:
    explicit OwnWindow(bool fullScreen)
    {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");           // Ctrl+C ends the program
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,KMSDRM"); // never a screen that nobody sees
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
            SDL_DisplayMode size { .w = 1280, .h = 960 };
            if (fullScreen) // where no window manager stretches it, this size covers the screen
                SDL_GetDesktopDisplayMode(0, &size);
            m_window = SDL_CreateWindow("kx3host", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.w, size.h,
                fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : SDL_WINDOW_RESIZABLE);
        }
        if (m_window == nullptr)
            std::cerr << "There is no window to run in: " << SDL_GetError() << "\n";
    }
    OwnWindow(const OwnWindow&) = delete;
    OwnWindow& operator=(const OwnWindow&) = delete;
    ~OwnWindow()
    {
        if (m_window != nullptr)
            SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    std::uint32_t GetId() const { return m_window != nullptr ? SDL_GetWindowID(m_window) : 0; }

private:
    SDL_Window* m_window = nullptr;
};

} // namespace

static ShellEntry LoadShell()
{
    const auto library = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libkx3shell.so";
    void* handle = dlopen(library.c_str(), RTLD_NOW);
    void* entry = handle != nullptr ? dlsym(handle, "ShellMain") : nullptr;
    if (entry == nullptr)
        std::cerr << "The shell cannot be loaded: " << dlerror() << "\n";
    return reinterpret_cast<ShellEntry>(entry);
}

int main(int count, char** arguments)
{
    const auto options = ReadHostOptions(count, arguments, false);
    if (!options)
        return 1;
    const ShellEntry shell = LoadShell();
    if (shell == nullptr)
        return 1;
    if (chdir(options->game.c_str()) != 0) {
        std::cerr << "There is no folder " << options->game << "\n";
        return 1;
    }
    // A full screen is a window of the host's that covers it.
    std::optional<OwnWindow> window;
    if (options->ownWindow || options->fullScreen)
        window.emplace(options->fullScreen);
    if (window && window->GetId() == 0)
        return 1;
    return RunHost(*options, shell, window ? window->GetId() : 0, std::cout) ? 0 : 1;
}
