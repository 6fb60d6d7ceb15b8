#pragma once

#include "net/dp/login.h"

#include <map>

namespace veln {

// Who may play on a server. As a text: the server's id, then a line for each account: public key and name.
struct Accounts
{
    ServerId serverId {};
    std::map<std::string, PublicKey> keys; // by name

    static Accounts Make(); // for a new server
    static std::optional<Accounts> Parse(std::string_view text);
    std::string Format() const;

    const PublicKey* Find(const std::string& name) const;
};

} // namespace veln
