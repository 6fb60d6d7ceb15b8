/*
 * Drives one session layer frame by frame, as the windows of a multiplayer game would. EnterLobby
 * only notes a wish; Step turns it into calls as the layer's state allows, then takes the waiting
 * messages and passes them on. PlayUntil steps the window and its peers together while the clock
 * runs.
 */
#include "net/window.h"

Window::Window(std::string_view player)
{
    NetPlayerRecord record;
    record.SetName(player);
    record.SetDescription("plays");
    record.Write();
    m_layer.SetLocalPlayer(record);
}

void Window::EnterLobby()
{
    m_wantsLobby = true;
}

void Window::Step()
{
    // The state is asked anew before each call, since the call before may have changed it. A wish
    // made during a game first leaves that game and stays set over later frames until IsInLobby
    // holds.
    if (m_wantsLobby && m_layer.GetState() == net_state::k_Idle)
        m_layer.Connect(*m_layer.GetTransports().GetAt(0));
    if (m_wantsLobby && m_layer.GetState() == net_state::k_Ready && !g_InGameSession)
        m_layer.EnterLobby();
    if (m_wantsLobby && IsInGame())
        m_layer.LeaveGame();

    while (const auto message = m_layer.Idle()) {
        m_heard.push_back(message->GetType());
        if (message->GetType() == net_message::k_InLobby || message->GetType() == net_message::k_InGame) {
            ByteReader payload(message->GetData());
            const NetKeyData session = ReadNetKey(payload);
            // Watching ends before the shared list changes its session and begins again after it,
            // ahead of the broadcast below, so listeners find the list on the new session.
            m_layer.MonitorPlayers(false, session);
            NetSharedPlayerList::SetSession(&session);
            m_layer.MonitorPlayers(true, session);
        }
        NETFunc::Broadcast(*message);
    }
    m_wantsLobby = m_wantsLobby && !IsInLobby();
}

const NetPlayer* Window::FindPlayer(std::string_view name) const
{
    const auto found = std::ranges::find_if(*m_players, [&](const auto& player) { return player->GetName() == name; });
    return found != m_players->end() ? found->get() : nullptr;
}

const NetGame* Window::FindGame(std::string_view name) const
{
    const auto found = std::ranges::find_if(m_games, [&](const auto& game) { return game->GetName() == name; });
    return found != m_games.end() ? found->get() : nullptr;
}

void Window::ChatBox::AddLine(const NetPlayer* sender, Kind, std::string_view text, bool isError)
{
    lines.push_back((sender != nullptr ? sender->GetName() : isError ? "!" : "") + ": " + std::string(text));
}

NetGameRecord MakeGameRecord(std::string_view name, u32 teams)
{
    NetGameRecord game;
    game.SetName(name);
    game.SetMaxPlayers(8);
    game.SetTeamCount(teams);
    game.SetDescription("until dark");
    game.Write();
    return game;
}

bool PlayUntil(Window& window, std::initializer_list<Peer*> peers, const std::function<bool()>& holds)
{
    constexpr u32 k_LongestMs = 30'000;
    plat::Clock& clock = plat::Current().GetClock();
    const u32 start = clock.NowMs();
    while (!holds()) {
        // The unsigned difference stays right when the counter wraps: from 0xFFFFFFF0 to 0x10 it
        // gives 32.
        if (clock.NowMs() - start > k_LongestMs)
            return false;
        clock.Wait(10);
        window.Step();
        for (Peer* peer : peers)
            peer->Step();
    }
    return true;
}
