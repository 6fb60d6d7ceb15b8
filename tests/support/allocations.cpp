/*
 * Replaces the global operators new and delete, so that each call of these two forms of new raises
 * one atomic counter before it turns to malloc.
 */
#include "support/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<std::uint64_t> g_Allocations = 0;

std::uint64_t CountAllocations()
{
    return g_Allocations;
}

void* operator new(std::size_t size)
{
    ++g_Allocations;
    // malloc may answer a size of 0 with null, which would pass for exhausted memory.
    if (void* memory = std::malloc(size != 0 ? size : 1))
        return memory;
    throw std::bad_alloc();
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++g_Allocations;
    return std::malloc(size != 0 ? size : 1);
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}
