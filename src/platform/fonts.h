// Font files of the host.
#pragma once

#include <string>
#include <string_view>

namespace plat {

// The file for a face that game data names by its file name, in any letter case: a free face with the same measures, or
// one that is installed under that very name. Empty: neither.
std::string FindFont(std::string_view face);

} // namespace plat
