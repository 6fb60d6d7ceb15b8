/*
 * Checks the short byte keys that name lists and records: how the counter makes new ones, which
 * message key fits which list key, and how a key is read from a packet. The keys hold at most 14
 * bytes, and the tests go up to that limit and past it.
 */
#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/key.h"

#include <gtest/gtest.h>

#include <algorithm>

static NetKeyData MakeKey(std::initializer_list<u8> bytes)
{
    return NetKeyData::From({ bytes.begin(), bytes.size() });
}

// The counter raises its last byte up to 0xff and then appends a 1, so 255 steps fill one byte.
// Step 255 gives { ff }, step 256 gives { ff, 1 }, and 14 * 255 = 3570 steps fill the whole key.
TEST(NetKey, CounterNeverRepeatsAndHoldsNoZero)
{
    NetKeyData key = k_CounterStart;
    std::vector<NetKeyData> keys;
    for (int i = 0; i < 3570; ++i) {
        key.Increment();
        EXPECT_EQ(std::ranges::count(key.GetBytes(), 0), 0);
        keys.push_back(key);
    }
    EXPECT_EQ(keys[0], MakeKey({ 1 }));
    EXPECT_EQ(keys[254], MakeKey({ 0xff }));
    EXPECT_EQ(keys[255], MakeKey({ 0xff, 1 }));
    EXPECT_EQ(key.length, 14);

    const NetKeyData last = key; // it is full: the next step must not write behind it
    key.Increment();
    EXPECT_EQ(key, last);
    EXPECT_EQ(key.length, 14);
}

TEST(NetKey, MessagesAreForTheListThatTheyName)
{
    const NetKeyData players = NetKeyData::OfPlayersIn(MakeKey({ 0, 0, 1, 7 }));
    const NetKeyData noSession = NetKeyData::OfPlayersIn({});
    const struct
    {
        const char* what;
        NetKeyData list, message;
        bool matches;
    } k_Cases[] = {
        { "the session's players", players, players, true },
        { "of players only the end counts", players, MakeKey({ 3, 1, 7 }), true },
        { "players of another session", players, MakeKey({ 3, 0, 0, 1, 8 }), false },
        { "no players", players, MakeKey({ 1, 0, 0, 1, 7 }), false },
        { "players, without a session", noSession, players, false },
        { "servers", MakeKey({ 10 }), MakeKey({ 10 }), true },
        { "a longer key", MakeKey({ 10 }), MakeKey({ 10, 5, 2 }), false },
        { "an empty key", players, {}, false },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(MatchesListKey(c.list, c.message), c.matches) << c.what;
}

TEST(NetKey, LengthFromOutsideStaysInTheKey)
{
    // The length comes in front of the 14 bytes and is clamped, not refused: -1 and -32768 give 0,
    // while 15 and 32767 give 14.
    for (const i16 length : { -1, -32768, 15, 32767 }) {
        ByteWriter writer;
        writer.Write(length);
        writer.WriteBytes(std::vector<u8>(14, 3));
        ByteReader reader(writer.GetBytes());
        const NetKeyData key = ReadNetKey(reader);
        EXPECT_EQ(key.length, length < 0 ? 0 : 14);
        EXPECT_FALSE(MatchesListKey({ 1, { 1 } }, key));
    }
}
