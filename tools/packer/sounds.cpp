#include "packer/sounds.h"

#include "packer/recipes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr int k_Rate = 22050; // the shell plays one channel of 8 bits at this rate, and nothing else

enum class Wave { Sine, Triangle, Square, Noise };

// A line of sounds.txt: NAME WAVE [at=SECONDS] [for=SECONDS] [pitch=HERTZ] [to=HERTZ] [loud=0..1] [rise=SECONDS]
struct Tone
{
    Wave wave = Wave::Sine;
    double at, length, pitch, endPitch, loud, rise;

    explicit Tone(const Recipe& recipe);
    void AddTo(std::vector<double>& sound) const;
};

} // namespace

Tone::Tone(const Recipe& recipe)
    : at(recipe.Find("at", 0))
    , length(recipe.Find("for", 0.1))
    , pitch(recipe.Find("pitch", 440))
    , endPitch(recipe.Find("to", pitch))
    , loud(recipe.Find("loud", 0.5))
    , rise(recipe.Find("rise", 0.002))
{
    static constexpr std::string_view k_Waves[] = { "sine", "triangle", "square", "noise" };
    const auto* name = std::ranges::find(k_Waves, recipe.GetWord(1));
    if (name == std::end(k_Waves))
        throw SampleError(recipe.GetPlace(), "no wave is called \"" + recipe.GetWord(1) + '"');
    wave = static_cast<Wave>(name - k_Waves);
}

static double GetWave(Wave wave, double turns, double noise)
{
    const double part = turns - std::floor(turns);
    switch (wave) {
    case Wave::Sine: return std::sin(2 * std::numbers::pi * part);
    case Wave::Triangle: return 1 - 4 * std::abs(part - 0.5);
    case Wave::Square: return part < 0.5 ? 0.7 : -0.7;
    case Wave::Noise: return noise;
    }
    return 0;
}

void Tone::AddTo(std::vector<double>& sound) const
{
    const auto first = static_cast<std::size_t>(at * k_Rate), count = static_cast<std::size_t>(length * k_Rate);
    sound.resize(std::max(sound.size(), first + count));
    std::minstd_rand random;
    std::uniform_real_distribution<double> spread(-1, 1);
    double turns = 0, noise = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const double seconds = static_cast<double>(i) / k_Rate, part = seconds / length;
        const double hertz = pitch * std::pow(endPitch / pitch, part);
        turns += hertz / k_Rate;
        noise += (spread(random) - noise) * std::min(1.0, hertz * 6 / k_Rate); // the pitch of a noise is its brightness
        const double fade = (1 - part) * (1 - part);
        sound[first + i] += loud * std::min(1.0, seconds / rise) * fade * GetWave(wave, turns, noise);
    }
}

static std::vector<u8> MakeWav(const std::vector<double>& sound)
{
    const auto size = static_cast<u32>(sound.size());
    ByteWriter file;
    file.WriteText("RIFF");
    file.WriteU32(36 + size);
    file.WriteText("WAVEfmt ");
    file.WriteU32(16);
    file.WriteU16(1);
    file.WriteU16(1);
    file.WriteU32(k_Rate);
    file.WriteU32(k_Rate);
    file.WriteU16(1);
    file.WriteU16(8);
    file.WriteText("data");
    file.WriteU32(size);
    for (double value : sound)
        file.WriteU8(static_cast<u8>(std::lround(std::clamp(value, -1.0, 1.0) * 127 + 128)));
    return file.Take();
}

void PackSounds(const std::filesystem::path& sample, GameFolder& game)
{
    std::map<std::string, std::vector<double>> sounds;
    for (const Recipe& recipe : ReadRecipes(sample / "sounds/sounds.txt"))
        Tone(recipe).AddTo(sounds[recipe.GetWord(0)]);
    for (const auto& [name, sound] : sounds)
        game.AddFile(name + ".wav", MakeWav(sound));
}
