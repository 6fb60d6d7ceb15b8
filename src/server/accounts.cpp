/*
 * Turns the accounts of a server into text and back, and finds a key by its name. Parse gives up
 * the whole text at the first bad key.
 */
#include "server/accounts.h"

#include "core/base/text.h"

namespace veln {

Accounts Accounts::Make()
{
    Accounts accounts;
    FillRandom(accounts.serverId);
    return accounts;
}

std::optional<Accounts> Accounts::Parse(std::string_view text)
{
    Accounts accounts;
    if (!FromHex(TakeWord(&text), accounts.serverId) || accounts.serverId == ServerId {})
        return std::nullopt;
    while (!(text = SkipBlanks(text)).empty()) {
        PublicKey key;
        if (!FromHex(TakeWord(&text), key))
            return std::nullopt;
        const std::size_t end = std::min(text.find('\n'), text.size());
        // The name is the rest of the line and may hold blanks. A key without a name is passed
        // over, and of two equal names the first stays, since emplace replaces nothing.
        if (const std::string_view name = TrimBlanks(text.substr(0, end)); !name.empty())
            accounts.keys.emplace(name, key);
        text.remove_prefix(end);
    }
    return accounts;
}

std::string Accounts::Format() const
{
    std::string text = ToHex(serverId) + "\n";
    for (const auto& [name, key] : keys)
        text += ToHex(key) + " " + name + "\n";
    return text;
}

const PublicKey* Accounts::Find(const std::string& name) const
{
    const auto found = keys.find(name);
    return found != keys.end() ? &found->second : nullptr;
}

} // namespace veln
