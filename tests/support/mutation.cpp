/*
 * Feeds a reader one good sample and then many damaged ones, each in a fresh copy. Small samples
 * are damaged systematically, by cuts and changes of single bytes; larger ones get a fixed number
 * of random mutations. Nothing is judged here: the reader only has to come back.
 */
#include "support/mutation.h"

#include "support/bytes.h"

#include <algorithm>
#include <memory>
#include <random>

using plat::u8;
using Reader = std::function<void(std::span<const u8>)>;

// At this size the thorough way already takes 2048 cuts and up to 12288 changed bytes, and the
// number grows with the sample.
static constexpr std::size_t k_Small = 2048;
static constexpr int k_nMutations = 500;

// In memory of exactly that size, so that a step over the end is seen.
static void ReadCopy(std::span<const u8> bytes, const Reader& read)
{
    const auto copy = std::make_unique<u8[]>(bytes.size());
    std::ranges::copy(bytes, copy.get());
    read({ copy.get(), bytes.size() });
}

static void ReadAllDamages(std::span<const u8> sample, const Reader& read)
{
    for (std::size_t length = 0; length < sample.size(); length++)
        ReadCopy(sample.first(length), read);

    std::vector<u8> bytes(sample.begin(), sample.end());
    for (u8& byte : bytes) {
        const u8 good = byte;
        for (const int bad : { 0x00, 0xFF, 0x7F, good ^ 0x80, good + 1, good - 1 }) {
            byte = static_cast<u8>(bad);
            // A byte 0x00 skips the first candidate, and good - 1 wraps to 0xFF. The good value is
            // put back afterwards, so only one byte is wrong at a time.
            if (byte != good)
                ReadCopy(bytes, read);
        }
        byte = good;
    }
}

// Only samples above k_Small come here, so no limit given to below is zero.
static void ReadSomeDamages(std::span<const u8> sample, const Reader& read)
{
    // The fixed seed makes a failure come back in the next run.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    for (int i = 0; i < k_nMutations; i++) {
        std::vector<u8> bytes(sample.begin(), sample.end());
        // Headers and counts stand at the front: half of the damage goes there.
        const std::size_t reach = i % 2 ? bytes.size() : std::min<std::size_t>(bytes.size(), 256);
        // Changes one to four bytes; about two in three become random, the others 0xFF or 0.
        for (std::size_t n = 1 + below(4); n > 0; n--)
            bytes[below(reach)] = static_cast<u8>(below(3) ? random() : (below(2) ? 0xFF : 0));
        if (i % 8 == 0)
            bytes.resize(below(bytes.size()));
        ReadCopy(bytes, read);
    }
}

void ReadDamaged(std::span<const u8> sample, const Reader& read)
{
    ReadCopy(sample, read);
    sample.size() <= k_Small ? ReadAllDamages(sample, read) : ReadSomeDamages(sample, read);
}

void ReadDamaged(std::string_view sample, const Reader& read)
{
    ReadDamaged(Bytes(sample), read);
}
