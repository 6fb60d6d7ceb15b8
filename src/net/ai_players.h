#pragma once

#include "net/message.h"
#include "net/packed_data.h"

// A player whom the game itself plays. Hosts add them, and tell the others.
class NetAIPlayer : public NetKey, public NetPackedData
{
public:
    const std::string& GetName() const { return m_name; }
    void SetName(std::string_view name) { m_name = name.substr(0, k_LongestName); }
    u8 GetFlag() const { return m_flag; } // the game knows what it means
    void SetFlag(u8 flag) { m_flag = flag; }

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    static constexpr std::size_t k_LongestName = 23;

    std::string m_name;
    u8 m_flag = 0;
};

class NetAIPlayers : public NetRecordList<NetAIPlayer>
{
public:
    const NetKeyData& NextKey(); // for one who is added here

    bool OnNetMessage(const NetMessage& message);    // true: it was about them
    bool OnRequest(const NetMessage& message) const; // answers a newcomer's introduction

private:
    NetKeyData m_lastKey = k_CounterStart;
};
