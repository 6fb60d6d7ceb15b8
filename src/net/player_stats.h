// What players achieved in a game. Everybody tells the others his own.
#pragma once

#include "net/message.h"
#include "net/packed_data.h"

#include <array>

// Keeps all that was received, also what only PlayerStatRecord reads.
class NetPlayerStat : public NetKey, public NetPackedData
{
public:
    NetPlayerStat()
        : NetKey(NetKeyData::OfPlayer(0))
    { }

    const std::string& GetName() const { return m_name; }
    void SetName(std::string_view name) { m_name = name.substr(0, k_LongestName); }
    u8 GetTeam() const { return m_team; }
    void SetTeam(u8 team) { m_team = team; }
    u16 GetPlayerId() const { return static_cast<u16>(GetKeyData().bytes[0] | GetKeyData().bytes[1] << 8); }
    void SetPlayerId(u16 id) { SetKeyData(NetKeyData::OfPlayer(id)); }

    // These two also change the flattened form.
    bool GetMadeHere() const { return m_isMadeHere; } // not received
    void SetMadeHere(bool isMadeHere);
    bool GetDeparted() const { return m_hasDeparted; } // has left the session
    void SetDeparted(bool hasDeparted);

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    static constexpr std::size_t k_LongestName = 23;

    std::string m_name;
    u8 m_team = 0;
    bool m_isMadeHere = true, m_hasDeparted = false;
};

// With the counters that the tables show.
class PlayerStatRecord : public NetPlayerStat
{
public:
    PlayerStatRecord() = default;
    explicit PlayerStatRecord(const NetPlayerStat& stat); // from its flattened form

    i32 GetCounter1() const { return m_counters[0]; }
    i32 GetCounter2() const { return m_counters[1]; }
    i32 GetCounter3() const { return m_counters[2]; }
    i32 GetCounter4() const { return m_counters[3]; }
    i32 GetScore() const { return m_counters[4]; }
    i32 GetCounter6() const { return m_counters[5]; }
    i32 GetCounter7() const { return m_counters[6]; }
    i32 GetCounter8() const { return m_counters[7]; }
    i32 GetCounter9() const { return m_counters[8]; }
    i32 GetTimeSeconds() const { return m_counters[9]; }
    void SetCounter(i32 number, i32 value) { m_counters[number - 1] = value; } // 1 to 10, as above

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    std::array<i32, 10> m_counters {};
};

class NetPlayerStats : public NetRecordList<NetPlayerStat>
{
public:
    // True: it was about them. News of a player who is listed becomes k_StatisticsChanged.
    bool OnNetMessage(NetMessage& message);
    bool OnRequest(const NetMessage& message) const; // answers a newcomer's introduction
    void MarkDeparted(u16 playerId);                 // and tells the windows

private:
    void Take(NetMessage& message);
};
