// Writes an AVI file: pictures in MPEG-4, and one channel of sound of 8 bits.
#pragma once

#include "core/base/types.h"

#include <filesystem>
#include <memory>
#include <span>

struct FilmFormat
{
    int width = 0, height = 0;
    int picturesPerSecond = 10;
    bool hasSound = false;
    int quality = 2;    // 1 is the best, 31 the smallest
    int wholeEvery = 1; // the other pictures only hold what changes
};

class FilmWriter
{
public:
    static constexpr int k_SoundRate = 22050;

    FilmWriter(const std::filesystem::path& path,
        const FilmFormat& format); // throws when it cannot be written
    ~FilmWriter();

    void AddPicture(std::span<const u8> rgb); // rows of red, green and blue
    void AddSound(std::span<const u8> samples);
    void Finish();

private:
    struct Encoder;
    std::unique_ptr<Encoder> m_encoder;
};
