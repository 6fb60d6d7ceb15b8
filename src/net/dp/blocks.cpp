/*
 * Moves keys, texts and blobs into and out of fields of fixed size, cutting what does not fit.
 * Texts are written by TakeText and read by GetText, which copes with a field that has no NUL. The
 * Clean functions run a record's own texts through both, so that outside data gets the form of
 * data made here.
 */
#include "net/dp/blocks.h"

#include <algorithm>
#include <cstring>
#include <string>

namespace veln {

void SessionFields::SetKey(u32 value)
{
    // The shifts are 24, 16, 8 and 0: 0x01020304 is stored as 1, 2, 3, 4 on any machine, and
    // GetKey joins it again.
    for (int i = 0; i < 4; ++i)
        key[i] = static_cast<u8>(value >> (24 - 8 * i));
}

void SessionFields::TakeDescription(const SessionFields& other)
{
    TakeText(name, GetText(other.name));
    TakeText(password, GetText(other.password));
    std::memcpy(userData, other.userData, sizeof userData);
    mostPlayers = other.mostPlayers;
    userWord = other.userWord;
}

void PlayerFields::SetBlob(std::span<const u8> bytes)
{
    std::memset(blob, 0, sizeof blob);
    blobLength = static_cast<u8>(std::min(bytes.size(), sizeof blob));
    std::copy_n(bytes.begin(), blobLength, blob);
}

ObjectKey MakeObjectKey(std::span<const u8> bytes)
{
    ObjectKey key;
    key.length = static_cast<i16>(std::min(bytes.size(), sizeof key.bytes));
    std::copy_n(bytes.begin(), key.length, key.bytes);
    return key;
}

std::string_view GetText(std::span<const char> field)
{
    return { field.data(), strnlen(field.data(), field.size()) };
}

void TakeText(std::span<char> field, std::string_view text)
{
    // One place is left for the NUL, so a field of 32 keeps 31 characters. The field must not be
    // empty.
    const std::string whole(text.substr(0, field.size() - 1)); // the text may stand in the field
    std::ranges::fill(field, '\0');
    std::ranges::transform(whole, field.begin(), [](char c) {
        // Without the cast, bytes from 0x80 up would be negative where char is signed, and would
        // turn into blanks.
        const bool isControl = static_cast<u8>(c) < ' ' || c == 0x7f;
        return isControl ? ' ' : c;
    });
}

void Clean(SessionFields* session)
{
    TakeText(session->name, GetText(session->name));
    TakeText(session->password, GetText(session->password));
}

void Clean(PlayerFields* player)
{
    TakeText(player->name, GetText(player->name));
    // A length of 200 becomes 16, so that whoever goes by it stays inside the blob.
    player->blobLength = std::min<u8>(player->blobLength, sizeof player->blob);
}

} // namespace veln
