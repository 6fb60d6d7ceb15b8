/*
 * Builds the network's windows once, behind a loading screen, and gives those that are pages a
 * screen under the number of their layer. The windows without a layer are laid over the current
 * page by ShowOver and taken away by TakeOff. The free functions are how the windows reach one
 * another: they go through g_pNetShell, which is set from early in the constructor to the end of
 * the destructor's body. Most of them fill a window or change the page, while a few pass records
 * on to the lists of players and games.
 */
#include "multiplayer/net_shell.h"

#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/audio/sound.h"
#include "media/audio/sound_manager.h"
#include "multiplayer/connection_select_window.h"
#include "multiplayer/game_edit_window.h"
#include "multiplayer/game_select_window.h"
#include "multiplayer/gear_lab.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/lists/net_lists.h"
#include "multiplayer/lobby_change_window.h"
#include "multiplayer/lobby_window.h"
#include "multiplayer/player_edit_window.h"
#include "multiplayer/player_select_window.h"
#include "multiplayer/player_stats_window.h"
#include "multiplayer/server_select_window.h"
#include "net/gear_catalog.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "shell/shell_app.h"
#include "ui/ui.h"

NetShell* g_pNetShell = nullptr;

static const RunReset k_Reset { [] { g_pNetShell = nullptr; } };

static constexpr const char* k_Hum = "shelhum3.wav";

// ---- built and taken apart ------------------------------------------------------------------------------------------

template <class Window>
void NetShell::Build(i32* result, std::unique_ptr<Window>* window, std::optional<NetLayer> layer)
{
    // After the first failure the remaining calls do nothing, so the constructor can line them up
    // and look at the result once.
    if (*result != result::k_Ok)
        return;
    window->reset(Make<Window>(result));
    m_shell.StepLoading(++m_steps);
    // A window without a layer gets no screen and can only be shown over a page.
    if (*window == nullptr || !layer)
        return;
    const auto number = static_cast<u32>(*layer);
    m_layers[number].reset(Make<ozu_Screen>(result, number));
    // The screen gets a plain pointer; the window stays in the unique_ptr of its member.
    m_layers[number]->AddWindow(window->get(), false);
}

NetShell::NetShell(i32* result, ShellApp& app)
    : ozu_ScreenStack(result)
    , m_shell(app)
{
    // k_Steps must equal the number of Build calls below, since each one that makes a window moves
    // the loading screen on by one: ten windows, ten steps.
    constexpr i32 k_LoadingText = 33, k_Steps = 10;
    app.SetLoadingText(app.GetData().GetString(k_LoadingText));
    app.BeginLoading(k_Steps, false);

    // Set before the windows are built, so that their constructors find it. The getters must still
    // wait: they dereference members that are null until their Build call has run.
    g_pNetShell = this;
    LoadNetMissions();
    g_GearCatalog.LoadValues();
    RebuildNetCatalogs(app);
    if (ozu_SoundManager* sounds = g_pUI->GetSoundManager())
        m_pHumSound = sounds->Play(k_Hum, true);

    Build(result, &m_connection, NetLayer::Connection);
    Build(result, &m_server, NetLayer::Server);
    Build(result, &m_playerSelect, NetLayer::PlayerSelect);
    Build(result, &m_playerEdit);
    Build(result, &m_lobby, NetLayer::Lobby);
    Build(result, &m_lobbyChange, NetLayer::LobbyChange);
    Build(result, &m_gameSelect, NetLayer::GameSelect);
    Build(result, &m_gameEdit);
    Build(result, &m_launch, NetLayer::Launch);
    Build(result, &m_stats);
    // Tells the destructor whether both lists exist and may be written to their files.
    m_isWhole = *result == result::k_Ok;
    app.EndLoading();
}

// The windows are members and go after this body, when g_pNetShell is already null. Their
// destructors must therefore not call the functions below that go through it.
NetShell::~NetShell()
{
    if (m_pHumSound != nullptr && g_pUI->GetSoundManager() != nullptr)
        g_pUI->GetSoundManager()->ReleaseSound(m_pHumSound);
    // After a failed start the list windows may be null, and what they hold must not replace the
    // files.
    if (m_isWhole) {
        m_playerSelect->GetList().Save();
        m_gameSelect->GetList().Save();
    }
    HideTop();
    FreeNetMissions();
    g_GearCatalog.Free();
    g_pNetShell = nullptr;
}

ozu_Screen* NetShell::Resolve(u32 layer)
{
    // Looked up with find, as the index operator would put an empty entry into the map for an
    // unknown layer. Null means that no page has this number.
    const auto found = m_layers.find(layer);
    return found != m_layers.end() ? found->second.get() : nullptr;
}

void NetShell::PlayHum(bool on)
{
    if (m_pHumSound != nullptr)
        on ? m_pHumSound->Play() : m_pHumSound->Stop();
}

// ---- pages ----------------------------------------------------------------------------------------------------------

static bool IsInGearEditor()
{
    return g_pShellApp->GetFlag(app_flag::k_GearEditor);
}

void PushLayer(NetLayer layer)
{
    // The gear editor has to be left first, because ShowOver shows nothing while its flag is set.
    if (IsInGearEditor())
        LeaveGearLab(*g_pShellApp);
    g_pNetShell->Push(static_cast<u32>(layer));
}

// Also while the page itself is just coming on the screen.
void ShowOver(ozu_Window& window)
{
    ozu_Screen* page = g_pNetShell->GetCurrent();
    if (page == nullptr || IsInGearEditor())
        return;
    // Taken out before it is added, so that showing a window again does not enter it in the page
    // twice.
    page->RemoveWindow(window.GetId());
    page->AddWindow(&window, true);
    // Needed only when adding it to the page has not already brought it on the screen.
    if (g_pUI->FindChild(window.GetId()) == nullptr)
        g_pUI->AddWindow(&window);
}

void TakeOff(ozu_Window& window)
{
    ozu_Screen* page = g_pNetShell->GetCurrent();
    // A window that is not on the screen is left alone, so a second call changes nothing.
    if (page == nullptr || g_pUI->FindChild(window.GetId()) == nullptr)
        return;
    page->RemoveWindow(window.GetId());
    for (ozu_Region* left : g_pUI->GetChildren())
        static_cast<ozu_Window*>(left)->CountAsNew(); // a second click was meant for the window that has gone
}

bool CloseNetMenu()
{
    const ozu_Screen* page = g_pNetShell != nullptr ? g_pNetShell->GetCurrent() : nullptr;
    for (ozu_Region* region : g_pUI->GetChildren()) {
        auto& window = static_cast<ozu_Window&>(*region);
        // Both must hold: the window closes on an outside click, and it belongs to the current
        // page. Other windows of the UI are passed over.
        if (window.IsCloseOnOutsideClick() && page != nullptr && page->FindWindow(window.GetId()) != nullptr) {
            TakeOff(window);
            // One window per call. Going on would walk a list that TakeOff may just have changed.
            return true;
        }
    }
    return false;
}

void CloseProgram()
{
    // Only a message is posted, so the caller still runs on to its end.
    plat::Current().GetWindows().Post({ g_pUI->GetWindow(), k_MsgClose });
}

void ShowLobby()
{
    // The page must come first, since Prepare returns at once while the window is hidden. The flag
    // set last is acted on by the lobby's next tick.
    PushLayer(NetLayer::Lobby);
    g_pNetShell->GetLobbyWindow().Prepare();
    g_pNetShell->GetLobbyWindow().WaitForLobby();
}

void NoteLobbyEntered(const NetMessage& message)
{
    g_pNetShell->GetLobbyWindow().NoteLobbyEntered(message);
}

void ShowLaunchWindow()
{
    PushLayer(NetLayer::Launch);
    g_pNetShell->GetLaunchWindow().Reset();
}

void ShowStatistics(i32 gameType)
{
    PlayerStatsWindow& window = g_pNetShell->GetStatsWindow();
    window.SetGameType(gameType);
    ShowOver(window);
}

bool AreStatisticsShown()
{
    // The lobby asks this on its ticks and holds its waiting dialog back as long as it is true.
    return g_pUI->FindChild(g_pNetShell->GetStatsWindow().GetId()) != nullptr;
}

// ---- players --------------------------------------------------------------------------------------------------------

void ShowProfile(NetPlayerProfile* profile, ProfileMode mode)
{
    PlayerEditWindow& window = g_pNetShell->GetPlayerEditWindow();
    // Filled before it is shown, because the window picks the field that gets the focus by its
    // mode when it is put on the screen. A null profile starts a new one.
    window.SetProfile(profile, mode);
    ShowOver(window);
}

void ShowPeerProfile(const NetPlayer& player, const NetMessage& playerData, ProfileMode mode)
{
    PlayerEditWindow& window = g_pNetShell->GetPlayerEditWindow();
    // If the data cannot be read no window opens.
    if (window.SetPeerProfile(player, playerData, mode))
        ShowOver(window);
}

void AddProfile(NetPlayerProfile& profile)
{
    g_pNetShell->GetPlayerSelectWindow().AddRecord(profile);
}

void KeepProfile(const NetPlayerProfile& profile)
{
    // A copy, so that the caller's profile keeps its allowance while the list gets one without it.
    NetPlayerProfile kept = profile;
    kept.SetMaxThreat(0); // that was for one game
    g_pNetShell->GetPlayerSelectWindow().KeepRecord(kept);
}

NetPlayerProfile& FindOrAddProfile(const NetPlayer& player)
{
    return g_pNetShell->GetPlayerSelectWindow().FindOrAddProfile(player);
}

void PublishLocalPlayer()
{
    g_NetLocalProfile.Publish();
    // Outside a session the changes are published but not put into the list.
    if (g_NetState == net_state::k_InSession)
        KeepProfile(g_NetLocalProfile);
}

// ---- games ----------------------------------------------------------------------------------------------------------

void ShowRules(nf_GameSetup* setup)
{
    GameEditWindow& window = g_pNetShell->GetGameEditWindow();
    window.SetRecord(setup);
    ShowOver(window);
}

void SettleRules()
{
    const NetSession& session = g_pNETFunc->GetCurrentSession();
    // An assignment, so the player edits g_GameSetup and not the record in the list. The number of
    // players then comes from the session, whatever the record says.
    g_GameSetup = g_pNetShell->GetGameSelectWindow().FindOrAddGame(session);
    g_GameSetup.SetLobby(true); // until the player has accepted them
    g_GameSetup.SetMaxPlayers(session.GetMaxPlayers());
    ShowRules(&g_GameSetup);
}

void AddGame(nf_GameSetup& setup)
{
    g_pNetShell->GetGameSelectWindow().AddRecord(setup);
}

void KeepGame(const nf_GameSetup& setup)
{
    g_pNetShell->GetGameSelectWindow().KeepRecord(setup);
}
