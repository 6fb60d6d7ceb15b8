/*
 * Cuts what a connection brings into whole frames, taking from the buffer first and reading on
 * only when no whole frame is left there, so a frame may arrive in pieces.
 */
#include "net/dp/frames.h"

#include <utility>

namespace veln {

static constexpr std::size_t k_HeadSize = 3;

// A server has thousands of these: what one long answer needed is given back.
void FrameWriter::Clear()
{
    constexpr std::size_t k_Kept = 4096;
    if (m_bytes.capacity() > k_Kept)
        m_bytes = {};
    m_bytes.clear();
}

std::optional<ReadFrame> FrameReader::Take()
{
    const std::size_t left = m_bytes.size() - m_start;
    if (left < k_HeadSize)
        return std::nullopt;
    const u8* head = m_bytes.data() + m_start;
    // Low byte first: 0x2C 0x01 is 300 and passes, 0x01 0x02 is 513, one over the limit, and the
    // connection counts as lost from then on.
    const std::size_t size = head[0] | head[1] << 8;
    if (size > k_MostBody)
        m_lost = true;
    if (m_lost || left < k_HeadSize + size)
        return std::nullopt;
    m_start += k_HeadSize + size;
    return ReadFrame { static_cast<Frame>(head[2]), { head + k_HeadSize, size } };
}

std::optional<ReadFrame> FrameReader::Next(plat::Stream& stream)
{
    for (;;) {
        if (const auto frame = Take())
            return frame;
        if (m_lost)
            return std::nullopt;
        // Moving the bytes ends the life of the last body handed out, which points into this
        // buffer.
        m_bytes.erase(m_bytes.begin(), m_bytes.begin() + static_cast<std::ptrdiff_t>(m_start));
        m_start = 0;

        u8 room[2048];
        const auto count = stream.Receive(room);
        m_lost = !count;
        if (!count || *count == 0)
            return std::nullopt;
        m_arrival = true;
        m_bytes.insert(m_bytes.end(), room, room + *count);
    }
}

} // namespace veln
