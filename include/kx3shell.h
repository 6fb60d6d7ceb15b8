// All that a game's executable includes to run the shell: the two exports, the launch record, the messages of a window
// that the game owns itself.
#pragma once

#include <cstddef>
#include <cstdint>

// ---- the launch record -----------------------------------------------------------------------------------------
//
// Memory of the host's, at least sizeof(LaunchRecord) bytes, zeroed before the first call. Little-endian, natural
// alignment, texts end with a NUL. The shell touches nothing that is called "unused".

enum GameType : std::int32_t {
    GAME_SINGLE_PLAYER = 0,
    GAME_SINGLE_PLAYER_TRAINING = 1,
    GAME_SINGLE_PLAYER_PAST = 2,
    GAME_SINGLE_PLAYER_HISTORICAL = 3,
    GAME_INSTANT_ACTION = 4,
    GAME_MULTI_PLAYER = 5,
};

struct LaunchWeapon
{
    std::uint32_t token; // class of the weapon, as the vehicle files name it
    char fileName[16];
    std::uint32_t fileIndex;
    std::uint32_t ammo;
    std::uint32_t fullAmmo;
    std::uint32_t hptype; // hardpoint: HP1 to HP8 are 164 to 171, GRE is 172
    std::uint32_t reserved;
};
static_assert(sizeof(LaunchWeapon) == 40);

struct LaunchVehicle
{
    char chassis[13];
    char playerInfo[15]; // multiplayer only
    std::uint32_t chassisIndex;
    char variant[16]; // the name of its file, without .VAR
    std::uint32_t nWeapons;
    std::uint32_t activeWeapon; // counted from 1
    LaunchWeapon weapons[7];
    float iruv, radar, heat, motion, mag;
    std::int32_t sensors, fireControl, armor, size, maneuver, movement1, movement2;
    std::uint32_t perksFlaws[2];
    char reserved[160];
};
static_assert(sizeof(LaunchVehicle) == 552);
static_assert(offsetof(LaunchVehicle, playerInfo) == 13 && offsetof(LaunchVehicle, chassisIndex) == 28);
static_assert(offsetof(LaunchVehicle, weapons) == 56 && offsetof(LaunchVehicle, iruv) == 336);
static_assert(offsetof(LaunchVehicle, perksFlaws) == 384 && offsetof(LaunchVehicle, reserved) == 392);

struct LaunchPilot
{
    char name[16];
    LaunchVehicle vehicle;
};
static_assert(sizeof(LaunchPilot) == 568);

struct LaunchCharacter
{
    char name[16];
    std::int32_t status; // -1 killed, 0 available, 1 injured
};
static_assert(sizeof(LaunchCharacter) == 20);

struct ShellBlock
{
    std::uint32_t returnedFromGame; // the host leaves it as the shell set it: 1 after a launch
    std::uint32_t networkGame;
    std::uint32_t cleared8;
    std::uint32_t unused12;
    std::int32_t lastGameType;
    char missionName[16];
    char pilotName[32]; // the player's
    std::uint32_t unused68;
    std::int32_t kills; // the host's to fill after a mission, like the next three, the result and squadStatus
    std::int32_t casualties;
    std::int32_t shotsFired;
    std::int32_t shotsHit;
    std::uint8_t cleared88[104];
    std::int32_t missionResult;      // 2 success, 1 success in part, 0 failure
    std::int32_t squadCharacters[5]; // the shell's: who flies, by his place in launch.single.campaign; -1: nobody
    std::int32_t squadStatus[5];     // of the same ones, in the same order: -1 killed, 0 unhurt, 1 injured
    std::uint32_t playTitleMovie;    // 1 on the first call of a session
};
static_assert(sizeof(ShellBlock) == 240);
static_assert(offsetof(ShellBlock, missionName) == 20 && offsetof(ShellBlock, pilotName) == 36);
static_assert(offsetof(ShellBlock, kills) == 72 && offsetof(ShellBlock, missionResult) == 192);
static_assert(offsetof(ShellBlock, squadCharacters) == 196 && offsetof(ShellBlock, squadStatus) == 216);
static_assert(offsetof(ShellBlock, playTitleMovie) == 236);

// Campaign, training and historical games.
struct LaunchCharacters
{
    std::uint32_t nCharacters;
    LaunchCharacter characters[20];
};

struct LaunchOpponents
{
    std::uint32_t nOpponents;
    std::uint32_t unused3348;
    LaunchPilot opponents[5];
    std::uint32_t cleared6192[3];
    std::uint32_t fireTeams;
    std::uint32_t cleared6208;
};

struct SinglePlayerLaunch
{
    std::uint32_t nPilots;
    std::uint32_t unused500;
    LaunchPilot pilots[5]; // the player's own first
    union {
        LaunchCharacters campaign;
        LaunchOpponents instantAction;
    };
};

struct MultiplayerLaunch
{
    std::uint32_t unused496;
    std::uint32_t netTeam;
    std::uint32_t always1;
    std::uint32_t unused508;
    std::int32_t netMode; // 1 each against all, 2 beacons, 3 flags, 5 teams, 6 a duel
    std::uint32_t unused516;
    LaunchVehicle netVehicle;
    char players[30][24]; // the names of all who play; empty ones at the end
    std::uint8_t unused1792[4260];
    std::int32_t timeLimit; // minutes; 0: none
    std::int32_t killLimit;
    std::int32_t scoreLimit;
    std::int32_t lives[3];
    std::uint8_t victoryFlag;
    std::uint8_t captain;
    std::uint8_t friendlyFire;
    std::uint8_t unused6079[133];
};

// What to run, when ShellMain returns 2.
struct LaunchBlock
{
    std::uint32_t gameType;
    std::uint32_t netAPI; // ticket of the network session that goes on into the game; 0: none
    char mission[16];     // in a network game, a file of the folder "mission"
    std::uint32_t fromMissionNotes;
    char missionNotesFile[64];
    char saveFile[64];
    char saveFolder[64];
    std::int32_t particles;
    std::int32_t shadows;
    std::int32_t specularLighting;
    std::int32_t detailTexture;
    std::int32_t soundEffects;
    std::int32_t voiceOver;
    std::int32_t music;
    std::int32_t soundQuality;
    std::uint8_t unused252[13];
    char videoCard[200];
    std::uint8_t unused465[3];
    std::int32_t nVideoCard;
    std::int32_t displayWidth;
    std::int32_t displayHeight;
    std::int32_t trilinearFiltering;
    std::int32_t colorDepth;
    std::int32_t clippingPlane;
    std::int32_t shellVolume;
    union {
        SinglePlayerLaunch single;
        MultiplayerLaunch net;
    };
};
static_assert(sizeof(LaunchBlock) == 6212);
static_assert(offsetof(LaunchBlock, mission) == 8 && offsetof(LaunchBlock, fromMissionNotes) == 24);
static_assert(offsetof(LaunchBlock, saveFile) == 92 && offsetof(LaunchBlock, particles) == 220);
static_assert(offsetof(LaunchBlock, videoCard) == 265 && offsetof(LaunchBlock, nVideoCard) == 468);
static_assert(offsetof(LaunchBlock, shellVolume) == 492 && offsetof(LaunchBlock, single) == 496);
static_assert(offsetof(SinglePlayerLaunch, pilots) == 504 - 496);
static_assert(offsetof(SinglePlayerLaunch, campaign) == 3344 - 496);
static_assert(
    offsetof(LaunchOpponents, opponents) == 3352 - 3344 && offsetof(LaunchOpponents, fireTeams) == 6204 - 3344);
static_assert(
    offsetof(MultiplayerLaunch, netVehicle) == 520 - 496 && offsetof(MultiplayerLaunch, timeLimit) == 6052 - 496);
static_assert(offsetof(MultiplayerLaunch, victoryFlag) == 6076 - 496);

struct LaunchRecord
{
    std::uint8_t movieDrive; // letter of the drive that holds the films; 0: none
    std::uint8_t unused1[15];
    ShellBlock shell;
    std::uint32_t lobbyLaunch;
    std::uint32_t unused260;
    LaunchBlock launch;
};
static_assert(sizeof(LaunchRecord) == 6476);
static_assert(offsetof(LaunchRecord, shell) == 16 && offsetof(LaunchRecord, lobbyLaunch) == 256);
static_assert(offsetof(LaunchRecord, launch) == 264);

// ---- messages of a window that the host owns -------------------------------------------------------------------

enum ShellMessage : std::uint32_t {
    k_MsgQuit = 1,
    k_MsgClose,
    k_MsgDestroy,
    k_MsgPaint,     // b: the uncovered rectangle, four 16-bit words: left, top, right, bottom from the lowest word on
    k_MsgActivated, // b: the other window, where it belongs to the host or the shell, else 0
    k_MsgDeactivated,
    k_MsgKeyDown, // a: key code (src/platform/keys.h lists them; Escape is 27, Tab 9)
    k_MsgKeyUp,
    k_MsgSystemKeyUp,  // as KeyUp, while Alt is held
    k_MsgChar,         // a: character, Latin-1
    k_MsgPointerQuery, // which pointer to show over the window
};

// ---- the exports -----------------------------------------------------------------------------------------------

#define KX3_EXPORT extern "C" __attribute__((visibility("default")))

// Runs the shell until the player quits (0) or starts a game (2); -1: it could not be built, or had to end. Where it
// cannot start it tells the player why and returns 0. hostWindow is the SDL id of a window to run in, or 0. commandLine
// has 256 bytes: a lobby's launch file (NAME.veln517), which leads straight into its game, or nothing. It is empty
// after a 2.
//
// The present folder is the game's. There, data/BINDINGS.DEF holds the player's controls, which the game reads itself.
// The program kx3server stands beside the library: without it nobody can open a game on his own machine.
KX3_EXPORT std::int32_t ShellMain(void* library, void* unused, char* commandLine, std::int32_t unused2,
    std::uint32_t hostWindow, LaunchRecord* record);

// For a host that takes the messages of its own window itself: hands them on, from any thread. Nothing happens while no
// shell runs. Always 0.
KX3_EXPORT std::intptr_t ShellWindowProc(
    std::uint32_t window, std::uint32_t message, std::uintptr_t a, std::intptr_t b);
