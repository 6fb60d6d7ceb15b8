/*
 * Puts the parts of the headless machine together around one journal and one clock, and opens
 * films from the machine's own files.
 */
#include "platform/headless/headless_machine.h"

#include "platform/film.h"

namespace plat {

HeadlessMachine::HeadlessMachine()
    : HeadlessMachine(Options {})
{ }

// The order of declaration in the class decides what is built first, not this list. The player
// takes the display's picture and other parts take the journal or the clock, so these must stay
// declared before their users.
HeadlessMachine::HeadlessMachine(Options options)
    : m_journal(options.keepsTrace)
    , m_clock(m_journal, options.realTime)
    , m_input(m_clock)
    , m_windows(m_journal, m_clock, m_input, options.windows)
    , m_display(m_journal, options.display)
    , m_sound(m_journal, m_clock)
    , m_files(options.root)
    , m_network(m_journal, m_clock)
    , m_player(m_journal, m_windows, m_input, m_display.GetPicture())
    , m_memory(options.memory)
    , m_realTime(options.realTime)
{ }

std::unique_ptr<Film> HeadlessMachine::OpenFilm(std::string_view path, bool green6)
{
    // An empty host path gives null before the journal notes anything.
    const std::string host = m_files.HostPath(path);
    if (host.empty())
        return nullptr;
    m_journal.Note("film %.*s", static_cast<int>(path.size()), path.data());
    return OpenFilmFile(host, green6, m_sound, m_clock, m_realTime ? Decoding::Ahead : Decoding::WhenAsked);
}

} // namespace plat
