// kx3host loads the shell's library as a game would.
#include "host/host.h"

#include <SDL.h>
#include <dlfcn.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <iterator>
#include <memory>

namespace {

// Where the shell runs when it shall not open a window itself.
class OwnWindow
{
public:
    explicit OwnWindow(bool fullScreen)
    {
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

// Without one the shell ends as if the player had left it.
static bool HasScreen()
{
    const bool mayHaveWayland = std::getenv("XDG_RUNTIME_DIR") != nullptr; // or it complains by itself
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");                         // Ctrl+C ends the program
    SDL_SetHint(SDL_HINT_VIDEODRIVER, mayHaveWayland ? "x11,wayland,KMSDRM" : "x11,KMSDRM"); // never one nobody sees
    const bool hasScreen = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (hasScreen)
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    else
        std::cerr << "There is no screen to show the game on. Start it from a desktop.\n";
    return hasScreen;
}

static std::optional<std::int32_t> AskHowItEnded(const LaunchRecord& record, std::uint32_t window)
{
    constexpr int k_Left = -1;
    constexpr SDL_MessageBoxButtonData k_Buttons[] = {
        { SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 2, "Success" },
        { 0, 1, "Partly" },
        { 0, 0, "Failure" },
        { SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, k_Left, "Leave" },
    };
    constexpr SDL_MessageBoxColorScheme k_Colours
        = { { { 32, 40, 56 }, { 208, 216, 224 }, { 88, 112, 136 }, { 24, 32, 40 }, { 248, 168, 48 } } };
    const std::string text = DescribeMission(record) + "\nHow did it end?"; // Latin-1
    const std::unique_ptr<char, decltype(&SDL_free)> question(
        SDL_iconv_string("UTF-8", "ISO-8859-1", text.c_str(), text.size() + 1), SDL_free);
    const SDL_MessageBoxData box { SDL_MESSAGEBOX_INFORMATION | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
        SDL_GetWindowFromID(window), "A game on paper", question.get(), std::size(k_Buttons), k_Buttons, &k_Colours };
    int answer = k_Left;
    SDL_InitSubSystem(SDL_INIT_VIDEO); // or the box stands in the middle of all monitors, across two of them
    if (SDL_ShowMessageBox(&box, &answer) != 0)
        std::cerr << "Nobody can be asked how it ended: " << SDL_GetError() << "\n";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return answer == k_Left ? std::nullopt : std::optional(answer);
}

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
    if (shell == nullptr || !HasScreen())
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
    const std::uint32_t id = window ? window->GetId() : 0;
    const auto ask = [id](const LaunchRecord& record) { return AskHowItEnded(record, id); };
    return RunHost(*options, shell, id, std::cout, ask) ? 0 : 1;
}
