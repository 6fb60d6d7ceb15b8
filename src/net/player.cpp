/*
 * Keeps a copy of the library's player block and edits the blob inside it. The first blob byte
 * holds flags and the rest is profile data, so each setter changes its own part and keeps
 * blobLength in step.
 */
#include "net/player.h"

#include "net/delta.h"

#include <algorithm>

NetPlayer::NetPlayer()
    : NetKey(NetKeyData::OfPlayer(k_NoPlayer))
{
    m_block.id = k_NoPlayer;
    m_block.blobLength = 1;
}

NetPlayer::NetPlayer(const veln::PlayerFields& block, u32 deltaFlags, u16 ping)
    : NetKey(NetKeyData::OfPlayer(block.id))
    , m_deltaFlags(deltaFlags)
    , m_ping(ping)
{
    SetBlock(block);
}

NetPlayer::NetPlayer(const NetDelta& delta)
    : NetPlayer(delta.GetObject<veln::PlayerFields>(), delta.flags, delta.ping)
{ }

void NetPlayer::SetBlock(const veln::PlayerFields& block)
{
    m_block = block;
    veln::Clean(&m_block);
}

std::span<const u8> NetPlayer::GetBlobData() const
{
    const std::span<const u8> blob = GetBlob();
    // An empty blob has no flags byte to skip, and an offset beyond its end would be undefined.
    return blob.subspan(std::min<std::size_t>(1, blob.size()));
}

void NetPlayer::SetBlobData(std::span<const u8> bytes)
{
    const std::size_t count = std::min(bytes.size(), sizeof m_block.blob - 1);
    std::copy_n(bytes.begin(), count, m_block.blob + 1);
    // The flags byte becomes part of the blob here, so it must not carry a leftover value.
    if (m_block.blobLength == 0)
        m_block.blob[0] = 0;
    m_block.blobLength = static_cast<u8>(count + 1);
}

void NetPlayer::SetFlags(u8 mask, u8 flags)
{
    const u8 old = m_block.GetFlags();
    m_block.blobLength = std::max<u8>(m_block.blobLength, 1);
    m_block.blob[0] = static_cast<u8>((old & ~mask) | (flags & mask));
}
