/*
 * Unpacks data by a method that is named in text and looked up in k_Methods, upper or lower case
 * alike. An unknown name and a failed unpacking both give nullopt.
 */
#include "platform/platform.h"

#include <strings.h>
#include <zlib.h>

namespace plat {

using Method = std::optional<std::size_t> (*)(std::span<u8> dst, std::span<const u8> src);

static std::optional<std::size_t> UnpackZlib(std::span<u8> dst, std::span<const u8> src)
{
    // Goes in as the room in dst and comes out as the bytes written; too little room is a failure,
    // not a shortened result.
    uLongf size = dst.size();
    if (uncompress(dst.data(), &size, src.data(), src.size()) != Z_OK)
        return std::nullopt;
    return size;
}

static constexpr struct
{
    const char* name;
    Method unpack;
} k_Methods[] = {
    { "zlib", UnpackZlib },
};

std::optional<std::size_t> Unpack(std::string_view method, std::span<u8> dst, std::span<const u8> src)
{
    for (const auto& known : k_Methods)
        if (strcasecmp(known.name, std::string(method).c_str()) == 0)
            return known.unpack(dst, src);
    return std::nullopt;
}

} // namespace plat
