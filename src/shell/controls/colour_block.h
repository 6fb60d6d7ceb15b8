// A layout block that is nothing but a colour: "fontcolorred", "fontcolorgreen", "fontcolorblue".
#pragma once

#include "core/base/types.h"

#include <optional>
#include <string>

std::optional<u32> ReadColourBlock(const std::string& name); // nothing: there is no such block
