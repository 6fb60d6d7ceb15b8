/*
 * Fills three fields of a LaunchRecord by name and reads them back from its raw bytes, so that a
 * shift in their layout fails the test.
 */
#include "kx3shell.h"

#include <gtest/gtest.h>

#include <cstring>

// A host reads the record as plain bytes at fixed offsets.
TEST(LaunchRecord, FieldsLieWhereAHostReadsThem)
{
    LaunchRecord record {};
    record.shell.playTitleMovie = 0x11223344;
    record.launch.single.instantAction.fireTeams = 5;
    record.launch.single.pilots[4].vehicle.weapons[6].hptype = 172;
    const auto* bytes = reinterpret_cast<const unsigned char*>(&record);

    // The last offset adds up to 264 + 504 + 2272 + 72 + 240 + 32 = 3384.
    const struct
    {
        std::size_t offset;
        std::uint32_t value;
    } k_Cases[] = {
        { 16 + 236, 0x11223344 },
        { 264 + 6204, 5 },
        { 264 + 504 + 4 * 568 + 72 + 6 * 40 + 32, 172 },
    };
    for (const auto& c : k_Cases) {
        std::uint32_t value;
        std::memcpy(&value, bytes + c.offset, 4);
        EXPECT_EQ(value, c.value) << "at " << c.offset;
    }
}
