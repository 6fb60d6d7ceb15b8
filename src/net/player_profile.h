#pragma once

#include "net/player_record.h"

// A player as he plays: who he is, and which machine he brings. The others see the two threat values at once, in his
// blob, and the rest when they ask for his data.
class NetPlayerProfile : public NetPlayerRecord
{
public:
    NetPlayerProfile() = default;
    explicit NetPlayerProfile(const NetPlayer& player)
        : NetPlayerRecord(player)
    { }

    // The chassis, by its place or its value in g_GearCatalog.
    i32 GetGearIndex() const { return m_gearIndex; } // -1: not in the catalogue
    void SetGearIndex(i32 index);                    // -1 where there is none; name and value stay
    u32 GetGearValue() const { return m_gearValue; }
    void SetGearValue(u32 value);
    const std::string& GetGearName() const { return m_gearName; }
    void SetGearName(std::string_view name) { m_gearName = name.substr(0, k_LongestName); }

    const std::string& GetVariantName() const { return m_variantName; }
    void SetVariantName(std::string_view name) { m_variantName = name.substr(0, k_LongestName); }
    const std::string& GetInfo() const { return m_info; } // goes to the game with the machine
    void SetInfo(std::string_view text) { m_info = text.substr(0, k_LongestInfo); }

    u32 GetGearThreat() const { return GetThreats().gear; }
    void SetGearThreat(u32 threat) { SetThreats({ threat, GetThreats().most }); }
    u32 GetMaxThreat() const { return GetThreats().most; } // 0: what the game allows
    void SetMaxThreat(u32 threat);

protected:
    void Pack(ByteWriter& writer) const override;
    void Unpack(ByteReader& reader) override;

private:
    static constexpr std::size_t k_LongestName = 63, k_LongestInfo = 255;

    struct Threats // in the blob
    {
        u32 gear = 0, most = 0;
    };
    Threats GetThreats() const;
    void SetThreats(const Threats& threats);

    std::string m_gearName, m_variantName, m_info;
    u32 m_gearValue = 0;
    i32 m_gearIndex = 0;
    u32 m_maxThreat = 0;
};

extern NetPlayerProfile g_NetLocalProfile; // as the local player plays, or last played
