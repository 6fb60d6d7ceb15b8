/*
 * Packs 5000 bytes with zlib and checks that Unpack gives back their count and content, with the
 * method's name in either case. An unknown method, too small an output and cut, empty or damaged
 * input must give no value.
 */
#include "platform/platform.h"

#include <gtest/gtest.h>

#include <zlib.h>

using plat::u8;

TEST(Unpack, GivesTheBytesOrNothing)
{
    std::vector<u8> plain(5000);
    for (std::size_t i = 0; i < plain.size(); i++)
        plain[i] = static_cast<u8>(i * i >> 5);
    std::vector<u8> packed(compressBound(plain.size()));
    // compress reads the room from size and leaves the packed length there.
    uLongf size = packed.size();
    ASSERT_EQ(compress(packed.data(), &size, plain.data(), plain.size()), Z_OK);
    packed.resize(size);

    std::vector<u8> out(6000);
    EXPECT_EQ(plat::Unpack("zlib", out, packed), plain.size());
    EXPECT_TRUE(std::equal(plain.begin(), plain.end(), out.begin()));
    EXPECT_EQ(plat::Unpack("ZLIB", out, packed), plain.size());

    EXPECT_FALSE(plat::Unpack("lzss", out, packed));
    EXPECT_FALSE(plat::Unpack("", out, packed));
    EXPECT_FALSE(plat::Unpack("zlib", std::span(out).first(4999), packed));
    EXPECT_FALSE(plat::Unpack("zlib", out, std::span(packed).first(size - 1)));
    EXPECT_FALSE(plat::Unpack("zlib", out, {}));
    packed[size / 2] ^= 0xFF;
    EXPECT_FALSE(plat::Unpack("zlib", out, packed));
}
