// The machine as the shell sees it. SdlMachine is what a player gets, HeadlessMachine what tests turn by hand.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace plat {

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using i16 = std::int16_t;
using i32 = std::int32_t;
using u32 = std::uint32_t;
using u64 = std::uint64_t;

struct Point
{
    i32 x = 0, y = 0;
    bool operator==(const Point&) const = default;
};
struct Rect // right and bottom exclusive
{
    i32 left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Rect&) const = default;
};

// ---- clock -----------------------------------------------------------------------------------------------------

// Work that repeats beside the main thread: the pointer, the loading picture, network upkeep. Destruction ends it,
// paused or not; only its own pass must not destroy it.
class Ticker
{
public:
    virtual ~Ticker() = default;
    virtual void Pause() = 0;  // nests; returns when no pass is running, or at once inside the pass
    virtual void Resume() = 0; // without a pause before it: nothing
};

class Clock
{
public:
    virtual ~Clock() = default;
    virtual u32 NowMs() const = 0; // stamps every event; wraps, so compare by unsigned difference

    // The player's machine runs each ticker on a thread of its own. The headless one runs the passes that are due
    // inside Wait, on the main thread, so that a test sees the same order every time. The first pass comes after one
    // period, and one that was missed is not made up for. Nobody else sleeps.
    virtual std::unique_ptr<Ticker> Every(u32 ms, std::function<void()> pass) = 0;
    virtual void Wait(u32 ms) = 0; // once per frame; ends early when input or a message arrives
};

// ---- windows ---------------------------------------------------------------------------------------------------

using WindowId = u32; // 0: none; a host's own window goes by the id that SDL gave it

// The four words that a host forwards through ShellWindowProc.
struct Message
{
    WindowId window = 0;
    u32 code = 0; // one of ShellMessage
    std::uintptr_t a = 0;
    std::intptr_t b = 0;
};
enum class Answer { Ok, Cancel };
enum class Alert { Stop, Warning, Note };

class Windows
{
public:
    virtual ~Windows() = default;
    virtual WindowId Open(std::string_view title, i32 width, i32 height) = 0; // 0: failed
    virtual void Close(WindowId) = 0;
    virtual bool Next(WindowId, Message&) = 0; // of this window or of none, in order; never blocks
    virtual void Post(const Message&) = 0;
    virtual void Default(const Message&) = 0; // for what nobody took: k_MsgPointerQuery shows the pointer
    virtual void Minimise(WindowId) = 0;      // one attempt each; the system may refuse
    virtual bool Restore(WindowId) = 0;
    virtual bool IsMinimised(WindowId) const = 0;
    virtual bool IsForeground(WindowId) const = 0;
    virtual void TakeFocus(WindowId) = 0;
    virtual void ShowPointer(bool) = 0;
    virtual Point PointerPosition() const = 0; // in pixels of the shell's picture
    virtual void MovePointer(Point) = 0;
    virtual Answer Ask(WindowId owner, Alert, std::string_view title, std::string_view text, bool withCancel) = 0;
};

// ---- display ---------------------------------------------------------------------------------------------------

struct Mode
{
    u32 width = 0, height = 0, depth = 0;
};

struct Adapter
{
    std::string driver, description;
    bool trilinear = false;
    u32 renderDepths = 0; // bit set, as the display table stores it
    u64 memory = 0;       // bytes
    std::vector<Mode> modes;
};

// 16-bit pixels at an address that stays the same while the picture lives.
struct Pixels
{
    u8* bits = nullptr;
    i32 pitch = 0; // bytes from row to row
    u32 width = 0, height = 0;
    bool green6 = true; // 5-6-5, else 5-5-5
};

// The visible picture. One Lock spans a whole act (moving the pointer, presenting a frame, one loading step), so nobody
// sees half of it. Locks of one thread nest. Pause tickers before you lock; call nothing of Windows while you hold it.
class Screen
{
public:
    virtual ~Screen() = default;
    virtual Pixels Lock() = 0;
    virtual void Unlock(std::span<const Rect> changed) = 0;
};

class Display
{
public:
    virtual ~Display() = default;
    virtual u32 Level() const = 0;                      // 0: none; 0x600 and above: usable
    virtual u32 OfferedDepth(bool exclusive) const = 0; // what the shell may have, not what the desktop runs
    virtual std::vector<Adapter> Adapters() const = 0;  // at least one with 640 x 480 x 16
    virtual std::unique_ptr<Screen> Open(WindowId, const Mode&, bool exclusive) = 0; // null: refused
};

// ---- input -----------------------------------------------------------------------------------------------------

struct Object
{
    enum class Kind { Axis, Button, Hat, Key } kind;
    u32 offset; // its place in the device's state, which names it in events
    std::string name;
};
struct Change
{
    u32 offset = 0;
    i32 value = 0;
    u32 time = 0;
};

// Keyboard and mouse are lost with the foreground, a stick when it is pulled out: Lost once, then NotAcquired.
enum class Read { Ok, Empty, NotAcquired, Lost, Failed };

// A keyboard, a mouse or a stick. platform/keys.h tells the offsets and names of its objects.
class Device
{
public:
    virtual ~Device() = default;
    virtual const std::string& Product() const = 0;
    virtual const std::vector<Object>& Objects() const = 0; // always in the same order
    virtual bool Acquire() = 0;
    virtual void Unacquire() = 0;
    virtual Read Next(Change&) = 0;          // oldest buffered change
    virtual i32 Value(u32 offset) const = 0; // state now; 0 while not acquired
};

class Input
{
public:
    virtual ~Input() = default;
    virtual std::unique_ptr<Device> Keyboard(WindowId) = 0;
    // Axes move by pixels of the picture, in step with the system pointer; only a full screen grabs it.
    virtual std::unique_ptr<Device> Mouse(WindowId, bool exclusive) = 0; // read on any one thread
    virtual std::vector<std::unique_ptr<Device>> Sticks(i32 min, i32 max) = 0;
};

// ---- sound, films, disc ----------------------------------------------------------------------------------------

struct Samples
{
    std::span<const u8> bytes;
    u32 rate = 22050, bits = 8, channels = 1;
};

// One sound with its own copy of the samples. Destruction stops it.
class Voice
{
public:
    virtual ~Voice() = default;
    virtual void Play(bool loop) = 0; // on a playing voice: goes on
    virtual void Stop() = 0;
    virtual bool IsPlaying() const = 0;
    virtual void SetVolume(i32 hundredthsOfDecibel) = 0; // 0 full, -10000 silent
};

// Sound that arrives piece by piece, as a film's does: 16 bits, 44100 Hz, left and right in turn. Made halted;
// destruction stops it.
class SoundStream
{
public:
    virtual ~SoundStream() = default;
    virtual void Run() = 0;
    virtual void Halt() = 0;                              // what waits is heard after the next Run
    virtual void Write(std::span<const i16> samples) = 0; // heard after what already waits
    virtual u32 Waiting() const = 0;                      // pairs of samples not yet heard
    virtual void Clear() = 0;                             // forgets what waits
    virtual void SetVolume(i32 hundredthsOfDecibel) = 0;
};

// There is always one; where the machine has none, a silent one.
class Sound
{
public:
    virtual ~Sound() = default;
    virtual std::unique_ptr<Voice> MakeVoice(const Samples&) = 0;
    virtual std::unique_ptr<SoundStream> MakeStream() { return nullptr; } // null: nobody would hear it
    virtual u32 MasterVolume() const = 0; // of this program alone: left in the low 16 bits, right in the high ones
    virtual void SetMasterVolume(u32) = 0;
};

// Decodes ahead of its own clock; headless, up to NowMs() inside Picture().
class Film
{
public:
    virtual ~Film() = default;
    virtual bool Run() = 0;
    virtual void Halt() = 0;
    virtual void Rewind() = 0;
    virtual bool AtEnd() const = 0;
    virtual u32 FramePeriodMs() const = 0;
    virtual const Pixels* Picture() = 0; // newest one that is due; never waits
    virtual bool HasSound() const = 0;
    virtual i32 Volume() const = 0;
    virtual void SetVolume(i32 hundredthsOfDecibel) = 0;
};

class Disc
{
public:
    virtual ~Disc() = default;
    virtual u32 Tracks() const = 0;
    virtual bool Play(u32 fromTrack) = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void Stop() = 0;
};

// ---- files -----------------------------------------------------------------------------------------------------

struct Found
{
    std::string name;
    std::int64_t written = 0; // seconds since 1970
};

// Everything under one root. Paths come as the game writes them: '\' or '/', any letter case. A path that would leave
// the root is not found, but links that lie there are the player's own and are followed. Only Read takes an absolute
// host path, for what the player named himself. errno tells why a file could not be read or written.
class Files
{
public:
    virtual ~Files() = default;
    virtual std::optional<std::vector<u8>> Read(std::string_view path) = 0;
    virtual std::optional<std::string> ReadText(std::string_view path) = 0;     // CR LF becomes LF
    virtual bool Replace(std::string_view path, std::span<const u8> whole) = 0; // the old file or the new, never half
    virtual bool Append(std::string_view path, std::string_view text) = 0;
    virtual bool Remove(std::string_view path) = 0;
    virtual bool ClearReadOnly(std::string_view path) = 0; // or the three above refuse such a file
    virtual bool Exists(std::string_view path) = 0;        // plain files only
    virtual bool MakeFolders(std::string_view path) = 0;
    virtual std::vector<Found> List(std::string_view folder, std::string_view pattern) = 0; // by name, any case
    virtual std::string FontPath(std::string_view face) = 0; // "arial.ttf" finds a face of the same measures

    // Waits for the other programs under this root. While it is held none of them gets it, which makes one step of
    // reading a file and replacing it. It ends with the program, too, and a program may take it again while it has it.
    virtual std::shared_ptr<void> Lock() = 0;

    // A large file of which pieces are read. Somebody may write it meanwhile: a piece that is gone cannot be read.
    class Archive
    {
    public:
        virtual ~Archive() = default;
        virtual u64 Size() const = 0;
        virtual std::optional<std::vector<u8>> Read(u64 offset, u64 size) const = 0; // all of it or nothing
    };
    virtual std::unique_ptr<Archive> Open(std::string_view path) = 0;
};

// Unpacks into dst and returns the bytes written, or nothing for damaged input or a name nobody knows.
std::optional<std::size_t> Unpack(std::string_view method, std::span<u8> dst, std::span<const u8> src);

// ---- network ---------------------------------------------------------------------------------------------------

struct Address
{
    std::string host; // its name, or four numbers
    u16 port = 0;

    bool IsThisMachine() const { return host == "localhost" || host.starts_with("127."); }
};

inline constexpr std::size_t k_MostUnread = 256 << 10; // bytes

// One TCP connection, or its like in memory. Destruction closes it.
class Stream
{
public:
    virtual ~Stream() = default;
    virtual bool Send(std::span<const u8>) = 0; // takes all; false: lost, or more than k_MostUnread wait for the other
    virtual std::optional<std::size_t> Receive(std::span<u8>) = 0; // 0: nothing now; no value: lost
    virtual void Wait(u32 ms) = 0;                                 // until something came; headless, other tickers run
};

class Listener
{
public:
    virtual ~Listener() = default;
    virtual std::unique_ptr<Stream> Accept() = 0; // null: nobody waits
};

class Network
{
public:
    virtual ~Network() = default;

    // To all of them at once; null where nobody answered in time. Only this, Stream::Wait and Run block.
    virtual std::vector<std::unique_ptr<Stream>> Connect(std::span<const Address> servers, u32 ms) = 0;
    virtual std::unique_ptr<Listener> Listen(u16 port, bool wholeNetwork) = 0; // null: taken

    // Runs a program that stands beside the library and waits for its end. True: it returned 0. In memory: false.
    virtual bool Run(std::string_view program, std::span<const std::string> arguments) = 0;
};

// ---- the machine -----------------------------------------------------------------------------------------------

// A network session outlives the run that began it: on the player's machine the clock, its tickers and the network
// belong to the process and are never destroyed.
class Machine
{
public:
    virtual ~Machine() = default;
    virtual Clock& GetClock() = 0;
    virtual Windows& GetWindows() = 0;
    virtual Display& GetDisplay() = 0;
    virtual Input& GetInput() = 0;
    virtual Sound& GetSound() = 0;
    virtual Files& GetFiles() = 0;
    virtual Network& GetNetwork() = 0;
    virtual std::unique_ptr<Film> OpenFilm(std::string_view path, bool green6) = 0; // null: missing or not playable
    virtual std::unique_ptr<Disc> OpenDisc() = 0;                                   // null: no drive
    virtual u64 TotalMemory() const = 0;
};

Machine& Current(); // there is one while ShellMain runs
void Install(std::unique_ptr<Machine>);

// ShellMain holds one: the machine of the player, where no other is installed already.
class DefaultMachine
{
public:
    DefaultMachine();
    ~DefaultMachine();

private:
    DefaultMachine(const DefaultMachine&) = delete;
    DefaultMachine& operator=(const DefaultMachine&) = delete;

    const bool m_installed;
};

inline u32 NowMs()
{
    return Current().GetClock().NowMs();
}

} // namespace plat
