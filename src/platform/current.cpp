#include "platform/platform.h"
#include "platform/sdl/sdl_machine.h"

namespace plat {

static std::unique_ptr<Machine> g_Machine;

Machine& Current()
{
    return *g_Machine;
}

void Install(std::unique_ptr<Machine> machine)
{
    g_Machine = std::move(machine);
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
