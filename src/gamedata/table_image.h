// What the files of all rules tables share: an envelope around a text or a binary body.
#pragma once

#include "core/base/byte_reader.h"
#include "core/base/envelope.h"

#include <type_traits>

// The last byte of a text is not read: it stands for the end, as a rule a line end. The result is that of
// parseText(text), if it has one; bytesLeft when parseBinary(reader) leaves something or asks for more; 1 for a format
// nobody knows.
template <class ParseText, class ParseBinary>
i32 ReadTableImage(std::span<const u8> image, i32 bytesLeft, ParseText parseText, ParseBinary parseBinary)
{
    const auto envelope = OpenEnvelope(image);
    if (!envelope)
        return 1;
    if (envelope->format == BodyFormat::Binary) {
        ByteReader reader(envelope->body);
        parseBinary(reader);
        return reader.HasFailed() || reader.GetLeft() > 0 ? bytesLeft : 0;
    }

    std::string_view text = envelope->GetText();
    text.remove_suffix(text.empty() ? 0 : 1);
    if constexpr (std::is_void_v<std::invoke_result_t<ParseText, std::string_view>>) {
        parseText(text);
        return 0;
    } else {
        return parseText(text);
    }
}
