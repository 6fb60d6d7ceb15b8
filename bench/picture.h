// The picture that every benchmark works on: a full screen of 16-bit pixels.
#pragma once

#include <SDL.h>

#include <cstdint>
#include <memory>
#include <vector>

inline constexpr int k_Width = 640;
inline constexpr int k_Height = 480;

using Picture = std::vector<std::uint16_t>;

inline Picture MakePicture()
{
    Picture pixels(k_Width * k_Height);
    std::uint32_t value = 1;
    for (auto& pixel : pixels) {
        value = value * 1664525 + 1013904223;
        pixel = static_cast<std::uint16_t>(value >> 16);
    }
    return pixels;
}

// The same pixels as SDL sees them.
inline std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> Wrap(Picture& pixels)
{
    return { SDL_CreateRGBSurfaceWithFormatFrom(
                 pixels.data(), k_Width, k_Height, 16, k_Width * sizeof(pixels[0]), SDL_PIXELFORMAT_RGB565),
        &SDL_FreeSurface };
}
