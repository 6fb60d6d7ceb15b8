#include "platform/platform.h"
#include "platform/sdl/sdl_machine.h"

#include <utility>

namespace plat {

// Not destroyed at exit: when the display goes away, it is the machine's own thread that ends the program.
static Machine* g_Machine;

Machine& Current()
{
    return *g_Machine;
}

void Install(std::unique_ptr<Machine> machine)
{
    delete std::exchange(g_Machine, nullptr);
    g_Machine = machine.release();
}

DefaultMachine::DefaultMachine()
    : m_installed(!g_Machine)
{
    if (m_installed)
        Install(MakeSdlMachine());
}

DefaultMachine::~DefaultMachine()
{
    if (m_installed)
        Install(nullptr);
}

} // namespace plat
