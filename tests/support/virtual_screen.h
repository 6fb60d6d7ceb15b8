// A display that nobody sees, for tests that open real windows.
#pragma once

#include <string>

#include <sys/types.h>

class VirtualScreen
{
public:
    VirtualScreen(); // SDL's windows of this process appear on it from now on
    ~VirtualScreen();

    unsigned GetColor(int x, int y) const; // what it shows there, as 0xRRGGBB

    // What a person does, as a line of xdotool commands: "mousemove 20 20 click 1".
    void Do(const std::string& commands) const;

    // The window's number for those commands. Waits until it is shown.
    std::string FindWindow(const std::string& title) const;
    void PressCloseButton(const std::string& title) const;

    void Break(); // as when a session ends under its programs

    static constexpr int k_Width = 1400, k_Height = 1000;

private:
    VirtualScreen(const VirtualScreen&) = delete;
    VirtualScreen& operator=(const VirtualScreen&) = delete;

    std::string m_folder;
    pid_t m_server = 0;
    const unsigned char* m_memory = nullptr; // the picture, as the server keeps it in a file
    std::size_t m_size = 0;
};
