#pragma once

#include "net/game_record.h"

#include <array>

// The rules of a network game. The mission's name is not sent: everybody finds it in his own catalogue.
class nf_GameSetup : public NetGameRecord
{
public:
    static constexpr u16 k_UsualMaxPlayers = 10;

    nf_GameSetup() { Reset(); }
    explicit nf_GameSetup(const NetGameRecord& game) // without its description
        : NetGameRecord(static_cast<const NetGame&>(game))
    {
        Reset();
    }

    void Reset(); // the rules; the mission and what the session block tells stay, but for the number of players

    u32 GetGameType() const; // 0 to 4, or whatever a host sent
    void SetGameType(u32 type);
    bool GetStockVehiclesOnly() const;
    void SetStockVehiclesOnly(bool on);

    i32 GetScoreLimit() const { return m_scoreLimit; } // 0: none, as for the next ones
    void SetScoreLimit(i32 limit) { m_scoreLimit = limit; }
    i32 GetTimeLimit() const { return m_timeLimit; }
    void SetTimeLimit(i32 limit) { m_timeLimit = limit; }
    i32 GetKillLimit() const { return m_killLimit; }
    void SetKillLimit(i32 limit) { m_killLimit = limit; }
    i32 GetLives() const { return m_lives; }
    void SetLives(i32 lives) { m_lives = lives; }
    i32 GetMaxPlayerThreat() const { return m_maxPlayerThreat; }
    void SetMaxPlayerThreat(i32 threat) { m_maxPlayerThreat = threat; }
    bool GetFriendlyFire() const { return m_friendlyFire; }
    void SetFriendlyFire(bool on) { m_friendlyFire = on; }
    i32 GetVictoryCondition() const { return m_victoryCondition; }
    void SetVictoryCondition(i32 condition) { m_victoryCondition = condition; }
    bool GetValidWeapon(i32 kind) const { return m_validWeapon[kind] != 0; } // 0 to 5
    const std::array<u8, 6>& GetValidWeapons() const { return m_validWeapon; }
    void SetValidWeapon(i32 kind, bool isValid) { m_validWeapon[kind] = isValid; }

    // Of team 1 (0) and team 2 (1). Others have none.
    std::string GetCammoFile(i32 team) const;
    void SetCammoFile(i32 team, std::string_view file);

    u32 GetMissionCRC() const { return m_missionCRC; }
    void SetMissionCRC(u32 crc);                                        // set the game type first
    const std::string& GetMissionName() const { return m_missionName; } // empty: not on this machine
    const std::string& GetMissionText() const { return m_missionText; }

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    i32 m_scoreLimit = 0, m_timeLimit = 0, m_killLimit = 0, m_lives = 0;
    u8 m_difficulty = 1;
    i32 m_maxPlayerThreat = 0;
    bool m_friendlyFire = false;
    i32 m_victoryCondition = 0;
    std::array<std::string, 2> m_cammoFiles;
    std::array<u8, 6> m_validWeapon {};
    u32 m_missionCRC = 0;
    std::string m_missionText, m_missionName;
};

extern nf_GameSetup g_GameSetup; // the game that is edited, hosted or joined
