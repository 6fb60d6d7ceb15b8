/*
 * Keeps lists of players up to date from network messages. Lists for display follow one session's
 * key and add the local mute mark, while the shared one lives only as long as somebody holds it.
 * The list of the open game also assigns teams and captains when this machine hosts: FollowPlayer
 * passes each report through Settle before storing it, then lets ReplaceCaptain fill a gap in the
 * team the player was in. Decisions are entered in the list at once and sent to the player
 * concerned.
 */
#include "net/player_lists.h"

#include "core/base/run_reset.h"
#include "net/session_state.h"

#include <algorithm>
#include <array>

// ---- the players of a session ---------------------------------------------------------------------------------------

void NetPlayerList::ShowPlayersOf(const NetKeyData& session)
{
    Clear();
    SetListKey(NetKeyData::OfPlayersIn(session));
}

bool NetPlayerList::OnNetMessage(const NetMessage& message)
{
    switch (message.GetType()) {
    case net_message::k_ListReset: // of any list
        Clear();
        return false;
    case net_message::k_RowChanged:
        if (NetPlayer* const player = FindChanged(message)) {
            player->SetMuted(g_MuteList.Contains(player->GetKeyData()));
            UpdateRow(*player);
        }
        // False even after an update, so that other listeners get the message too.
        return false;
    case net_message::k_ObjectChanged: break;
    default: return false;
    }
    const NetDelta delta(message);
    if (!IsForList(delta.set))
        return false;
    NetPlayer player(delta);
    // A player built from a report starts unmuted, so the mark is looked up before the row is
    // shown.
    player.SetMuted(g_MuteList.Contains(player.GetKeyData()));
    return Follow(delta.change, player);
}

// ---- the shared list ------------------------------------------------------------------------------------------------

static std::weak_ptr<NetSharedPlayerList> g_SharedPlayerList;

static const RunReset k_Reset { [] { g_SharedPlayerList.reset(); } };

NetSharedPlayerList::Use NetSharedPlayerList::Acquire()
{
    Use list = g_SharedPlayerList.lock();
    if (list == nullptr) {
        // The constructor is private, which rules out std::make_shared.
        list.reset(new NetSharedPlayerList);
        // Only a weak reference is kept: the list goes with its last user, and the next Acquire
        // starts an empty one.
        g_SharedPlayerList = list;
    }
    return list;
}

void NetSharedPlayerList::SetSession(const NetKeyData* session)
{
    if (const Use list = g_SharedPlayerList.lock())
        list->ShowPlayersOf(session != nullptr ? *session : NetKeyData {});
}

const NetPlayer* NetSharedPlayerList::FindPlayerById(u16 id)
{
    const Use list = g_SharedPlayerList.lock();
    // The local reference ends with this call, so the returned pointer is good only while another
    // user holds the list and the player stays in it.
    return list != nullptr ? list->FindByKey(NetKeyData::OfPlayer(id)) : nullptr;
}

// ---- teams and captains ---------------------------------------------------------------------------------------------

template <class Predicate> static NetPlayer* FindPlayer(const NetGamePlayerList& players, Predicate predicate)
{
    const auto it = std::ranges::find_if(players, [&](const auto& player) { return predicate(*player); });
    return it != players.end() ? it->get() : nullptr;
}

static void SendByte(const NetPlayer& player, u16 type, u8 value)
{
    SendNetMessage(NetMessage(type, { &value, 1 }), player.GetId());
}

// Marks the entry in the list and tells the player, so that the host need not wait for his next
// report.
static void GiveMark(NetPlayer& player, bool isCaptain)
{
    player.SetCaptain(isCaptain);
    SendByte(player, net_message::k_Captain, isCaptain);
}

bool NetGamePlayerList::AreAllReady() const
{
    // An empty list counts as ready.
    return std::ranges::all_of(*this, [](const auto& player) { return player->HasFlag20(); });
}

NetPlayer* NetGamePlayerList::FindFirstOfTeam(u8 team) const
{
    return FindPlayer(*this, [&](const NetPlayer& player) { return player.GetTeam() == team; });
}

NetPlayer* NetGamePlayerList::FindCaptain(u8 team) const
{
    return FindPlayer(*this, [&](const NetPlayer& player) { return player.GetTeam() == team && player.IsCaptain(); });
}

i32 NetGamePlayerList::CountTeam(u8 team) const
{
    return static_cast<i32>(
        std::ranges::count_if(*this, [&](const auto& player) { return player->GetTeam() == team; }));
}

u8 NetGamePlayerList::FindSmallestTeam() const
{
    const u8 count = static_cast<u8>(g_CurrentGame.GetTeamCount());
    // This gives 0 without teams and 1 otherwise. The strict comparison below lets the lower
    // number win a tie: with 2, 1 and 1 players, team 2 is chosen.
    u8 smallest = std::min<u8>(count, 1);
    for (u8 team = 2; team <= count; ++team) {
        if (CountTeam(team) < CountTeam(smallest))
            smallest = team;
    }
    return smallest;
}

bool NetGamePlayerList::OnNetMessage(const NetMessage& message)
{
    switch (message.GetType()) {
    case net_message::k_ListReset: // of any list
        DeleteAll();
        return true;
    case net_message::k_NotReady:
        for (const auto& player : *this)
            player->SetFlag20(false);
        return true;
    case net_message::k_IsHostNow:   // the old host may not have told everybody
    case net_message::k_Description: // there may be teams now
        if (g_NetIsHost) {
            for (const auto& player : *this)
                *player = Settle(*player);
        }
        return false;
    case net_message::k_ObjectChanged: return FollowPlayer(message);
    default: return false;
    }
}

bool NetGamePlayerList::FollowPlayer(const NetMessage& message)
{
    const NetDelta delta(message);
    const NetPlayer player(delta);
    if (!delta.IsAbout(veln::k_ClassPlayer) || !player.IsInOpenSession())
        return false;

    const NetPlayer* const known = FindByKey(player.GetKeyData());
    // The team must be read before the list changes: afterwards the entry may be gone or show the
    // new team.
    const u8 oldTeam = known != nullptr ? known->GetTeam() : 0;
    switch (delta.change) {
    case veln::Change::Deleted: RemoveByKey(player.GetKeyData()); break;
    case veln::Change::Created:
    case veln::Change::Changed: ReplaceOrAdd(g_NetIsHost ? Settle(player) : player); break;
    default: return false;
    }
    if (g_NetIsHost)
        ReplaceCaptain(oldTeam);
    return true;
}

// What the host gives holds at once: a team to who has none, the mark to who is in one without a captain. The player
// hears of it later. Whenever he tells something else about his mark he hears it again.
NetPlayer NetGamePlayerList::Settle(NetPlayer player) const
{
    // Taken before the changes below, as these are what the player himself reported. Without a
    // team IsCaptain is false, whatever his mark.
    const bool tellsTeam = player.GetTeam() != 0, tellsMark = player.IsCaptain();
    if (const NetPlayer* const known = FindByKey(player.GetKeyData()); known != nullptr && !tellsTeam)
        player.SetTeam(known->GetTeam());
    // Only somebody without a team, reported or remembered, is placed. With 2 players in team 1
    // and 1 in team 2, he goes to team 2.
    if (const u8 team = FindSmallestTeam(); player.GetTeam() == 0 && team != 0) {
        player.SetTeam(team);
        SendByte(player, net_message::k_NewTeam, team);
    }
    const bool hasOther = FindPlayer(*this, [&](const NetPlayer& other) {
        // His own older entry does not count, or a captain would lose the mark with his next
        // report.
        return other.GetTeam() == player.GetTeam() && other.IsCaptain() && !other.Equals(player);
    }) != nullptr;
    player.SetCaptain(!hasOther);
    // A player who reported no team is sent only the team here. Once he reports that team without
    // the mark, the two differ and he is sent the mark.
    if (tellsTeam && player.IsCaptain() != tellsMark)
        SendByte(player, net_message::k_Captain, !hasOther);
    return player;
}

void NetGamePlayerList::ReplaceCaptain(u8 team)
{
    if (team == 0 || FindCaptain(team) != nullptr)
        return;
    // The first remaining member in list order takes over; an empty team gets nobody.
    if (NetPlayer* const next = FindFirstOfTeam(team))
        GiveMark(*next, true);
}

bool NetGamePlayerList::NameCaptain(const NetKeyData& player)
{
    NetPlayer* const next = FindByKey(player);
    if (next == nullptr)
        return false;
    NetPlayer* const present = FindCaptain(next->GetTeam());
    if (next == present)
        return true;
    // The old captain loses the mark first, so the list does not hold two for one team.
    if (present != nullptr)
        GiveMark(*present, false);
    GiveMark(*next, true);
    return true;
}
