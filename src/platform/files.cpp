/*
 * Serves the game's files from one root folder: paths with either slash and any case are matched,
 * name by name, to what the disk holds. SplitPath cuts a path into names, FindName looks each one
 * up in a remembered listing of its folder, and Find, FindEntry and FindPlace build host paths
 * from the results for the methods that read, write and list. The listings are shared between
 * threads under m_mutex, and a method that may add or remove a name calls ForgetNames afterwards.
 * Replace writes a new file beside the old one and renames it, while Append writes in place.
 */
#include "platform/files.h"

#include "platform/fonts.h"

#include <fcntl.h>
#include <signal.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <chrono>
#include <thread>

namespace plat {

namespace fs = std::filesystem;

// Begins the names of files that are being written, before the number of their process.
static constexpr std::string_view k_AsidePrefix = ".kx3-";

// What is larger is no such file, and nobody allocates for it.
static constexpr u64 k_MostBytes = 64 << 20, k_MostTextBytes = 16 << 20, k_MostSoundBytes = 256 << 20;

// An open file of the host; -1 when it could not be opened.
class Descriptor
{
public:
    // Owns the number from here on. The result of open goes in unchecked, and the user tests it
    // afterwards.
    explicit Descriptor(int fd)
        : m_fd(fd)
    { }
    ~Descriptor()
    {
        if (m_fd >= 0)
            close(m_fd);
    }
    // A copy would close the same number twice, and the second close could hit a file opened
    // since.
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    operator int() const { return m_fd; }

private:
    int m_fd;
};

// Puts errno back, which tells a caller why a file could not be had.
class KeepErrno
{
public:
    // Runs at the end of the scope, after cleanup calls that may have set errno themselves.
    ~KeepErrno() { errno = m_errno; }

private:
    // Taken at construction, so the object has to be declared before the cleanup starts.
    int m_errno = errno;
};

// The result converts to an optional of whatever type, so lookups with different results share
// this one exit.
static std::nullopt_t NotFound()
{
    errno = ENOENT;
    return std::nullopt;
}

static bool IsFolder(const fs::path& host)
{
    std::error_code error;
    return fs::is_directory(host, error);
}

// Names equal but for case end up side by side, "README" before "readme". Only identical names
// count as equal, which the exact search in FindName relies on.
static bool NameLess(const std::string& a, const std::string& b)
{
    const int order = strcasecmp(a.c_str(), b.c_str());
    return order != 0 ? order < 0 : a < b;
}

// The names on the way to a file, "." and ".." worked out. Nothing where the path leads out of the root.
static std::optional<std::vector<std::string>> SplitPath(std::string_view path)
{
    // A zero byte would end the name early in the host's C calls, which would then see another
    // path than the one checked here.
    if (path.starts_with('/') || path.find('\0') != path.npos)
        return std::nullopt;

    std::vector<std::string> names;
    // "Data\sub/../a.txt" collects Data and sub, drops sub at the "..", and ends as Data, a.txt.
    // Doubled slashes give empty names, which are passed over.
    while (!path.empty()) {
        const std::size_t end = std::min(path.find_first_of("\\/"), path.size());
        const std::string_view name = path.substr(0, end);
        // After the last name no slash follows; the limit keeps the cut within the string.
        path.remove_prefix(std::min(end + 1, path.size()));
        if (name == "..") {
            if (names.empty())
                return std::nullopt;
            names.pop_back();
        } else if (!name.empty() && name != ".") {
            names.emplace_back(name);
        }
    }
    return names;
}

// Asks the open file, not its path, so the answer fits what is read later even if the name has
// passed to another file. Folders, pipes and devices give nothing.
static std::optional<u64> PlainFileSize(int fd)
{
    struct stat info;
    if (fd < 0 || fstat(fd, &info) != 0 || !S_ISREG(info.st_mode))
        return std::nullopt;
    return static_cast<u64>(info.st_size);
}

// Returns how much there was; nothing when the disk fails.
static std::optional<std::size_t> ReadAll(int file, std::span<u8> bytes, u64 offset)
{
    std::size_t have = 0;
    // One pread may bring less than asked for, so it goes on until the span is full or the file
    // ends. The file's own position stays untouched, so reads through one descriptor do not
    // disturb each other.
    while (have < bytes.size()) {
        const ssize_t got = pread(file, bytes.data() + have, bytes.size() - have, static_cast<off_t>(offset + have));
        if (got < 0 && errno == EINTR)
            continue;
        if (got < 0)
            return std::nullopt;
        if (got == 0)
            break;
        have += static_cast<std::size_t>(got);
    }
    return have;
}

template <class Bytes> static std::optional<Bytes> ReadWhole(const fs::path& host, u64 most)
{
    // Without O_NONBLOCK, opening a pipe that nobody writes to would wait here, before its kind
    // can be checked.
    const Descriptor file(open(host.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    const auto size = PlainFileSize(file);
    // An empty optional compares as smaller than a number, so a failed open does not get this
    // error.
    if (size > most)
        errno = EFBIG;
    if (!size || size > most)
        return std::nullopt;

    // Holds the size seen above. What is appended to the file meanwhile is left out.
    Bytes bytes(*size, {});
    const auto have = ReadAll(file, { reinterpret_cast<u8*>(bytes.data()), bytes.size() }, 0);
    if (!have)
        return std::nullopt;
    bytes.resize(*have); // somebody may have cut it meanwhile
    return bytes;
}

// Writes at most 65536 bytes at a time, with a step for the tests after each write: 150000 bytes
// go as 65536, 65536 and 18928 if the disk takes them whole. An empty span succeeds without
// writing.
static bool WriteAll(int file, std::span<const u8> bytes)
{
    while (!bytes.empty()) {
        const ssize_t put = write(file, bytes.data(), std::min<std::size_t>(bytes.size(), 1 << 16));
        if (put < 0 && errno == EINTR)
            continue;
        if (put < 0)
            return false;
        bytes = bytes.subspan(static_cast<std::size_t>(put));
        if (g_OnReplaceStep)
            g_OnReplaceStep();
    }
    return true;
}

DiskFiles::DiskFiles(const fs::path& root)
{
    std::error_code error;
    // Worked out once, so a later change of the working directory does not move the root.
    // canonical needs an existing folder; for a missing one the absolute path is kept, and lookups
    // fail until it appears.
    m_root = fs::canonical(root, error);
    if (error)
        m_root = fs::absolute(root, error);
}

// Left by a process that was killed while it replaced a file: nobody will ever need it.
static bool IsLeftOver(const std::string& name)
{
    // The limit keeps substr from throwing on names shorter than the prefix.
    const std::string_view process = std::string_view(name).substr(std::min(name.size(), k_AsidePrefix.size()));
    pid_t id = 0;
    // Reading stops at the first character that is no digit: ".kx3-812-4" gives 812. Zero and
    // negative numbers would make kill ask about groups of processes.
    const bool isAside = name.starts_with(k_AsidePrefix)
        && std::from_chars(process.data(), process.data() + process.size(), id).ec == std::errc() && id > 0;
    // Signal 0 sends nothing and only asks whether the process exists. A refusal for lack of
    // rights means that it lives, so only ESRCH counts.
    return isAside && kill(id, 0) != 0 && errno == ESRCH;
}

static std::vector<std::string> ReadNames(const fs::path& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    // Errors do not throw: the loop ends, and the names read so far are returned.
    for (fs::directory_iterator i(folder, error), end; !error && i != end; i.increment(error)) {
        std::string name = i->path().filename();
        if (IsLeftOver(name))
            unlink(i->path().c_str());
        else
            names.push_back(std::move(name));
    }
    // FindName searches by halves, so the order must come from the same comparison.
    std::ranges::sort(names, NameLess);
    return names;
}

// Returns the name as the disk spells it. The folder is read again only when its time of change
// differs from the remembered one or none could be remembered.
std::optional<std::string> DiskFiles::FindName(const fs::path& folder, std::string_view name)
{
    // Memory cards count time in steps of two seconds, and the clock may be a tick ahead of the disk's: a folder
    // changed just now may change again without showing it.
    constexpr std::int64_t k_Second = 1'000'000'000, k_Tick = k_Second / 20;

    struct stat info;
    if (stat(folder.c_str(), &info) != 0 || !S_ISDIR(info.st_mode))
        return NotFound();
    const std::int64_t changed = info.st_mtim.tv_sec * k_Second + info.st_mtim.tv_nsec;
    // A time without a fraction suggests a coarse disk and has to be 2.05 seconds old before it is
    // relied on; others need 0.05 seconds.
    const std::int64_t settled = info.st_mtim.tv_nsec == 0 ? 2 * k_Second + k_Tick : k_Tick; // others keep fractions

    std::lock_guard lock(m_mutex);
    // A folder seen for the first time gets an empty entry, whose missing time differs from every
    // real one and so leads to a reading.
    Folder& known = m_folders[{ info.st_dev, info.st_ino }];
    if (known.changed != changed) {
        // Taken before the reading: a slow one would otherwise make a fresh change look settled.
        const std::chrono::nanoseconds now = std::chrono::system_clock::now().time_since_epoch();
        known.names = ReadNames(folder);
        // With fractions, a change 30 ms ago leaves the time empty and the next call reads again;
        // one 80 ms ago is remembered.
        known.changed = now.count() - changed > settled ? std::optional(changed) : std::nullopt;
    }

    const std::string wanted(name);
    // The exact spelling wins where several names differ only by case. Otherwise the first in
    // order is taken: "readme" finds "README" before "Readme".
    if (std::ranges::binary_search(known.names, wanted, NameLess))
        return wanted;
    const auto less = [](const std::string& a, const std::string& b) { return strcasecmp(a.c_str(), b.c_str()) < 0; };
    const auto found = std::ranges::lower_bound(known.names, wanted, less);
    // lower_bound gives the first name that is not below the wanted one. It is a match only if the
    // wanted one is not below it either.
    if (found == known.names.end() || less(wanted, *found))
        return NotFound();
    return *found;
}

// After a change of our own, which the folder's time does not show on every disk.
void DiskFiles::ForgetNames(const fs::path& folder)
{
    struct stat info;
    if (stat(folder.c_str(), &info) != 0)
        return;
    std::lock_guard lock(m_mutex);
    m_folders.erase({ info.st_dev, info.st_ino });
}

std::optional<fs::path> DiskFiles::FindEntry(std::string_view path)
{
    const auto names = SplitPath(path);
    if (!names)
        return NotFound();

    // An empty path runs through no names and gives the root itself.
    fs::path host = m_root;
    for (const std::string& name : *names) {
        const auto found = FindName(host, name);
        if (!found)
            return std::nullopt;
        host /= *found;
    }
    return host;
}

std::optional<fs::path> DiskFiles::Find(std::string_view path)
{
    const auto entry = FindEntry(path);
    std::error_code error;
    // Links are followed to the real file, so one that leads nowhere counts as not found.
    fs::path host = entry ? fs::canonical(*entry, error) : fs::path();
    return entry && !error ? std::optional(std::move(host)) : NotFound();
}

std::optional<fs::path> DiskFiles::FindPlace(std::string_view path)
{
    // Without a slash, npos + 1 wraps round to 0. "save\a.dat" splits into "save\" and "a.dat"; a
    // bare "a.dat" leaves an empty folder path, which means the root.
    const std::size_t nameStart = path.find_last_of("\\/") + 1; // 0 where there is no folder
    const std::string_view name = path.substr(nameStart);
    const auto folder = path.starts_with('/') ? std::nullopt : Find(path.substr(0, nameStart));
    if (!folder || name.empty() || name == "." || name == ".." || name.find('\0') != name.npos)
        return NotFound();
    // An existing name comes back with its links followed, so Replace renames over the file itself
    // and the link stays.
    if (FindName(*folder, name))
        return Find(path);
    // The part before the name may have turned out to be a plain file, in which nothing can be
    // made.
    return IsFolder(*folder) ? std::optional(*folder / name) : NotFound();
}

std::string DiskFiles::HostPath(std::string_view path)
{
    const auto host = Find(path);
    std::error_code error;
    // Folders count as missing, so Exists is false for them as well.
    return host && fs::is_regular_file(*host, error) ? host->string() : std::string();
}

std::optional<std::vector<u8>> DiskFiles::Read(std::string_view path)
{
    // A path with a leading slash is a host path: it is opened as spelled, without the root or the
    // lookup by case.
    const auto host = path.starts_with('/') ? std::optional<fs::path>(path) : Find(path);
    const bool isSound = MatchesPattern(path, "*.wav");
    return host ? ReadWhole<std::vector<u8>>(*host, isSound ? k_MostSoundBytes : k_MostBytes) : std::nullopt;
}

std::optional<std::string> DiskFiles::ReadText(std::string_view path)
{
    const auto host = Find(path);
    auto text = host ? ReadWhole<std::string>(*host, k_MostTextBytes) : std::nullopt;
    if (!text)
        return std::nullopt;

    // Turns each "\r\n" into "\n" in place; kept never overtakes i, so nothing unread is
    // overwritten. A "\r" without a "\n" after it stays.
    std::size_t kept = 0;
    for (std::size_t i = 0; i < text->size(); i++)
        if ((*text)[i] != '\r' || i + 1 == text->size() || (*text)[i + 1] != '\n')
            (*text)[kept++] = (*text)[i];
    text->resize(kept);
    return text;
}

// Makes a file of its own beside the one that it is to replace.
static int CreateAside(const fs::path& folder, fs::path& aside)
{
    static std::atomic<u32> s_count = 0;
    for (;;) {
        // The process number keeps programs apart and the counter keeps threads apart. IsLeftOver
        // reads the number back, so the two must agree on the form of the name.
        aside = folder / (std::string(k_AsidePrefix) + std::to_string(getpid()) + "-" + std::to_string(s_count++));
        // O_EXCL refuses a name that exists, and the loop tries the next number. Other errors end
        // it with -1.
        const int fd = open(aside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (fd >= 0 || errno != EEXIST)
            return fd;
    }
}

// A file without any right to write is the player's word, which holds for root as well.
static bool IsReadOnly(const fs::path& host)
{
    struct stat info;
    if (stat(host.c_str(), &info) != 0)
        return false; // not there yet
    if ((info.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH)) != 0)
        return access(host.c_str(), W_OK) != 0;
    // No call has failed here, so the reason is set by hand.
    errno = EACCES;
    return true;
}

// The new content is flushed before the rename; otherwise a power cut could leave the name on a
// file whose bytes never reached the disk. The file aside lies in the target's folder because
// rename does not cross file systems.
bool DiskFiles::Replace(std::string_view path, std::span<const u8> whole)
{
    const auto target = FindPlace(path);
    if (!target || IsReadOnly(*target))
        return false;

    const auto step = [] {
        if (g_OnReplaceStep)
            g_OnReplaceStep();
    };
    const fs::path folder = target->parent_path();
    fs::path aside;
    {
        const Descriptor file(CreateAside(folder, aside));
        if (file < 0)
            return false;
        step();
        struct stat old;
        // The new file takes over the old one's rights, which the rename would otherwise lose.
        if (stat(target->c_str(), &old) == 0)
            fchmod(file, old.st_mode); // some disks have no modes
        bool done = WriteAll(file, whole) && fsync(file) == 0;
        step();
        // Skipped after a failed write or flush, which leaves the old file as it was.
        done = done && rename(aside.c_str(), target->c_str()) == 0;
        if (!done) {
            const KeepErrno keep;
            unlink(aside.c_str());
            return false;
        }
    }
    ForgetNames(folder);
    step();
    // The new name is stored in the folder, so that is flushed too. Failing here does not change
    // the result, as the replacement has already happened.
    const Descriptor folderFile(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folderFile >= 0)
        fsync(folderFile);
    return true;
}

bool DiskFiles::Append(std::string_view path, std::string_view text)
{
    const auto target = FindPlace(path);
    if (!target || IsReadOnly(*target))
        return false;
    const Descriptor file(open(target->c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC | O_NONBLOCK, 0666));
    // Comes before the result is known: the open may have made the file even if the writing fails.
    ForgetNames(target->parent_path());
    return PlainFileSize(file) && WriteAll(file, { reinterpret_cast<const u8*>(text.data()), text.size() });
}

// Of a link, the link goes.
bool DiskFiles::Remove(std::string_view path)
{
    const auto entry = FindEntry(path);
    std::error_code error;
    // The checks follow links, so a link to a plain file passes, while folders and links to
    // nowhere are refused.
    if (!entry || !fs::is_regular_file(*entry, error) || IsReadOnly(*entry) || unlink(entry->c_str()) != 0)
        return false;
    ForgetNames(entry->parent_path());
    return true;
}

bool DiskFiles::ClearReadOnly(std::string_view path)
{
    const std::string host = HostPath(path);
    struct stat info;
    // Adds the owner's right only: 0444 becomes 0644. For a missing file the path is empty and
    // stat fails.
    return stat(host.c_str(), &info) == 0 && chmod(host.c_str(), info.st_mode | S_IWUSR) == 0;
}

// On the folder itself: it leaves no file behind, and needs no right to write.
std::shared_ptr<void> DiskFiles::Lock()
{
    constexpr auto k_Pause = std::chrono::milliseconds(5);
    constexpr int k_MostPauses = 2000; // a program that was halted does not hold up the others for ever

    // Callers in this process share one lock. A second open would compete with the first, since
    // flock belongs to the opening and not to the process.
    if (auto held = m_lock.lock())
        return held;
    const auto folder = std::make_shared<Descriptor>(open(m_root.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    // Waits up to 2000 times 5 ms, about ten seconds, then goes on without the lock. Errors other
    // than a lock held elsewhere end the wait at once.
    for (int i = 0; i < k_MostPauses && flock(*folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; i++)
        std::this_thread::sleep_for(k_Pause);
    // Only a weak reference stays here: when the last holder lets go, the descriptor closes and
    // the lock ends with it.
    m_lock = folder;
    return folder;
}

bool DiskFiles::Exists(std::string_view path)
{
    return !HostPath(path).empty();
}

bool DiskFiles::MakeFolders(std::string_view path)
{
    const auto names = SplitPath(path);
    if (!names)
        return false;

    fs::path folder = m_root;
    for (const std::string& name : *names) {
        const auto found = FindName(folder, name);
        folder /= found.value_or(name);
        // EEXIST means that somebody else made the folder since the lookup, which is just as good.
        if (!found && mkdir(folder.c_str(), 0777) != 0 && errno != EEXIST)
            return false;
        if (!found)
            ForgetNames(folder.parent_path());
        // Catches a plain file that stands where a folder is needed.
        if (!IsFolder(folder))
            return false;
    }
    return true;
}

std::vector<Found> DiskFiles::List(std::string_view folder, std::string_view pattern)
{
    std::vector<Found> files;
    const auto host = Find(folder);
    if (!host)
        return files;

    std::error_code error;
    for (fs::directory_iterator i(*host, error), end; !error && i != end; i.increment(error)) {
        const std::string name = i->path().filename();
        struct stat info;
        // Names with a leading dot stay out, and with them the files that Replace is still
        // writing. stat comes last since it asks the disk, and it follows links.
        if (!name.starts_with('.') && MatchesPattern(name, pattern) && stat(i->path().c_str(), &info) == 0
            && S_ISREG(info.st_mode))
            files.push_back({ name, info.st_mtim.tv_sec });
    }
    std::ranges::sort(files, NameLess, &Found::name);
    return files;
}

static bool Matches(std::string_view name, std::string_view pattern)
{
    while (!pattern.empty()) {
        const char wanted = pattern.front();
        pattern.remove_prefix(1);
        if (wanted == '*') {
            // The star may stand for nothing or for the whole rest, so each remaining tail is
            // tried against what follows it.
            for (std::size_t i = 0; i <= name.size(); i++)
                if (Matches(name.substr(i), pattern))
                    return true;
            return false;
        }
        if (wanted == '?' && (name.empty() || name.front() == '.'))
            continue;
        if (name.empty() || (wanted != '?' && strncasecmp(&wanted, name.data(), 1) != 0))
            return false;
        name.remove_prefix(1);
    }
    return name.empty();
}

bool MatchesPattern(std::string_view name, std::string_view pattern)
{
    // A name without a dot has an empty extension.
    const bool needsDot = pattern.find('.') != pattern.npos && name.find('.') == name.npos;
    // "README" is compared as "README.", so "*.*" finds it too.
    return needsDot ? Matches(std::string(name) + '.', pattern) : Matches(name, pattern);
}

std::string DiskFiles::FontPath(std::string_view face)
{
    return FindFont(face);
}

// Reads parts of one file through a descriptor that stays open. It keeps reaching the same file
// even when Replace puts another under its name.
class OpenFile : public Files::Archive
{
public:
    explicit OpenFile(const fs::path& host)
        : m_file(open(host.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK))
    { }

    bool IsPlainFile() const { return PlainFileSize(m_file).has_value(); }
    u64 Size() const override { return PlainFileSize(m_file).value_or(0); }

    std::optional<std::vector<u8>> Read(u64 offset, u64 size) const override
    {
        const u64 whole = Size();
        // The offset is checked first, or the subtraction would wrap. With 100 bytes and offset
        // 90, a size of 10 passes and 11 does not.
        if (offset > whole || size > std::min(whole - offset, k_MostSoundBytes))
            return std::nullopt;
        std::vector<u8> bytes(size);
        // A file cut short since the check gives fewer bytes, and then nothing is returned rather
        // than a part.
        const bool done = ReadAll(m_file, bytes, offset) == size;
        return done ? std::optional(std::move(bytes)) : std::nullopt;
    }

private:
    const Descriptor m_file;
};

std::unique_ptr<Files::Archive> DiskFiles::Open(std::string_view path)
{
    const auto host = Find(path);
    auto file = host ? std::make_unique<OpenFile>(*host) : nullptr;
    // The constructor cannot report a failed open; this check turns that, as well as a folder or a
    // pipe, into null.
    return file && file->IsPlainFile() ? std::move(file) : nullptr;
}

} // namespace plat
