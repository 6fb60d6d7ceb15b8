// How often this test program has taken memory from the heap. A program that asks counts from its start.
#pragma once

#include <cstdint>

std::uint64_t CountAllocations();
