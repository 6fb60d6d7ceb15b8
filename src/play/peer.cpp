/*
 * Plays one further player on the network, with messages like those of a shell. CreateGame and
 * JoinGame only store m_wish; Step takes in the packets through Hear and then lets Follow act on
 * the wish as soon as m_place allows a move. Entering a session runs from Follow over the
 * callbacks OnOpen and OnPlayer, and only the last one puts him inside. m_sessions and m_players
 * are filled from the object changes asked for with Watch, so they are as fresh as the last Step.
 */
#include "play/peer.h"

#include "core/base/byte_reader.h"
#include "core/base/byte_writer.h"
#include "net/missions.h"

#include <algorithm>
#include <utility>

using namespace veln;

// What shells tell each other. The first byte of a type is a letter.
enum PeerMessage : u16 {
    // The letter is in the low byte: 0x6E, an n.
    k_Description = 0x056E,
    k_Rules = 0x066E,
    k_CaptainMark = 0x086E,
    k_Introduction = 0x0D6E,
    k_CaptainKicks = 0x1B6E,
    k_Welcome = 0x1C6E,
    k_NewTeam = 0x1F6E,
    k_Chat = 0x6863,
    k_ObjectChange = 0x2B64,
};

// Marks of a game, beside the number of its teams.
static constexpr u32 k_ReadyCheck = 0x20, k_Launched = 0x40;

Peer::Peer(std::string name, const char* transport)
    : m_name(std::move(name))
{
    dpFileInfo file {};
    // One byte less than the field, which starts out zeroed: a path that is too long is cut but
    // still ends in a zero.
    std::string_view(transport).copy(file.path, sizeof file.path - 1);
    dpCreate(&m_handle, &file, nullptr, nullptr);
    Watch(std::to_array<u8>({ k_ClassSession }), true);
}

Peer::~Peer()
{
    dpDestroy(m_handle);
}

bool Peer::IsHost() const
{
    dpCaps caps {};
    return dpGetCaps(m_handle, &caps) == 0 && (caps.flags & 1) != 0;
}

void Peer::Step()
{
    u16 from, to;
    u8 packet[255];
    u32 size = sizeof packet;
    i32 result;
    while ((result = dpReceive(m_handle, &from, &to, packet, &size)) == 0) {
        Hear(from, { packet, size });
        // dpReceive has left the length of the last packet here; without the reset, the next one
        // would be offered only that much room.
        size = sizeof packet;
    }
    constexpr i32 k_Lost = 12;
    if (result == k_Lost && m_handle != nullptr) {
        // From now on Step returns before it looks at any wish, since there is no connection left
        // to follow it on.
        dpDestroy(std::exchange(m_handle, nullptr));
        m_place = Place::Outside;
    }
    if (m_handle == nullptr)
        return;

    // dpClose only begins the parting. Until this call gives 0 he stays in Closing, and a new wish
    // has to wait.
    if (m_place == Place::Closing && dpReadyToFreeze(m_handle) == 0)
        m_place = Place::Outside;
    const bool canMove = m_place == Place::Outside || IsInside();
    if (canMove && m_wish.kind != Wish::Nothing)
        Follow(m_wish);
}

// ---- where he is ----------------------------------------------------------------------------------------------------

void Peer::CreateGame(std::string name, std::string password, u8 type)
{
    m_wish = { Wish::NewGame, std::move(name), std::move(password), type };
}

void Peer::JoinGame(std::string name)
{
    m_wish = { Wish::Game, std::move(name) };
    // Lets Follow search the games it already knows once, though no news of them has come in.
    m_hasNews = true;
}

static void SetGameType(u8 type, SessionFields* game)
{
    constexpr u32 k_TwoTeams = 2;
    // Indexed by game type: 0 and 3 give 0x22, 4 gives 2, and 1, 2 and whatever lies beyond the
    // table give 0.
    constexpr u32 k_Words[] = { k_TwoTeams | k_ReadyCheck, 0, 0, k_TwoTeams | k_ReadyCheck, k_TwoTeams };
    game->userData[0] = type;
    game->userWord = type < std::size(k_Words) ? k_Words[type] : 0;
}

// Makes one move per call, and Step calls it until the wish is cleared. Someone in a lobby who
// wants "Dawn" first closes the lobby when the game turns up; a later Step finds him Outside and
// opens "Dawn", and only then is the wish dropped. If the game has gone in between, he opens a
// session without a description and keeps the wish.
void Peer::Follow(Wish wish)
{
    // A game that he does not see yet he awaits in a lobby.
    if (wish.kind == Wish::Game && m_place != Place::Outside && !std::exchange(m_hasNews, false))
        return;
    const SessionFields* game = wish.kind == Wish::Game ? FindGame(wish.name) : nullptr;
    if (wish.kind == Wish::Game && game == nullptr && m_place != Place::Outside)
        return;
    if (IsInside() && wish.kind == Wish::Lobby && IsInLobby()) {
        m_wish = {};
        return;
    }
    if (IsInside()) {
        Close();
        return;
    }

    const auto onOpen = [](const SessionBlock* block, void* peer) { static_cast<Peer*>(peer)->OnOpen(block); };
    SessionFields created;
    created.flags |= 0x40;
    created.Set(k_IsLobby, wish.kind == Wish::NewLobby);
    TakeText(created.name, wish.name);
    TakeText(created.password, wish.password);
    if (wish.kind == Wish::NewGame)
        SetGameType(wish.type, &created);
    const SessionFields* wanted = wish.kind == Wish::NewGame || wish.kind == Wish::NewLobby ? &created : game;
    const SessionBlock block = wanted != nullptr ? ToBlock(*wanted) : SessionBlock {};
    // A refusal changes neither place nor wish, so the next Step tries again.
    if (dpOpen(m_handle, wanted != nullptr ? &block : nullptr, onOpen, this) != 0)
        return;
    m_place = Place::Opening;
    if (wish.kind != Wish::Game || game != nullptr)
        m_wish = {};
}

// Forgets what belonged to the session; otherwise the next one would begin with the players of the
// last, and SendGame could hand out a former host's rules. m_sessions stays, as FindGame needs it
// to choose the next game.
void Peer::Close()
{
    dpClose(m_handle);
    m_place = Place::Closing;
    m_players.clear();
    m_rules.clear();
    m_session = {};
}

void Peer::GoHome()
{
    Close();
    EnterLobby();
}

void Peer::OnOpen(const SessionBlock* block)
{
    if (block == nullptr) {
        m_place = Place::Outside;
        EnterLobby();
        return;
    }
    m_place = Place::Open;
    // Has to be set before the player is created: OnPlayer builds the key of the players to watch
    // from it.
    m_session = ToFields(*block);
    const auto onPlayer = [](u16 id, const char* name, void* peer) {
        // Stored first, because OnPlayer already uses it to publish his flags and description.
        static_cast<Peer*>(peer)->m_id = id;
        static_cast<Peer*>(peer)->OnPlayer(name);
    };
    dpCreatePlayer(m_handle, onPlayer, this, m_name.c_str());
}

void Peer::OnPlayer(const char* name)
{
    if (name == nullptr) {
        GoHome();
        return;
    }
    m_place = Place::Inside;
    m_flags = 0;
    m_isIntroduced = false;
    // Asked for before SetFlags publishes his first flags, so that his own record is among the
    // changes he hears. HearPlayer waits for that record to introduce him.
    Watch(GetPlayersKey(), true);
    SetFlags(0, 0);
    const std::string description = "I am " + m_name; // all that his profile holds
    dpSetPlayerData(m_handle, m_id, { reinterpret_cast<const u8*>(description.c_str()), description.size() + 1 });
}

// A game that is full or admits nobody counts as not there, so a wish for it goes on waiting. The
// pointer leads into m_sessions and holds only until that entry is erased.
const SessionFields* Peer::FindGame(std::string_view name) const
{
    const auto found = std::ranges::find_if(m_sessions, [&](const auto& entry) {
        const SessionFields& session = entry.second;
        return !session.Has(k_IsLobby) && session.Has(k_AdmitsPlayers) && session.HasRoom()
            && GetText(session.name) == name;
    });
    return found != m_sessions.end() ? &found->second : nullptr;
}

// ---- what he does there ---------------------------------------------------------------------------------------------

void Peer::Send(u16 to, u16 type, std::span<const u8> payload)
{
    ByteWriter packet;
    packet.WriteU16(type);
    packet.WriteBytes(payload);
    dpSend(m_handle, m_id, to, true, packet.GetBytes());
}

void Peer::Say(std::string_view text)
{
    ByteWriter line;
    // Hear skips this one byte before it reads the text of a line.
    line.WriteText("p");
    line.WriteText(text);
    line.WriteU8(0);
    Send(0, k_Chat, line.GetBytes());
}

// Clears the bits in mask, then sets those in flags; the rest stay as they were. The result is
// sent even if nothing changed, which is how OnPlayer makes the initial 0 known.
void Peer::SetFlags(u8 mask, u8 flags)
{
    m_flags = static_cast<u8>((m_flags & ~mask) | flags);
    dpSetPlayerBlob(m_handle, m_id, { &m_flags, 1 });
}

void Peer::SetReady(bool ready)
{
    SetFlags(k_IsReady, ready ? k_IsReady : 0);
}

void Peer::SetTeam(u8 team)
{
    // Changing teams also gives up the captain's mark, and a number beyond the team bits is cut
    // down to them.
    SetFlags(k_TeamBits | k_IsCaptain, team & k_TeamBits);
}

void Peer::Kick(std::string_view name)
{
    // A name that nobody here bears is passed over without a word.
    if (const PlayerFields* player = FindPlayer(name))
        dpDestroyPlayer(m_handle, player->id);
}

// ---- the game that he hosts -----------------------------------------------------------------------------------------

void Peer::SetGame(const SessionBlock& description, std::span<const u8> rules)
{
    m_session.TakeDescription(ToFields(description));
    m_rules.assign(rules.begin(), rules.end());
    TellGame();
}

void Peer::Launch()
{
    m_session.userWord |= k_Launched;
    // A game of type 0 goes from 0x22 to 0x62 on launch and is closed to newcomers. Type 4 goes
    // from 2 to 0x42, has no ready check and stays open.
    if ((m_session.userWord & k_ReadyCheck) != 0) // nobody comes late
        dpEnableNewPlayers(m_handle, false);
    TellGame();
}

void Peer::TellGame()
{
    dpSetSessionDesc(m_handle, ToBlock(m_session));
    SendGame(0);
}

// No text, no limits, every weapon. The ground is the first that there is here.
static std::vector<u8> MakePlainRules(u8 type)
{
    // The fields carry no names or lengths, so their order and width are the whole format: 1 + 16
    // + 4 + 3 + 4 + 4 + 8 = 40 bytes.
    ByteWriter rules;
    rules.WriteU8(0);
    for (int i = 0; i < 4; ++i)
        rules.WriteI32(0);
    const NetMission* mission = GetNetMission(0, type);
    rules.WriteU32(mission != nullptr ? mission->crc : 0);
    rules.WriteBytes(std::to_array<u8>({ 1, 0, 0 })); // difficulty, stock vehicles only, friendly fire
    rules.WriteI32(1000);                             // the highest threat value
    rules.WriteI32(0);
    rules.WriteBytes(std::to_array<u8>({ 0, 0, 1, 1, 1, 1, 1, 1 }));
    return rules.Take();
}

void Peer::SendGame(u16 to)
{
    // Hear calls this at any introduction, whether he is host or guest; a guest has no game to
    // tell of.
    if (!IsHost())
        return;
    Send(to, k_Description, ToBlock(m_session));
    // Until SetGame has been called or rules have been heard, plain ones made for the game's type
    // stand in.
    Send(to, k_Rules, m_rules.empty() ? MakePlainRules(m_session.userData[0]) : m_rules);
}

// ---- what he hears --------------------------------------------------------------------------------------------------

void Peer::Watch(std::span<const u8> key, bool on)
{
    dpRequestObjectDeltas(m_handle, on, key);
}

// The class followed by the session's key narrows the watch to the players of this one session, so
// m_session must be filled in by then.
std::vector<u8> Peer::GetPlayersKey() const
{
    std::vector<u8> key { k_ClassPlayer };
    key.insert(key.end(), std::begin(m_session.key), std::end(m_session.key));
    return key;
}

const PlayerFields* Peer::FindPlayer(std::string_view name) const
{
    const auto found
        = std::ranges::find_if(m_players, [&](const auto& entry) { return GetText(entry.second.name) == name; });
    return found != m_players.end() ? &found->second : nullptr;
}

void Peer::Hear(u16 from, std::span<const u8> packet)
{
    ByteReader body(packet);
    switch (body.ReadU16()) {
    // Gets the packet from its start, not the rest in body: DeltaHead includes the type that was
    // just read.
    case k_ObjectChange: HearChange(packet); break;
    // Ready is in the mask but not among the new bits, here and for a new team: either message
    // takes it back, and he has to declare it again.
    case k_CaptainMark: SetFlags(k_IsCaptain | k_IsReady, body.ReadU8() != 0 ? k_IsCaptain : 0); break;
    case k_NewTeam: SetFlags(k_TeamBits | k_IsReady, body.ReadU8() & k_TeamBits); break;
    case k_CaptainKicks: GoHome(); break;
    case k_Introduction:
        Send(from, k_Welcome, {});
        SendGame(from);
        break;
    case k_Rules: {
        const auto rules = body.ReadBytes(body.GetLeft());
        // Copied, because Step reuses its buffer for the next packet.
        m_rules.assign(rules.begin(), rules.end());
        break;
    }
    case k_Chat: {
        body.ReadU8();
        // A line can come from someone whose record is not known here; it is then kept as "?:
        // hello".
        const auto player = m_players.find(from);
        const std::string name(player != m_players.end() ? GetText(player->second.name) : "?");
        m_lines.push_back(name + ": " + body.ReadText(body.GetLeft()));
        break;
    }
    // A description and a welcome end here too: what he knows of a game comes from the session
    // changes in HearChange.
    default: break;
    }
}

void Peer::HearChange(std::span<const u8> packet)
{
    ByteReader body(packet);
    const auto head = body.Read<DeltaHead>();
    // 0x15 is a removal, here and in HearPlayer. Any other change carries the full record, which
    // replaces the old one or adds a new one.
    const bool isDeleted = head.change == 0x15;
    if (head.set.bytes[0] == k_ClassPlayer) {
        HearPlayer(head, body.Read<PlayerFields>());
        return;
    }
    const auto session = body.Read<SessionFields>();
    // Allows a waiting Follow one more search, so that it need not look through the games at each
    // Step.
    m_hasNews = true;
    if (isDeleted)
        m_sessions.erase(session.GetKey());
    else
        m_sessions[session.GetKey()] = session;
    // Launch alters m_session and sends it back as a whole, so it must hold the latest state of
    // the open session.
    if ((head.flags & k_IsInOpenSession) != 0)
        m_session = session;
}

void Peer::HearPlayer(const DeltaHead& head, const PlayerFields& player)
{
    const bool isOwn = (head.flags & k_IsOwnPlayer) != 0;
    if (head.change == 0x15) {
        m_players.erase(player.id);
        if (isOwn) // the host has removed him
            GoHome();
        return;
    }
    m_players[player.id] = player;
    // isOwn has to be tested first: the other way round, a stranger's record would set
    // m_isIntroduced and his own introduction would never be sent. Later changes to his record do
    // not repeat it.
    if (isOwn && !std::exchange(m_isIntroduced, true))
        Send(0, k_Introduction, std::span(reinterpret_cast<const u8*>(&player), sizeof player));
}
