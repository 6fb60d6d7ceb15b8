// .VAR files: one variant of a vehicle each. Those of the game may be texts; the shell writes scrambled ones.
#pragma once

#include "core/base/types.h"

#include <optional>
#include <span>
#include <vector>

struct GearVariant;

// 0; 1 without an image or when a scrambled one does not add up, 2 for a format nobody knows.
i32 ReadVariant(GearVariant* variant, std::span<const u8> image);

// Without the detection values: the format has no room for them. Nothing when the texts are too long for a file.
std::optional<std::vector<u8>> WriteVariant(const GearVariant& variant);
