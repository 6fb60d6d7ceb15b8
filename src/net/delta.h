#pragma once

#include "net/dp/blocks.h"
#include "net/message.h"

#include <cstring>
#include <optional>

// k_ObjectChanged and what it is turned into: a server, session or player appeared, changed or went.
struct NetDelta
{
    explicit NetDelta(const NetMessage& message);

    bool IsAbout(veln::ObjectClass objects) const { return set.bytes[0] == objects; }
    // The object: one of the blocks of net/dp/blocks.h. What is missing is zero.
    template <class Block> Block GetObject() const
    {
        Block block {};
        if (!bytes.empty())
            std::memcpy(&block, bytes.data(), std::min(bytes.size(), sizeof block));
        return block;
    }

    u16 ping = 0;
    u32 flags = 0; // veln::DeltaFlag
    veln::Change change {};
    NetKeyData set, object; // of the list and of the object
    std::span<const u8> bytes;
};

// The player who has left the open session, where the library tells of one.
std::optional<u16> FindWhoLeft(const NetMessage& message);
