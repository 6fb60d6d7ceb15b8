// What the game's data files share: an envelope around a text or a binary body.
#pragma once

#include "core/base/byte_reader.h"
#include "core/base/envelope.h"

#include <type_traits>

namespace image_result {

inline constexpr i32 k_BytesLeft = 1; // or too few
inline constexpr i32 k_UnknownFormat = 2;

} // namespace image_result

template <class ParseText, class ParseBinary>
i32 ReadImage(std::span<const u8> image, ParseText parseText, ParseBinary parseBinary)
{
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return image_result::k_UnknownFormat;
    if (envelope->format == BodyFormat::Text) {
        parseText(envelope->GetText());
        return 0;
    }
    ByteReader reader(envelope->body);
    parseBinary(reader);
    return reader.HasFailed() || reader.GetLeft() > 0 ? image_result::k_BytesLeft : 0;
}

// For rules tables. The last byte of a text is not read: it stands for the end, as a rule a line end. The result is
// that of parseText(text), if it has one; bytesLeft for a binary body of another length; 1 for a format nobody knows.
template <class ParseText, class ParseBinary>
i32 ReadTableImage(std::span<const u8> image, i32 bytesLeft, ParseText parseText, ParseBinary parseBinary)
{
    i32 textResult = 0;
    const auto parse = [&](std::string_view text) {
        text.remove_suffix(text.empty() ? 0 : 1);
        if constexpr (std::is_void_v<std::invoke_result_t<ParseText, std::string_view>>)
            parseText(text);
        else
            textResult = parseText(text);
    };
    switch (ReadImage(image, parse, parseBinary)) {
    case image_result::k_UnknownFormat: return 1;
    case image_result::k_BytesLeft: return bytesLeft;
    default: return textResult;
    }
}
