// The path that a notes file (.ANN) carries in place of a title: that of the saved game it belongs to.
#pragma once

#include "core/base/types.h"

#include <span>
#include <string>

std::string ReadSaveFileTitle(std::span<const u8> file); // at most 63 characters, empty when the file is damaged
