/*
 * Gives shell objects memory in which a pointer can still be asked about after its object is
 * deleted. New objects are placed one behind another in large chunks, and delete only marks the
 * header as dead, so the memory is not used again while the heap exists. IsLive finds the header
 * through the chunk's start bits. Plain buffers take another path: each is its own allocation, and
 * freeing it really releases it. CreateShellHeap must come first, as without a heap allocations
 * give null.
 */
#include "core/base/object.h"

#include "core/base/run_reset.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size) (static_cast<void>(address), static_cast<void>(size))
#endif

std::atomic<i32> g_nLiveObjects = 0;
static const RunReset k_Reset { [] { g_nLiveObjects = 0; } };

namespace {

constexpr std::size_t k_Grain = 16;
constexpr std::size_t k_ChunkSize = 4 << 20;

// Whole grains keep each header and object aligned and let one bit stand for a start: 40 becomes
// 48.
constexpr std::size_t RoundUp(std::size_t size)
{
    return (size + k_Grain - 1) / k_Grain * k_Grain;
}

struct FreeMemory
{
    void operator()(u8* memory) const { std::free(memory); }
};
using Memory = std::unique_ptr<u8, FreeMemory>; // zero-filled

Memory Allocate(std::size_t size)
{
    return Memory(static_cast<u8*>(std::calloc(size, 1)));
}

// Stands before each object.
struct alignas(k_Grain) Header
{
    std::size_t size;
    // Atomic, as IsLive may read it while another thread deletes the object.
    std::atomic<bool> live;
};

// Objects follow one another in a chunk. It has a bit for each grain that says whether an object begins there, so that
// a pointer to a base or a member finds its object too. Readers take no lock: handlers ask after every call.
class Chunk
{
public:
    Chunk(Memory memory, std::size_t size, const Chunk* older)
        : m_memory(std::move(memory))
        , m_size(size)
        , m_starts(std::make_unique<std::atomic<u64>[]>(size / k_Grain / 64 + 1))
        , m_older(older)
    { }

    const Chunk* GetOlder() const { return m_older; }
    bool HasRoom(std::size_t size) const { return m_size - m_used >= size + sizeof(Header); }
    bool Holds(const u8* address) const { return address >= m_memory.get() && address < m_memory.get() + m_size; }

    // The caller has checked HasRoom and holds the heap's lock. In a new chunk a 48-byte object
    // has its header at byte 0 and begins at byte 16, grain 1; the next begins at byte 80, grain
    // 5.
    void* Add(std::size_t size)
    {
        auto* header = new (m_memory.get() + m_used) Header { size, true };
        const std::size_t grain = m_used / k_Grain + sizeof(Header) / k_Grain;
        // Set after the header is built, so a reader that sees the bit finds a complete header.
        m_starts[grain / 64] |= u64 { 1 } << grain % 64;
        m_used += sizeof(Header) + size;
        return header + 1;
    }

    Header* Find(const u8* address) const
    {
        const std::size_t grain = static_cast<std::size_t>(address - m_memory.get()) / k_Grain;
        std::size_t word = grain / 64;
        // Keeps the bits up to the address's own grain. Byte 40 is in grain 2, so bits 0 to 2
        // stay; with starts at 1 and 5, only 1 is left.
        u64 bits = m_starts[word] & ~u64 { 0 } >> (63 - grain % 64);
        // A large object spans many words without a start, so the search goes back to the nearest
        // one.
        while (bits == 0 && word > 0)
            bits = m_starts[--word];
        // The address lies before the first object, in its header.
        if (bits == 0)
            return nullptr;
        // The highest bit left is the nearest start: for bit 1 in word 0, countl_zero gives 62 and
        // the start is grain 1.
        const std::size_t start = word * 64 + 63 - static_cast<std::size_t>(std::countl_zero(bits));
        return reinterpret_cast<Header*>(m_memory.get() + start * k_Grain) - 1;
    }

private:
    Memory m_memory;
    std::size_t m_size;
    std::size_t m_used = 0;
    std::unique_ptr<std::atomic<u64>[]> m_starts;
    const Chunk* m_older;
};

class ShellHeap
{
public:
    void* NewObject(std::size_t size)
    {
        size = RoundUp(size);
        const std::scoped_lock lock(m_lock);
        if (m_chunks.empty() || !m_chunks.back()->HasRoom(size)) {
            // An object too big for the usual chunk gets one of exactly its size. Only the newest
            // chunk is tried for room, so space left in older ones stays unused.
            const std::size_t chunkSize = std::max(k_ChunkSize, size + sizeof(Header));
            Memory memory = Allocate(chunkSize);
            if (memory == nullptr)
                return nullptr;
            m_chunks.push_back(std::make_unique<Chunk>(std::move(memory), chunkSize, m_newest));
            // Published last, when the chunk is complete, because Find reads it without the lock.
            m_newest = m_chunks.back().get();
        }
        return m_chunks.back()->Add(size);
    }

    Header* Find(const void* object) const
    {
        const auto* address = static_cast<const u8*>(object);
        // Follows the chunks' own links, since the vector may move its elements while another
        // thread adds a chunk.
        for (const Chunk* chunk = m_newest; chunk != nullptr; chunk = chunk->GetOlder()) {
            if (chunk->Holds(address))
                return chunk->Find(address);
        }
        return nullptr;
    }

    void* NewBuffer(std::size_t size)
    {
        Memory buffer = Allocate(size);
        void* address = buffer.get();
        const std::scoped_lock lock(m_lock);
        if (address != nullptr)
            m_buffers.emplace(address, std::move(buffer));
        return address;
    }

    void FreeBuffer(void* buffer)
    {
        const std::scoped_lock lock(m_lock);
        // Erasing the entry frees the memory through its deleter; an address not in the map does
        // nothing.
        m_buffers.erase(buffer);
    }

private:
    std::mutex m_lock;
    std::vector<std::unique_ptr<Chunk>> m_chunks;
    std::atomic<const Chunk*> m_newest = nullptr;
    std::map<void*, Memory> m_buffers;
};

std::unique_ptr<ShellHeap> g_pShellHeap;

} // namespace

bool CreateShellHeap()
{
    if (g_pShellHeap == nullptr)
        g_pShellHeap = std::make_unique<ShellHeap>();
    return true;
}

bool DestroyShellHeap()
{
    const bool existed = g_pShellHeap != nullptr;
    // Releases the memory of all objects and buffers without running the destructors of objects
    // still alive.
    g_pShellHeap.reset();
    return existed;
}

void* ShellHeapAlloc(std::size_t size) noexcept
{
    return g_pShellHeap != nullptr ? g_pShellHeap->NewBuffer(size) : nullptr;
}

void ShellHeapFree(void* memory) noexcept
{
    if (g_pShellHeap != nullptr)
        g_pShellHeap->FreeBuffer(memory);
}

void* ozu_Base::operator new(std::size_t size) noexcept
{
    // Being noexcept, a null result makes the new expression give null and skip the constructor.
    return g_pShellHeap != nullptr ? g_pShellHeap->NewObject(size) : nullptr;
}

void ozu_Base::operator delete(void* object) noexcept
{
    Header* header = g_pShellHeap != nullptr ? g_pShellHeap->Find(object) : nullptr;
    if (header == nullptr)
        return;
    header->live = false;
    // The header stays outside the poisoned region, as IsLive must still read it.
    ASAN_POISON_MEMORY_REGION(object, header->size);
}

bool IsLive(const void* object) noexcept
{
    if (object == nullptr)
        return false;
    const Header* header = g_pShellHeap != nullptr ? g_pShellHeap->Find(object) : nullptr;
    // Whatever the heap does not hold, such as an object on the stack, counts as live.
    return header == nullptr || header->live;
}
