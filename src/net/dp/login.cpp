/*
 * Makes a signing key pair out of server id, user name and password, and signs and checks
 * challenges with libsodium. MakePublicKey and Sign both go through MakeKeys, so the same three
 * inputs lead to keys that fit together. No key is stored between calls: each call derives the
 * pair again.
 */
#include "net/dp/login.h"

#include <sodium.h>

namespace veln {

static_assert(std::tuple_size_v<ServerId> == crypto_pwhash_SALTBYTES);
static_assert(std::tuple_size_v<PublicKey> == crypto_sign_PUBLICKEYBYTES);
static_assert(std::tuple_size_v<Signature> == crypto_sign_BYTES);

namespace {

// The destructor wipes the secret key on each way out, also when making the keys has failed.
struct KeyPair
{
    ~KeyPair() { sodium_memzero(secretKey, sizeof secretKey); }

    PublicKey publicKey;
    u8 secretKey[crypto_sign_SECRETKEYBYTES];
};

} // namespace

static const u8* AsBytes(std::string_view text)
{
    return reinterpret_cast<const u8*>(text.data());
}

static bool MakeKeys(const ServerId& server, std::string_view user, std::string_view password, KeyPair* keys)
{
    [[maybe_unused]] static const int s_ready = sodium_init();
    std::array<u8, crypto_pwhash_SALTBYTES> salt;
    // The name is hashed with the server id as key, which brings a name of any length to the fixed
    // salt size and gives two users with the same password different keys.
    crypto_generichash(salt.data(), salt.size(), AsBytes(user), user.size(), server.data(), server.size());

    u8 seed[crypto_sign_SEEDBYTES];
    // The two limits and the algorithm shape the seed: changing one changes all keys, and public
    // keys made before no longer fit.
    const bool made
        = crypto_pwhash(seed, sizeof seed, password.data(), password.size(), salt.data(),
              crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE, crypto_pwhash_ALG_ARGON2ID13)
        == 0;
    if (made)
        crypto_sign_seed_keypair(keys->publicKey.data(), keys->secretKey, seed);
    sodium_memzero(seed, sizeof seed);
    return made;
}

std::optional<PublicKey> MakePublicKey(const ServerId& server, std::string_view user, std::string_view password)
{
    KeyPair keys;
    return MakeKeys(server, user, password, &keys) ? std::optional(keys.publicKey) : std::nullopt;
}

std::optional<Signature> Sign(
    const Challenge& challenge, const ServerId& server, std::string_view user, std::string_view password)
{
    KeyPair keys;
    if (!MakeKeys(server, user, password, &keys))
        return std::nullopt;
    Signature signature;
    crypto_sign_detached(signature.data(), nullptr, challenge.data(), challenge.size(), keys.secretKey);
    return signature;
}

bool IsSignedBy(const PublicKey& key, const Challenge& challenge, const Signature& signature)
{
    return crypto_sign_verify_detached(signature.data(), challenge.data(), challenge.size(), key.data()) == 0;
}

void FillRandom(std::span<u8> bytes)
{
    [[maybe_unused]] static const int s_ready = sodium_init();
    randombytes_buf(bytes.data(), bytes.size());
}

std::string ToHex(std::span<const u8> bytes)
{
    // One more than the digits, for the null that sodium_bin2hex writes: 16 bytes need 33
    // characters, and 32 are returned.
    std::string digits(bytes.size() * 2 + 1, '\0');
    sodium_bin2hex(digits.data(), digits.size(), bytes.data(), bytes.size());
    digits.pop_back();
    return digits;
}

bool FromHex(std::string_view digits, std::span<u8> bytes)
{
    std::size_t count = 0;
    return digits.size() == bytes.size() * 2
        && sodium_hex2bin(bytes.data(), bytes.size(), digits.data(), digits.size(), nullptr, &count, nullptr) == 0
        && count == bytes.size();
}

} // namespace veln
