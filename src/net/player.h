// Somebody in a session, as the library knows him. The first byte of his blob tells team, readiness and captain, the
// others belong to his profile.
#pragma once

#include "net/dp/blocks.h"
#include "net/key.h"

#include <string>
#include <string_view>

struct NetDelta;

class NetPlayer : public NetKey
{
public:
    NetPlayer(); // nobody
    explicit NetPlayer(const veln::PlayerFields& block, u32 deltaFlags = 0, u16 ping = 0);
    explicit NetPlayer(const NetDelta& delta);

    const veln::PlayerFields& GetBlock() const { return m_block; }
    void SetBlock(const veln::PlayerFields& block); // the key stays

    u16 GetId() const { return m_block.id; } // k_NoPlayer: nobody
    std::string GetName() const { return std::string(veln::GetText(m_block.name)); }
    void SetName(std::string_view name) { veln::TakeText(m_block.name, name); } // up to 23 characters
    u16 GetPing() const { return m_ping; }                                      // ms; 0: not known

    u8 GetTeam() const { return m_block.GetFlags() & veln::k_TeamBits; } // 0: none
    void SetTeam(u8 team) { SetFlags(veln::k_TeamBits, team); }
    bool IsCaptain() const { return GetTeam() != 0 && (m_block.GetFlags() & veln::k_IsCaptain) != 0; }
    void SetCaptain(bool on) { SetFlags(veln::k_IsCaptain, on ? veln::k_IsCaptain : 0); }
    bool HasFlag20() const { return (m_block.GetFlags() & veln::k_IsReady) != 0; } // ready to launch
    void SetFlag20(bool on) { SetFlags(veln::k_IsReady, on ? veln::k_IsReady : 0); }

    std::span<const u8> GetBlob() const { return std::span(m_block.blob).first(m_block.blobLength); }
    std::span<const u8> GetBlobData() const;     // behind the flags
    void SetBlobData(std::span<const u8> bytes); // up to 15

    u32 GetDeltaFlags() const { return m_deltaFlags; } // veln::DeltaFlag
    void SetDeltaFlags(u32 flags) { m_deltaFlags = flags; }
    bool IsLocal() const { return (m_deltaFlags & veln::k_IsOwnPlayer) != 0; }
    bool IsInOpenSession() const { return (m_deltaFlags & veln::k_IsInOpenSession) != 0; }
    bool IsHost() const { return (m_deltaFlags & veln::k_IsHost) != 0; }

    bool GetMuted() const { return m_isMuted; }
    void SetMuted(bool isMuted) { m_isMuted = isMuted; }

private:
    void SetFlags(u8 mask, u8 flags);

    veln::PlayerFields m_block;
    u32 m_deltaFlags = 0;
    u16 m_ping = 0;
    bool m_isMuted = false;
};
