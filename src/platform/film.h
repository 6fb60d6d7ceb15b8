// Films from files, through FFmpeg: pictures in the screen's pixels, sound through the machine's mixer.
#pragma once

#include <memory>
#include <string>

#include "platform/platform.h"

namespace plat {

enum class Decoding {
    WhenAsked, // up to the clock's time inside Picture(), nothing else: every run of a test sees the same
    Ahead,     // on a thread of its own
};

// Null: the file is missing or holds no picture that can be decoded. The sound and the clock outlive the film.
std::unique_ptr<Film> OpenFilmFile(
    const std::string& hostPath, bool green6, Sound&, const Clock&, Decoding = Decoding::WhenAsked);

} // namespace plat
