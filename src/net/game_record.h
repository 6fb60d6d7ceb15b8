#pragma once

#include "net/message.h"
#include "net/packed_data.h"
#include "net/session.h"

// A game that travels between players and lies in "games.cfg". The host tells a game in two messages: the session block
// is its description, the flattened form its rules.
class NetGameRecord : public NetGame, public NetPackedData
{
public:
    static constexpr std::size_t k_LongestDescription = 127;

    NetGameRecord() = default;
    explicit NetGameRecord(const NetGame& game)
        : NetGame(game)
    { }

    const std::string& GetDescription() const { return m_description; }
    void SetDescription(std::string_view text) { m_description = text.substr(0, k_LongestDescription); }

    // Records of "games.cfg": the session block, then the flattened form. False: this is none; it may be half read.
    bool ReadFrom(ByteReader& file);
    void WriteTo(ByteWriter& file);

    bool OnNetMessage(const NetMessage& message);        // takes over what the host tells; true: it was that
    bool AnswerRequest(const NetMessage& message) const; // as the host: tells a newcomer; true: it was one
    i32 SendTo(u16 player) const;                        // the rules as they were last flattened

    // As the host: it becomes the current game, and all players hear of it. 1: one of the two messages failed.
    i32 Publish();

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    std::string m_description;
};
