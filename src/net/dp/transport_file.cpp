/*
 * Reads the two kinds of text that name servers: transport files with a list of them, and launch
 * files that lead to one session. Both are taken apart line by line by TakeLine, and each line
 * word by word, with the rest of the line as a name. A bad server line in a transport file costs
 * only that server, whereas a launch file without a usable server or session gives nothing. Server
 * names come out unique and short enough to choose a server by.
 */
#include "net/dp/transport_file.h"

#include "core/base/text.h"
#include "net/dp/frames.h"

#include <algorithm>
#include <charconv>

namespace veln {

// The next line, without its comment and the blanks around it. Empty ones are passed over; nothing at the end.
static std::optional<std::string_view> TakeLine(std::string_view* text)
{
    while (!text->empty()) {
        // With no line break left, find gives npos, and the minimum makes the line end with the
        // text.
        const std::size_t end = std::min(text->find('\n'), text->size());
        const std::string_view whole = text->substr(0, end);
        text->remove_prefix(std::min(end + 1, text->size()));
        const std::string_view line = TrimBlanks(whole.substr(0, whole.find('#')));
        if (!line.empty())
            return line;
    }
    return std::nullopt;
}

std::optional<plat::Address> ParseAddress(std::string_view text)
{
    const std::size_t colon = text.find(':');
    plat::Address address { std::string(text.substr(0, colon)), k_DefaultPort };
    if (colon != text.npos) {
        const char* end = text.data() + text.size();
        const auto [stop, error] = std::from_chars(text.data() + colon + 1, end, address.port);
        // The port must fill the rest: "play.example:80x" stops at the x and is refused, as are an
        // empty port and 0.
        if (error != std::errc() || stop != end || address.port == 0)
            return std::nullopt;
    }
    return address.host.empty() ? std::nullopt : std::optional(address);
}

static constexpr std::size_t k_MostName = 63; // what the program gets, and gives back to choose a server

static std::optional<ServerLine> ParseServer(std::string_view line, bool isInternet)
{
    const auto address = ParseAddress(TakeWord(&line));
    // On a local network no word is taken for the id, or the first word of the name would be lost.
    const std::string_view id = isInternet ? TakeWord(&line) : "0";
    ServerLine server;
    // An id of "0" is not parsed and leaves the field as initialised.
    if (!address || (id != "0" && !FromHex(id, server.id)))
        return std::nullopt;
    server.address = *address;
    server.name = SkipBlanks(line);
    if (server.name.empty())
        server.name = address->host;
    // Cut after the host has stood in for a missing name, so the limit holds for both.
    server.name.resize(std::min(server.name.size(), k_MostName));
    return server;
}

// Many machines are called alike: "debian", "debian 2".
static std::string MakeUnique(const std::string& name, const std::vector<ServerLine>& others)
{
    std::string unique = name;
    for (int i = 2; std::ranges::find(others, unique, &ServerLine::name) != others.end(); ++i) {
        const std::string number = ' ' + std::to_string(i);
        // Each try starts from the plain name, so "debian 2" is followed by "debian 3". A name of
        // 63 characters loses its last two to make room for " 2".
        unique = name.substr(0, k_MostName - number.size()) + number;
    }
    return unique;
}

std::optional<TransportFile> ParseTransportFile(std::string_view text)
{
    auto line = TakeLine(&text);
    if (!line)
        return std::nullopt;
    const std::string_view kind = TakeWord(&*line);
    TransportFile file { EqualsNoCase(kind, "internet"), std::string(SkipBlanks(*line)) };
    if (!file.isInternet && !EqualsNoCase(kind, "lan"))
        return std::nullopt;
    while ((line = TakeLine(&text))) {
        auto server = ParseServer(*line, file.isInternet);
        if (!server)
            continue;
        // SelectServer takes the first server with a matching name, so a second one of that name
        // could not be reached.
        server->name = MakeUnique(server->name, file.servers);
        file.servers.push_back(std::move(*server));
    }
    return file;
}

std::optional<LaunchFile> ParseLaunchFile(std::string_view text)
{
    LaunchFile file;
    while (auto line = TakeLine(&text)) {
        const std::string_view word = TakeWord(&*line), value = SkipBlanks(*line);
        // An address that cannot be read becomes an empty host, which fails the test at the end.
        // If a word is repeated, its last line counts.
        if (EqualsNoCase(word, "server"))
            file.server = ParseAddress(value).value_or(plat::Address {});
        else if (EqualsNoCase(word, "session"))
            file.session = value;
        else if (EqualsNoCase(word, "player"))
            file.player = value;
    }
    // The player may be missing; server and session may not.
    return file.server.host.empty() || file.session.empty() ? std::nullopt : std::optional(file);
}

} // namespace veln
