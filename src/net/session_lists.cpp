/*
 * Searches the known lobbies for one to enter, and keeps the lobby and game lists current. Both
 * lists treat a message alike: a reset clears them, and a change is decoded, checked for list and
 * session type, and passed to Follow. Games also carry a kicked mark, which is looked up in
 * g_KickedFromList because the library's block does not supply it.
 */
#include "net/session_lists.h"

#include "net/session_state.h"

NetLobby* NetSessionList::FindBestLobby() const
{
    NetLobby* best = nullptr;
    for (const auto& lobby : *this) {
        // Lobbies that could not be opened stay out of the search until ClearBadMarks is called.
        if (lobby->IsBad() || lobby->GetFreeSlots() == 0)
            continue;
        if (best == nullptr || lobby->GetFreeSlots() < best->GetFreeSlots() || lobby->GetWord15() < best->GetWord15())
            best = lobby.get();
    }
    return best;
}

void NetSessionList::ClearBadMarks()
{
    for (const auto& lobby : *this)
        lobby->SetBad(false);
}

bool NetLobbyList::OnNetMessage(const NetMessage& message)
{
    if (message.GetType() == net_message::k_ListReset && IsForList(message))
        Clear();
    // A reset ends here too: it returns false although the list was cleared.
    if (message.GetType() != net_message::k_LobbyChanged)
        return false;

    const NetDelta delta(message);
    const NetLobby lobby(delta.GetObject<veln::SessionFields>(), delta.object, delta.flags);
    // Follow has to come last: it changes the list, and the checks before it keep out sessions of
    // another list or type.
    return IsForList(delta.set) && lobby.GetType() == veln::k_SessionType && Follow(delta.change, lobby);
}

bool NetGameList::OnNetMessage(const NetMessage& message)
{
    if (message.GetType() == net_message::k_ListReset && IsForList(message))
        Clear();
    // FindChanged gives null for a game that is not listed, and then nothing is redrawn.
    if (NetGame* const game = message.GetType() == net_message::k_RowChanged ? FindChanged(message) : nullptr) {
        game->SetKicked(g_KickedFromList.Contains(game->GetKeyData()));
        UpdateRow(*game);
    }
    if (message.GetType() != net_message::k_GameChanged)
        return false;

    const NetDelta delta(message);
    NetGame game(delta.GetObject<veln::SessionFields>(), delta.object, delta.flags);
    // Set before Follow, because Store overwrites the whole listed record and a mark left out here
    // would be lost with each change.
    game.SetKicked(g_KickedFromList.Contains(delta.object));
    return IsForList(delta.set) && game.GetType() == veln::k_SessionType && Follow(delta.change, game);
}
