/*
 * Runs an Xvfb server as a child process and points this process at it through the environment, so
 * the object has to exist before SDL opens its video. The server keeps its screen in a file, which
 * is mapped into memory; GetColor reads pixels there without asking the server. Input goes out
 * through xdotool, while windows are found and closed over short Xlib connections of their own.
 */
#include "support/virtual_screen.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Places in the header of the picture's file, in words.
enum { k_HeaderSize = 0, k_RowBytes = 12, k_Colours = 19 };
constexpr int k_ColourSize = 12;

// The header's words have their highest byte first, whatever the machine: 00 00 00 A0 is 160.
unsigned Word(const unsigned char* memory, int index)
{
    const unsigned char* word = memory + 4 * index;
    return unsigned { word[0] } << 24 | word[1] << 16 | word[2] << 8 | word[3];
}

} // namespace

VirtualScreen::VirtualScreen()
{
    char folder[] = "/tmp/virtual_screen_XXXXXX";
    m_folder = ::mkdtemp(folder);
    const std::string size = std::to_string(k_Width) + "x" + std::to_string(k_Height) + "x24";

    // The server picks a free display number itself and writes it into this pipe once it is ready
    // for clients.
    int number[2];
    if (::pipe(number) < 0)
        throw std::runtime_error("no pipe for the display's number");
    // The child asks for SIGTERM when its parent dies, so that a crashed test leaves no server
    // behind. If Xvfb cannot be run, _exit leaves without the parent's exit handlers.
    m_server = ::fork();
    if (m_server == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGTERM);
        ::dup2(::open("/dev/null", O_WRONLY), STDERR_FILENO);
        ::execlp("Xvfb", "Xvfb", "-displayfd", std::to_string(number[1]).c_str(), "-screen", "0", size.c_str(),
            "-fbdir", m_folder.c_str(), "-nolisten", "tcp", nullptr);
        ::_exit(127);
    }
    ::close(number[1]);
    char display[16] = ":";
    // The parent's own writing end is closed by now, so a child that dies without a word ends this
    // read with 0 instead of blocking it. At most 14 characters arrive behind the colon and the
    // last byte stays 0; the newline is cut off below, ":99\n" to ":99".
    const bool started = ::read(number[0], display + 1, sizeof display - 2) > 0;
    ::close(number[0]);
    if (!started)
        throw std::runtime_error("Xvfb does not start: is it installed?");
    *std::find(display, std::end(display) - 1, '\n') = 0;
    ::setenv("DISPLAY", display, 1);
    ::setenv("SDL_VIDEODRIVER", "x11", 1);
    // SDL would look for a session bus by starting a program, and the address sanitizer may hang in the fork.
    ::setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);

    const std::string picture = m_folder + "/Xvfb_screen0";
    m_size = std::filesystem::file_size(picture);
    const int file = ::open(picture.c_str(), O_RDONLY);
    // Shared, so that what the server draws later shows up here. The mapping outlives the
    // descriptor.
    m_memory = static_cast<const unsigned char*>(::mmap(nullptr, m_size, PROT_READ, MAP_SHARED, file, 0));
    ::close(file);
}

void VirtualScreen::Break()
{
    // A second call does nothing, which lets the destructor follow an earlier Break. The picture
    // stays mapped until the destructor.
    if (m_server > 0) {
        ::kill(m_server, SIGTERM);
        ::waitpid(m_server, nullptr, 0);
        // Only after waitpid, when the server can no longer write there.
        std::filesystem::remove_all(m_folder);
    }
    m_server = 0;
}

VirtualScreen::~VirtualScreen()
{
    ::munmap(const_cast<unsigned char*>(m_memory), m_size);
    Break();
}

unsigned VirtualScreen::GetColor(int x, int y) const
{
    // Behind the header lies a table of colours, then the rows. With a header of 160 bytes and 256
    // colours the rows begin at 160 + 256 * 12 = 3232.
    const unsigned char* rows
        = m_memory + Word(m_memory, k_HeaderSize) + std::size_t { Word(m_memory, k_Colours) } * k_ColourSize;
    // Four bytes a pixel: blue, green, red and one unused. x and y are not checked against the
    // screen's size.
    const unsigned char* pixel = rows + std::size_t { Word(m_memory, k_RowBytes) } * y + 4 * x;
    return unsigned { pixel[2] } << 16 | pixel[1] << 8 | pixel[0];
}

void VirtualScreen::Do(const std::string& commands) const
{
    // A shell splits this line, so a text with blanks in it needs its own quotes.
    if (std::system(("xdotool " + commands + " > /dev/null").c_str()) != 0)
        throw std::runtime_error("xdotool failed: " + commands);
}

std::string VirtualScreen::FindWindow(const std::string& title) const
{
    Display* display = ::XOpenDisplay(nullptr);
    Window found = 0;
    // Looks at once, then every 10 ms, for about ten seconds in all.
    for (int i = 0; i < 1000 && !found; ++i) {
        ::usleep(i ? 10'000 : 0);
        ::XGrabServer(display); // no window goes while it is asked for its name
        Window root, parent, *windows = nullptr;
        unsigned count = 0;
        ::XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
        // Only direct children of the root window are looked at, which is enough where no window
        // manager puts frames around them. They come from the bottom up, so of several with this
        // title the topmost is taken.
        for (unsigned n = 0; n < count; ++n) {
            XTextProperty name {};
            XWindowAttributes now {};
            ::XGetWMName(display, windows[n], &name);
            ::XGetWindowAttributes(display, windows[n], &now);
            if (name.value && reinterpret_cast<char*>(name.value) == title && now.map_state == IsViewable)
                found = windows[n];
            ::XFree(name.value);
        }
        ::XFree(windows);
        ::XUngrabServer(display);
        ::XFlush(display); // or nobody else gets on
    }
    ::XCloseDisplay(display);
    if (!found)
        throw std::runtime_error("no window comes up with the title " + title);
    return std::to_string(found);
}

// There is no window manager on this screen to draw a button: this is what it would send.
void VirtualScreen::PressCloseButton(const std::string& title) const
{
    const Window window = std::stoul(FindWindow(title));
    Display* display = ::XOpenDisplay(nullptr);
    XEvent event {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = ::XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    // A request and no force: the program gets the message and decides itself whether to close.
    // XCloseDisplay sends what is still queued.
    event.xclient.data.l[0] = static_cast<long>(::XInternAtom(display, "WM_DELETE_WINDOW", False));
    ::XSendEvent(display, window, False, NoEventMask, &event);
    ::XCloseDisplay(display);
}
