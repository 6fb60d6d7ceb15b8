/*
 * Turns a recipe into a film. Each colour becomes one flat picture, followed by the sound up to
 * the moment when the next picture begins. Sound that outlasts the pictures is added before the
 * film is finished.
 */
#include "support/film_file.h"

#include "packer/film_writer.h"

#include <algorithm>

// A buzz from one moment to another.
static std::vector<plat::u8> MakeTone(int fromMs, int toMs)
{
    std::vector<plat::u8> tone;
    // Samples are counted from the start of the film, so the wave runs on unbroken where two
    // pieces meet.
    for (int i = fromMs * FilmWriter::k_SoundRate / 1000; i < toMs * FilmWriter::k_SoundRate / 1000; ++i)
        tone.push_back(i / 25 % 2 ? 192 : 64);
    return tone;
}

void WriteFilm(const std::filesystem::path& path, const FilmRecipe& recipe)
{
    FilmWriter film(path, { recipe.width, recipe.height, recipe.picturesPerSecond, recipe.soundMs > 0 });
    int soundMs = 0;
    for (std::size_t i = 0; i < recipe.colours.size(); ++i) {
        std::vector<plat::u8> picture;
        for (int pixel = 0; pixel < recipe.width * recipe.height; ++pixel) {
            for (const int shift : { 16, 8, 0 })
                picture.push_back(static_cast<plat::u8>(recipe.colours[i] >> shift));
        }
        film.AddPicture(picture);
        // With 10 pictures a second and 250 ms of sound, the pieces end at 100, 200, 250 and 250
        // ms; the last is empty.
        const int nextMs = std::min(static_cast<int>(i + 1) * 1000 / recipe.picturesPerSecond, recipe.soundMs);
        film.AddSound(MakeTone(soundMs, nextMs));
        soundMs = nextMs;
    }
    film.AddSound(MakeTone(soundMs, recipe.soundMs));
    film.Finish();
}
