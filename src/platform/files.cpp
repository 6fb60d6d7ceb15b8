#include "platform/files.h"

#include "platform/fonts.h"

#include <fcntl.h>
#include <strings.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>

namespace plat {

namespace fs = std::filesystem;

// An open file of the host; -1 when it could not be opened.
class Descriptor
{
public:
    explicit Descriptor(int fd)
        : m_fd(fd)
    { }
    ~Descriptor()
    {
        if (m_fd >= 0)
            close(m_fd);
    }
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
    ~KeepErrno() { errno = m_errno; }

private:
    int m_errno = errno;
};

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

static bool NameLess(const std::string& a, const std::string& b)
{
    const int order = strcasecmp(a.c_str(), b.c_str());
    return order != 0 ? order < 0 : a < b;
}

// The names on the way to a file, "." and ".." worked out. Nothing where the path leads out of the root.
static std::optional<std::vector<std::string>> SplitPath(std::string_view path)
{
    if (path.starts_with('/') || path.find('\0') != path.npos)
        return std::nullopt;

    std::vector<std::string> names;
    while (!path.empty()) {
        const std::size_t end = std::min(path.find_first_of("\\/"), path.size());
        const std::string_view name = path.substr(0, end);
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

static std::optional<u64> PlainFileSize(int fd)
{
    struct stat info;
    if (fd < 0 || fstat(fd, &info) != 0 || !S_ISREG(info.st_mode))
        return std::nullopt;
    return static_cast<u64>(info.st_size);
}

template <class Bytes> static std::optional<Bytes> ReadWhole(const fs::path& host)
{
    const Descriptor file(open(host.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    const auto size = PlainFileSize(file);
    if (!size)
        return std::nullopt;

    Bytes bytes(*size, {});
    std::size_t have = 0;
    while (have < bytes.size()) {
        const ssize_t got = read(file, bytes.data() + have, bytes.size() - have);
        if (got < 0 && errno == EINTR)
            continue;
        if (got < 0)
            return std::nullopt;
        if (got == 0)
            break;
        have += static_cast<std::size_t>(got);
    }
    bytes.resize(have); // somebody may have cut it meanwhile
    return bytes;
}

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
    m_root = fs::canonical(root, error);
    if (error)
        m_root = fs::absolute(root, error);
}

bool DiskFiles::IsInside(const fs::path& real) const
{
    return std::mismatch(m_root.begin(), m_root.end(), real.begin(), real.end()).first == m_root.end();
}

std::optional<std::string> DiskFiles::FindName(const fs::path& folder, std::string_view name)
{
    struct stat info;
    if (stat(folder.c_str(), &info) != 0 || !S_ISDIR(info.st_mode))
        return NotFound();
    const std::int64_t changed = info.st_mtim.tv_sec * std::int64_t { 1'000'000'000 } + info.st_mtim.tv_nsec;

    std::lock_guard lock(m_mutex);
    Folder& known = m_folders[folder];
    if (known.changed != changed) {
        known.names.clear();
        std::error_code error;
        for (fs::directory_iterator i(folder, error), end; !error && i != end; i.increment(error))
            known.names.push_back(i->path().filename());
        std::ranges::sort(known.names, NameLess);

        // The time of change is coarse: a folder changed just now may change again without showing it.
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        const bool settled = std::chrono::nanoseconds(now).count() - changed > 50'000'000;
        known.changed = settled ? changed : 0;
    }

    const std::string wanted(name);
    if (std::ranges::binary_search(known.names, wanted, NameLess))
        return wanted;
    const auto less = [](const std::string& a, const std::string& b) { return strcasecmp(a.c_str(), b.c_str()) < 0; };
    const auto found = std::ranges::lower_bound(known.names, wanted, less);
    if (found == known.names.end() || less(wanted, *found))
        return NotFound();
    return *found;
}

std::optional<fs::path> DiskFiles::Find(std::string_view path)
{
    const auto names = SplitPath(path);
    if (!names)
        return NotFound();

    fs::path host = m_root;
    for (const std::string& name : *names) {
        const auto found = FindName(host, name);
        if (!found)
            return std::nullopt;
        host /= *found;
    }
    std::error_code error;
    host = fs::canonical(host, error);
    if (error || !IsInside(host))
        return NotFound();
    return host;
}

std::optional<fs::path> DiskFiles::FindPlace(std::string_view path)
{
    const std::size_t nameStart = path.find_last_of("\\/") + 1; // 0 where there is no folder
    const std::string_view name = path.substr(nameStart);
    const auto folder = path.starts_with('/') ? std::nullopt : Find(path.substr(0, nameStart));
    if (!folder || name.empty() || name == "." || name == ".." || name.find('\0') != name.npos)
        return NotFound();
    if (FindName(*folder, name))
        return Find(path);
    return IsFolder(*folder) ? std::optional(*folder / name) : NotFound();
}

std::string DiskFiles::HostPath(std::string_view path)
{
    const auto host = Find(path);
    std::error_code error;
    return host && fs::is_regular_file(*host, error) ? host->string() : std::string();
}

std::optional<std::vector<u8>> DiskFiles::Read(std::string_view path)
{
    const auto host = path.starts_with('/') ? std::optional<fs::path>(path) : Find(path);
    return host ? ReadWhole<std::vector<u8>>(*host) : std::nullopt;
}

std::optional<std::string> DiskFiles::ReadText(std::string_view path)
{
    const auto host = Find(path);
    auto text = host ? ReadWhole<std::string>(*host) : std::nullopt;
    if (!text)
        return std::nullopt;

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
        aside = folder / (".kx3-" + std::to_string(getpid()) + "-" + std::to_string(s_count++));
        const int fd = open(aside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (fd >= 0 || errno != EEXIST)
            return fd;
    }
}

bool DiskFiles::Replace(std::string_view path, std::span<const u8> whole)
{
    const auto target = FindPlace(path);
    if (!target)
        return false;

    const auto step = [] {
        if (g_OnReplaceStep)
            g_OnReplaceStep();
    };
    fs::path aside;
    {
        const Descriptor file(CreateAside(target->parent_path(), aside));
        if (file < 0)
            return false;
        step();
        bool done = WriteAll(file, whole) && fsync(file) == 0;
        step();
        done = done && rename(aside.c_str(), target->c_str()) == 0;
        if (!done) {
            const KeepErrno keep;
            unlink(aside.c_str());
            return false;
        }
    }
    step();
    const Descriptor folder(open(target->parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folder >= 0)
        fsync(folder);
    return true;
}

bool DiskFiles::Append(std::string_view path, std::string_view text)
{
    const auto target = FindPlace(path);
    if (!target)
        return false;
    const Descriptor file(open(target->c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC | O_NONBLOCK, 0666));
    return PlainFileSize(file) && WriteAll(file, { reinterpret_cast<const u8*>(text.data()), text.size() });
}

bool DiskFiles::Remove(std::string_view path)
{
    const std::string host = HostPath(path);
    return !host.empty() && unlink(host.c_str()) == 0;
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
        if (!found && mkdir(folder.c_str(), 0777) != 0 && errno != EEXIST)
            return false;
        std::error_code error;
        folder = fs::canonical(folder, error);
        if (error || !IsInside(folder) || !IsFolder(folder))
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
    return needsDot ? Matches(std::string(name) + '.', pattern) : Matches(name, pattern);
}

std::string DiskFiles::FontPath(std::string_view face)
{
    return FindFont(face);
}

class MappedFile : public Files::Mapping
{
public:
    MappedFile(void* start, std::size_t size)
        : m_start(start)
        , m_size(size)
    { }
    ~MappedFile() override
    {
        if (m_start)
            munmap(m_start, m_size);
    }
    std::span<const u8> Bytes() const override { return { static_cast<const u8*>(m_start), m_size }; }

private:
    void* m_start; // null: an empty file
    std::size_t m_size;
};

std::unique_ptr<Files::Mapping> DiskFiles::Map(std::string_view path)
{
    const auto host = Find(path);
    if (!host)
        return nullptr;
    const Descriptor file(open(host->c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    const auto size = PlainFileSize(file);
    if (!size)
        return nullptr;
    if (*size == 0)
        return std::make_unique<MappedFile>(nullptr, 0);

    void* start = mmap(nullptr, *size, PROT_READ, MAP_PRIVATE, file, 0);
    return start == MAP_FAILED ? nullptr : std::make_unique<MappedFile>(start, *size);
}

} // namespace plat
