/*
 * Turns SVG drawings into pictures by way of rsvg-convert. Compose makes each drawing one text
 * that needs no other file, and a hash of that text names the PNG in the folder m_kept, so a
 * drawing whose file exists is just read. Draw composes and names on the calling thread and leaves
 * rendering and reading to worker threads. Each name given out goes into m_used, so RemoveUnused
 * has to come after the last Draw or Keep.
 */
#include "packer/drawing.h"

#include "packer/png_reader.h"
#include "packer/recipes.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <regex>
#include <set>
#include <thread>

namespace fs = std::filesystem;

// In one line, so that the lines of a drawing keep their numbers.
static std::string Unwrap(std::string text)
{
    std::ranges::replace(text, '\n', ' ');
    return text;
}

// The defs of a drawing: its other parts only show them to those who look at it
// alone.
static std::string GetDefs(const fs::path& file)
{
    static constexpr std::string_view k_Start = "<defs>", k_End = "</defs>";
    const std::string text = ReadText(file);
    // From the first opening tag to the last closing one: several blocks come along together with
    // what stands between them.
    const std::size_t start = text.find(k_Start), end = text.rfind(k_End);
    if (start == text.npos || end == text.npos || end < start)
        throw SampleError({ file, 0 }, "has no <defs>");
    return text.substr(start, end + k_End.size() - start);
}

DrawingTable::DrawingTable(const fs::path& pictures, fs::path kept)
    : m_style(Unwrap(ReadText(pictures / "style.css")))
    , m_parts(Unwrap(GetDefs(pictures / "parts.svg")))
    , m_kept(std::move(kept))
{
    fs::create_directories(m_kept);
}

// The text holds all that shapes the look, so a change of style, parts, size or state also changes
// the hash made from it.
std::string DrawingTable::Compose(const Drawing& drawing) const
{
    std::string text = ReadText(drawing.file);
    // When there is no root, the second search starts at npos and finds nothing either.
    const std::size_t root = text.find("<svg"), end = text.find('>', root);
    if (root == text.npos || end == text.npos)
        throw SampleError({ drawing.file, 0 }, "is no drawing");

    // The size and the state take the place of the root's own; the file's are for
    // those who look at it alone.
    std::string tag = text.substr(root, end - root);
    // The whitespace in front is part of the match, so that an attribute such as stroke-width is
    // left alone.
    tag = std::regex_replace(tag, std::regex(R"(\s(width|height|class)="[^"]*")"), " ");
    tag += " width=\"" + std::to_string(drawing.width) + "\" height=\"" + std::to_string(drawing.height) + "\" class=\""
        + drawing.state + "\"";
    // The tag was cut out without its closing bracket, so one more character is replaced and the
    // bracket is written anew.
    text.replace(root, end + 1 - root, tag + "><style>" + m_style + "</style>" + m_parts);
    // Everything is in one file now.
    text = std::regex_replace(text, std::regex("@import \"style.css\";"), "");
    // A reference to "parts.svg#lamp" becomes "#lamp", which the defs put in above answer.
    return std::regex_replace(text, std::regex("\"parts.svg#"), "\"#");
}

// Runs a program and waits for it. False when it failed; what it complained
// about is in the log.
static bool Run(std::vector<std::string> words, const fs::path& log)
{
    // These point into words, which is a copy of the caller's list and lives until the program has
    // ended.
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    pid_t child = 0;
    // Looks the program up in PATH and returns an error number. Failing to start throws, while a
    // program that ran and failed gives false.
    const int failed = posix_spawnp(&child, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (failed != 0)
        throw std::runtime_error(words[0] + " is missing: install librsvg2-bin");
    int status = 0;
    // The status is 0 only after a normal exit with code 0; an end by a signal counts as failure
    // too.
    return waitpid(child, &status, 0) == child && status == 0;
}

// Two drawings can look the same and have one target: each works beside it
// under a name of its own.
static void Render(const Drawing& drawing, const std::string& svg, const fs::path& target, std::size_t job)
{
    // Job 4 with the target 77.png works with 77.png4.svg, 77.png4.log and 77.png4.new.
    const std::string base = target.string() + std::to_string(job);
    const fs::path source = base + ".svg", log = base + ".log", aside = base + ".new";
    // The unnamed stream closes at the end of this statement, so the text is on disk before the
    // converter reads it.
    std::ofstream(source, std::ios::binary) << svg;
    const bool drawn = Run({ "rsvg-convert", "--format", "png", "--output", aside, source }, log);
    const std::string complaint = ReadText(log);
    fs::remove(source);
    fs::remove(log);
    if (!drawn) {
        std::smatch fault;
        if (std::regex_search(complaint, fault, std::regex("line ([0-9]+) column [0-9]+ of data: ([^\n]*)")))
            throw SampleError({ drawing.file, std::stoi(fault[1]) }, fault[2]);
        throw SampleError({ drawing.file, 0 }, complaint);
    }
    // Done last, because Draw takes a file with the target's name for a finished picture.
    fs::rename(aside, target);
}

std::vector<Picture> DrawingTable::Draw(const std::vector<Drawing>& drawings)
{
    struct Job
    {
        std::string svg;
        fs::path file;
        std::exception_ptr failure;
    };
    std::vector<Job> jobs;
    for (const Drawing& drawing : drawings) {
        std::string svg = Compose(drawing);
        // Changes m_used, which has no lock, so it happens before the threads start. It also needs
        // svg before that is moved away.
        const fs::path file = Keep(svg, ".png");
        jobs.push_back({ std::move(svg), file, nullptr });
    }

    // Has its full size from the start, so each thread can write its own element without a lock.
    std::vector<Picture> pictures(jobs.size());
    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        // The atomic counter gives each index to one thread, and a thread that is done early takes
        // the next.
        for (std::size_t i = next++; i < jobs.size(); i = next++) {
            try {
                if (!fs::exists(jobs[i].file))
                    Render(drawings[i], jobs[i].svg, jobs[i].file, i);
                pictures[i] = ReadPng(jobs[i].file);
            } catch (...) {
                // An exception that left a thread would end the program, so it waits here for the
                // caller.
                jobs[i].failure = std::current_exception();
            }
        }
    };
    {
        // The threads are joined at the end of this block; after that, failures and pictures can
        // be read.
        std::vector<std::jthread> workers;
        // The count of cores may be reported as 0, which becomes 1 thread; 16 becomes 8.
        for (u32 i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 8u); ++i)
            workers.emplace_back(work);
    }
    // Goes in the order of the drawings, so the first faulty one is reported, whichever thread
    // failed first.
    for (const Job& job : jobs) {
        if (job.failure != nullptr)
            std::rethrow_exception(job.failure);
    }
    return pictures;
}

// ---- what is kept -------------------------------------------------------------------------------------------------

fs::path DrawingTable::Keep(const std::string& source, const std::string& extension)
{
    // A name that was asked for before is found again in the set, so asking twice does no harm.
    return *m_used.insert(m_kept / (std::to_string(std::hash<std::string> {}(source)) + extension)).first;
}

fs::path DrawingTable::Keep(
    const std::vector<Drawing>& drawings, const std::string& recipe, const std::string& extension)
{
    std::string source = recipe;
    // Takes the composed text and not the file's name, so a change in the shared style or parts
    // gives a new name as well.
    for (const Drawing& drawing : drawings)
        source += Compose(drawing);
    return Keep(source, extension);
}

void DrawingTable::RemoveUnused()
{
    for (const fs::path& file : ListFiles(m_kept)) {
        // Paths are compared as they are written, so the listed ones must begin with m_kept in the
        // same spelling.
        if (!m_used.contains(file))
            fs::remove(file);
    }
}
