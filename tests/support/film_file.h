// Writes small films for tests: flat pictures, one colour each, and a tone beside them.
#pragma once

#include <filesystem>
#include <vector>

#include "platform/platform.h"

struct FilmRecipe
{
    std::vector<plat::u32> colours { 0xff0000, 0x00ff00, 0x0000ff, 0xffffff, 0x000000 }; // a picture each, as 0xRRGGBB
    int width = 32, height = 16;
    int picturesPerSecond = 10;
    int soundMs = 0; // 0: no sound
};

void WriteFilm(const std::filesystem::path&, const FilmRecipe& = {});
