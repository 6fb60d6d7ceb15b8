// How a player proves who he is. The password stays where it was typed: a pair of keys is made from it, the server
// knows the public one and gets a signature.
#pragma once

#include "core/base/types.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veln {

using ServerId = std::array<u8, 16>; // all zero: a server without accounts
using PublicKey = std::array<u8, 32>;
using Challenge = std::array<u8, 32>;
using Signature = std::array<u8, 64>;

// A tenth of a second. Nothing when there is not enough memory. The same password gives other keys on another server.
std::optional<PublicKey> MakePublicKey(const ServerId& server, std::string_view user, std::string_view password);
std::optional<Signature> Sign(
    const Challenge& challenge, const ServerId& server, std::string_view user, std::string_view password);

bool IsSignedBy(const PublicKey& key, const Challenge& challenge, const Signature& signature);

void FillRandom(std::span<u8> bytes);

std::string ToHex(std::span<const u8> bytes);
bool FromHex(std::string_view digits, std::span<u8> bytes); // false: not two digits for each byte

} // namespace veln
