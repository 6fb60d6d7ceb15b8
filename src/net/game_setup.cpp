/*
 * Keeps the rules of the game being set up and flattens them for the other players. Game type and
 * stock vehicles are not members but lie in the session's user data, so they travel with the
 * session block and the rest with the flattened form. Pack and Unpack must go through the fields
 * in the same order. The block has to be in place before Unpack, because the mission is looked up
 * by its checksum and the game type together.
 */
#include "net/game_setup.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "core/base/run_reset.h"
#include "net/missions.h"

#include <cstring>

nf_GameSetup g_GameSetup;

static const RunReset k_Reset { [] { g_GameSetup = nf_GameSetup(); } };

static constexpr std::size_t k_LongestCammoFile = 255;
static constexpr std::size_t k_StockVehicles = 4; // in the session's user data, behind the game type

void nf_GameSetup::Reset()
{
    SetMaxPlayers(k_UsualMaxPlayers);
    m_scoreLimit = m_timeLimit = m_killLimit = m_lives = 0;
    m_difficulty = 1;
    m_maxPlayerThreat = 1000;
    m_friendlyFire = false;
    m_victoryCondition = 0;
    m_cammoFiles = {};
    // Every weapon is allowed until the host forbids it.
    m_validWeapon.fill(1);
}

u32 nf_GameSetup::GetGameType() const
{
    u32 type;
    // The type fills the first four bytes of the user data, in the machine's own byte order.
    std::memcpy(&type, GetUserData().data(), sizeof type);
    return type;
}

void nf_GameSetup::SetGameType(u32 type)
{
    SetReadyCheck(type == 0 || type == 3);
    auto data = GetUserData();
    // Only the first byte is written; the other three of the type stay as they were.
    data[0] = static_cast<u8>(type);
    SetUserData(data);
}

bool nf_GameSetup::GetStockVehiclesOnly() const
{
    return GetUserData()[k_StockVehicles] != 0;
}

void nf_GameSetup::SetStockVehiclesOnly(bool on)
{
    auto data = GetUserData();
    // Byte 4, the first one behind the type.
    data[k_StockVehicles] = on;
    SetUserData(data);
}

std::string nf_GameSetup::GetCammoFile(i32 team) const
{
    return team == 0 || team == 1 ? m_cammoFiles[team] : "";
}

void nf_GameSetup::SetCammoFile(i32 team, std::string_view file)
{
    if (team == 0 || team == 1)
        m_cammoFiles[team] = file.substr(0, k_LongestCammoFile);
}

void nf_GameSetup::SetMissionCRC(u32 crc)
{
    constexpr std::size_t k_LongestText = 59;
    m_missionCRC = crc;
    m_missionName.clear();
    const i32 type = static_cast<i32>(GetGameType());
    // The checksum is kept even if the catalogue lacks the mission; the empty name then tells that
    // it is not on this machine.
    if (const NetMission* const mission = GetNetMission(FindNetMissionByCrc(crc, type), type)) {
        m_missionName = mission->missionName;
        m_missionText = mission->title.substr(0, k_LongestText);
    }
}

void nf_GameSetup::Pack(ByteWriter& writer) const
{
    // The fields of fixed size: seven of four bytes, three of one and six weapon bytes, 28 + 3 + 6
    // = 37. A field added below must be counted here too.
    constexpr std::size_t k_Numbers = 37;
    std::string_view description = GetDescription(), first = m_cammoFiles[0], second = m_cammoFiles[1];
    // Only the views are shortened to make the texts fit; the stored texts stay whole.
    ShortenToFit(k_MostWritten - k_Numbers, { &description, &second, &first });

    WriteNetText(writer, description);
    writer.WriteI32(m_scoreLimit);
    writer.WriteI32(m_timeLimit);
    writer.WriteI32(m_killLimit);
    writer.WriteI32(m_lives);
    writer.WriteU32(m_missionCRC);
    writer.WriteU8(m_difficulty);
    writer.WriteU8(GetStockVehiclesOnly());
    writer.WriteU8(m_friendlyFire);
    writer.WriteI32(m_maxPlayerThreat);
    writer.WriteI32(m_victoryCondition);
    WriteNetText(writer, first);
    WriteNetText(writer, second);
    writer.WriteBytes(m_validWeapon);
}

void nf_GameSetup::Unpack(ByteReader& reader)
{
    NetGameRecord::Unpack(reader);
    m_scoreLimit = reader.ReadI32();
    m_timeLimit = reader.ReadI32();
    m_killLimit = reader.ReadI32();
    m_lives = reader.ReadI32();
    // Set aside until the end, where SetMissionCRC also fills in the name and text.
    const u32 mission = reader.ReadU32();
    m_difficulty = reader.ReadU8();
    // The byte must still be read, or everything behind it would shift by one.
    reader.ReadU8(); // stock vehicles only: the session's user data tells it
    m_friendlyFire = reader.ReadU8() != 0;
    m_maxPlayerThreat = reader.ReadI32();
    m_victoryCondition = reader.ReadI32();
    for (std::string& file : m_cammoFiles)
        file = ReadNetText(reader, k_LongestCammoFile);
    m_validWeapon = reader.Read<std::array<u8, 6>>();
    SetMissionCRC(mission);
}
