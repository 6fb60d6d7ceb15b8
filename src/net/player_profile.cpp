/*
 * Holds the machine a player brings and turns it into bytes for the others. Index, value and name
 * of the chassis are matched through the catalogue. The threat values live in the player's blob;
 * the maximum is also kept as a field, which is what Pack writes.
 */
#include "net/player_profile.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/run_reset.h"
#include "net/gear_catalog.h"

#include <algorithm>
#include <cstring>

NetPlayerProfile g_NetLocalProfile;

static const RunReset k_Reset { [] { g_NetLocalProfile = {}; } };

void NetPlayerProfile::SetGearIndex(i32 index)
{
    const GearCatalogEntry* const entry = g_GearCatalog.GetEntry(index);
    m_gearIndex = entry != nullptr ? index : -1;
    if (entry == nullptr)
        return;
    m_gearName = entry->name;
    m_gearValue = entry->value;
}

void NetPlayerProfile::SetGearValue(u32 value)
{
    m_gearValue = value;
    m_gearIndex = g_GearCatalog.FindByValue(value);
    const GearCatalogEntry* const entry = g_GearCatalog.GetEntry(m_gearIndex);
    // An unknown value is kept, with index -1 and no name, so that no name of an earlier chassis
    // stays beside it.
    m_gearName = entry != nullptr ? entry->name : "";
}

NetPlayerProfile::Threats NetPlayerProfile::GetThreats() const
{
    Threats threats;
    const std::span<const u8> data = GetBlobData();
    // A short blob leaves the rest at 0: with 4 bytes of data, gear is set and most stays 0.
    std::memcpy(&threats, data.data(), std::min(data.size(), sizeof threats));
    return threats;
}

void NetPlayerProfile::SetThreats(const Threats& threats)
{
    SetBlobData({ reinterpret_cast<const u8*>(&threats), sizeof threats });
}

void NetPlayerProfile::SetMaxThreat(u32 threat)
{
    m_maxThreat = threat;
    SetThreats({ GetThreats().gear, threat });
}

void NetPlayerProfile::Pack(ByteWriter& writer) const
{
    constexpr std::size_t k_Numbers = 3 * sizeof(u32);
    std::string_view description = GetDescription(), variantName = m_variantName, info = m_info;
    // 247 - 12 leaves 235 bytes. Texts of 127, 255 and 63 characters need 448 with their NULs: the
    // description loses all 127, info loses 86, and the variant name stays whole.
    ShortenToFit(k_MostWritten - k_Numbers, { &description, &info, &variantName });

    // Written here in its shortened form instead of through the base, but still first, where the
    // base's Unpack expects it.
    WriteNetText(writer, description);
    writer.WriteI32(m_gearIndex);
    writer.WriteU32(m_gearValue);
    writer.WriteU32(m_maxThreat);
    WriteNetText(writer, variantName);
    WriteNetText(writer, info);
}

void NetPlayerProfile::Unpack(ByteReader& reader)
{
    NetPlayerRecord::Unpack(reader);
    const i32 index = reader.ReadI32();
    m_gearValue = reader.ReadU32();
    // Must follow the reading of the value: a known index replaces it with the catalogue's, an
    // unknown one leaves the value that was sent.
    SetGearIndex(index);
    m_maxThreat = reader.ReadU32();
    m_variantName = ReadNetText(reader, k_LongestName);
    m_info = ReadNetText(reader, k_LongestInfo);
}
