// What all data files of the game begin with: a checksum of the rest, and a letter that tells a text from a binary
// body.
#pragma once

#include "core/base/types.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

enum class BodyFormat : u8 { Text = 'a', Binary = 'b' };

struct Envelope
{
    BodyFormat format;
    std::span<const u8> body;

    std::string_view GetText() const { return { reinterpret_cast<const char*>(body.data()), body.size() }; }
};

// Nothing when the image is too short or of another format. The checksum may be anything: players edit these files.
std::optional<Envelope> OpenEnvelope(std::span<const u8> image);

std::vector<u8> WrapBody(BodyFormat format, std::span<const u8> body);

// Vehicle and inventory texts carry "cccc" in place of the checksum, on a line of its own with the letter.
std::vector<u8> WrapPlainText(std::string_view body);
