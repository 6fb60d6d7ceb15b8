/*
 * Makes an AVI for the game from each film recipe. ReadFilm turns the text into a FilmPlan, whose
 * drawings and layers are filled in step, so that the same index means the same thing in both.
 * PackFilms asks the DrawingTable for a kept file and, when there is none, has the drawings made,
 * and Write paints the layers picture by picture into a FilmWriter. New or kept, the film is then
 * copied into the game folder.
 */
#include "packer/films.h"

#include "packer/film_writer.h"
#include "packer/recipes.h"

#include <algorithm>
#include <cmath>

namespace fs = std::filesystem;

namespace {

// A film is a stack of drawings that come, move and go:
//   film 640x360 for=SECONDS rate=PICTURES-A-SECOND
//   sound NAME
//   DRAWING STATE width=PIXELS in=SECONDS rise=SECONDS out=SECONDS fall=SECONDS
//   x=PIXELS y=PIXELS tox=PIXELS toy=PIXELS
struct Layer
{
    // In seconds from the start of the film. The layer shows from in up to, but not at, out.
    double in, rise, out, fall;
    double x, y, toX, toY;
    Picture picture;

    // From 0, unseen, to 1. With in=1 rise=2 out=6 fall=1, second 2 gives min(0.5, 4, 1) = 0.5,
    // and second 5.5 gives min(2.25, 0.5, 1) = 0.5.
    double GetLight(double seconds) const
    {
        if (seconds < in || seconds >= out)
            return 0;
        // Without a rise or fall the layer is at full light at once, and nothing is divided by
        // zero.
        const double coming = rise > 0 ? (seconds - in) / rise : 1, going = fall > 0 ? (out - seconds) / fall : 1;
        return std::min({ coming, going, 1.0 });
    }
};

struct FilmPlan
{
    // 20 pictures a second, no sound, quality 3 and a whole picture at least every 40, which is 2
    // seconds.
    FilmFormat format { 640, 360, 20, false, 3, 40 };
    double seconds = 1;
    std::vector<u8> sound;
    std::vector<Drawing> drawings;
    std::vector<Layer> layers;
};

} // namespace

static FilmPlan ReadFilm(const fs::path& file, const fs::path& pictures, const Sounds& sounds)
{
    FilmPlan film;
    for (const Recipe& recipe : ReadRecipes(file)) {
        if (recipe.GetWord(0) == "film") {
            recipe.CheckNames({ "for", "rate" });
            // Has to stand above the drawings in the recipe, because their width, height and end
            // default to what the film has at that point.
            std::tie(film.format.width, film.format.height) = recipe.GetSize(1);
            film.format.picturesPerSecond = static_cast<int>(recipe.Find("rate", 20));
            film.seconds = recipe.Find("for", 1);
            if (film.format.picturesPerSecond < 1 || film.format.picturesPerSecond > 60)
                throw SampleError(recipe.GetPlace(), "a film has 1 to 60 pictures a second");
        } else if (recipe.GetWord(0) == "sound") {
            const auto found = sounds.find(recipe.GetWord(1));
            if (found == sounds.end())
                throw SampleError(recipe.GetPlace(), "sounds.txt has no \"" + recipe.GetWord(1) + '"');
            film.sound = ToBytes(found->second);
            film.format.hasSound = true;
        } else {
            recipe.CheckNames({ "width", "in", "rise", "out", "fall", "x", "y", "tox", "toy" });
            const int width = static_cast<int>(recipe.Find("width", film.format.width));
            film.drawings.push_back(
                { recipe.GetFile(pictures, 0, ".svg"), width, film.format.height, recipe.GetWord(1) });
            // The target defaults to the start, so a layer without tox and toy stays where it is.
            const double x = recipe.Find("x", 0), y = recipe.Find("y", 0);
            film.layers.push_back({ recipe.Find("in", 0), recipe.Find("rise", 0), recipe.Find("out", film.seconds),
                recipe.Find("fall", 0), x, y, recipe.Find("tox", x), recipe.Find("toy", y), {} });
        }
    }
    return film;
}

static void Paint(const Layer& layer, double seconds, double part, const FilmFormat& format, std::vector<u8>& rgb)
{
    // 256 stands for full light, so that the division by 256 below leaves a pixel's alpha
    // unchanged.
    const int light = static_cast<int>(layer.GetLight(seconds) * 256);
    if (light <= 0)
        return;
    // part runs over the whole film and not over the layer's own time: from x=0 to tox=100, the
    // layer is at 50 halfway through the film, whenever it came in.
    const int left = static_cast<int>(std::lround(std::lerp(layer.x, layer.toX, part)));
    const int top = static_cast<int>(std::lround(std::lerp(layer.y, layer.toY, part)));
    // The layer may hang over the edges: with left at -10, painting starts at column 0 with the
    // picture's column 10.
    for (int y = std::max(0, top); y < std::min(format.height, top + layer.picture.height); ++y) {
        for (int x = std::max(0, left); x < std::min(format.width, left + layer.picture.width); ++x) {
            const Picture::Pixel& pixel = layer.picture.At(x - left, y - top);
            const int alpha = pixel.alpha * light / 256;
            if (alpha == 0)
                continue;
            u8* to = &rgb[static_cast<std::size_t>(y * format.width + x) * 3];
            // Moves the old value towards the new one by alpha: from 100 to 200 with alpha 127
            // gives 100 + 12700 / 255 = 149. The difference may be negative, which int allows.
            to[0] = static_cast<u8>(to[0] + (pixel.red - to[0]) * alpha / 255);
            to[1] = static_cast<u8>(to[1] + (pixel.green - to[1]) * alpha / 255);
            to[2] = static_cast<u8>(to[2] + (pixel.blue - to[2]) * alpha / 255);
        }
    }
}

static void Write(const FilmPlan& film, const fs::path& path)
{
    FilmWriter writer(path, film.format);
    // A started picture does not count: 1.99 seconds at 10 a second give 19.
    const int count = static_cast<int>(film.seconds * film.format.picturesPerSecond);
    // Whole samples only: 22050 / 20 gives 1102.
    const std::size_t samples = FilmWriter::k_SoundRate / static_cast<std::size_t>(film.format.picturesPerSecond);
    for (int i = 0; i < count; ++i) {
        // New and zeroed for each picture, so the layers lie on black, later ones over earlier
        // ones.
        std::vector<u8> rgb(static_cast<std::size_t>(film.format.width * film.format.height) * 3);
        for (const Layer& layer : film.layers)
            Paint(layer, static_cast<double>(i) / film.format.picturesPerSecond, static_cast<double>(i) / count,
                film.format, rgb);
        writer.AddPicture(rgb);
        // Held to the sound's length, so that subspan stays in range. Once the sound is over the
        // piece is empty, and sound beyond the last picture is dropped.
        const std::size_t start = std::min(static_cast<std::size_t>(i) * samples, film.sound.size());
        writer.AddSound(std::span(film.sound).subspan(start, std::min(samples, film.sound.size() - start)));
    }
    writer.Finish();
}

void PackFilms(const fs::path& sample, DrawingTable& drawings, const Sounds& sounds, GameFolder& game)
{
    for (const fs::path& file : ListFiles(sample / "films", ".txt")) {
        FilmPlan film = ReadFilm(file, sample / "pictures", sounds);
        // The name depends on the recipe's text, the sound's bytes and the composed drawings, so a
        // change in one of them makes a new film.
        const fs::path kept
            = drawings.Keep(film.drawings, ReadText(file) + std::string(film.sound.begin(), film.sound.end()), ".avi");
        if (!fs::exists(kept)) {
            std::vector<Picture> pictures = drawings.Draw(film.drawings);
            for (std::size_t i = 0; i < pictures.size(); ++i)
                film.layers[i].picture = std::move(pictures[i]);
            const fs::path aside = kept.string() + ".new";
            // The kept name appears after the film is complete, because a file with that name is
            // taken as finished. Write has closed the file by the time it returns.
            Write(film, aside);
            fs::rename(aside, kept);
        }
        game.AddFile("SHELL/MOVIES/" + file.stem().string() + ".avi", ReadText(kept));
    }
}
