/*
 * Lists the ports that the library reports for one transport; when the enumeration fails, the list
 * stays empty.
 */
#include "net/ports.h"

#include <algorithm>
#include <array>

NetCommPortList::NetCommPortList(const veln::dpFileInfo& transport)
{
    std::array<veln::dpPort, 10> ports {};
    i32 count = 0;
    if (veln::dpEnumPorts(transport, ports, &count) != 0)
        return;
    for (const veln::dpPort& port : std::span(ports).first(std::clamp<i32>(count, 0, ports.size())))
        Append(std::make_unique<NetCommPort>(port, 0, ""));
}
