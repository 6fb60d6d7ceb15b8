#include "platform/platform.h"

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

} // namespace plat
