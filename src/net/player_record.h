#pragma once

#include "net/packed_data.h"
#include "net/player.h"

// A player with what he tells about himself.
class NetPlayerRecord : public NetPlayer, public NetPackedData
{
public:
    static constexpr std::size_t k_LongestDescription = 127;

    NetPlayerRecord() = default;
    explicit NetPlayerRecord(const NetPlayer& player)
        : NetPlayer(player)
    { }

    const std::string& GetDescription() const { return m_description; }
    void SetDescription(std::string_view text) { m_description = text.substr(0, k_LongestDescription); }

    // Records of "players.cfg": the player's block, then the flattened form. False: this is none; it may be half read.
    bool ReadFrom(ByteReader& file);
    void WriteTo(ByteWriter& file);

    i32 Publish(); // it becomes the local player, as the others see him; 1: the library refuses

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    std::string m_description;
};
