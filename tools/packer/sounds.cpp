/*
 * Mixes the tones of sounds.txt into samples and writes each sound as a WAV file. MakeSounds keeps
 * one buffer for each name, and tone lines add to it, so several lines under one name can sound
 * together. A plain sound grows with its tones, but a "loop" line fixes the length and has to
 * stand before the tones of that name, which then wrap round its end. PackSounds rounds the
 * finished buffers to bytes and puts a header before them.
 */
#include "packer/sounds.h"

#include "packer/recipes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace {

// GetWave casts an index into k_Waves to this type, so both must keep the same order.
enum class Wave { Sine, Triangle, Square, Noise };

// One tone of a sound: rises within a moment, then fades until its end.
struct Tone
{
    Wave wave = Wave::Sine;
    double at = 0, length = 0; // seconds
    double pitch = 0, endPitch = 0;
    double loud = 0, rise = 0;
};

} // namespace

static Wave GetWave(const Recipe& recipe)
{
    static constexpr std::string_view k_Waves[] = { "sine", "triangle", "square", "noise" };
    const auto* name = std::ranges::find(k_Waves, recipe.GetWord(1));
    if (name == std::end(k_Waves))
        throw SampleError(recipe.GetPlace(), "no wave is called \"" + recipe.GetWord(1) + '"');
    return static_cast<Wave>(name - k_Waves);
}

// "A4", "C#3".
static double GetPitch(const std::string& note, const Place& place)
{
    // The index is the number of half steps above C, with blanks for the sharps: D is 2, A is 9.
    static constexpr std::string_view k_Names = "C D EF G A B";
    const std::size_t name = k_Names.find(note[0]);
    const bool sharp = note.size() == 3 && note[1] == '#';
    const int octave = note.back() - '0';
    if (name == k_Names.npos || note.size() != 2u + sharp || octave < 0 || octave > 8)
        throw SampleError(place, '"' + note + "\" is no note, like A4 or C#3");
    // Counted from A4: A4 gives 0 and 440 Hz, C#3 gives 37 - 57 = -20 and about 138.6 Hz.
    const int halfSteps = octave * 12 + static_cast<int>(name) + sharp - (4 * 12 + 9);
    return 440 * std::pow(2, halfSteps / 12.0);
}

static double GetHeight(Wave wave, double turns, double noise)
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

// In a loop, what sounds on at the end goes on at the beginning.
static void Add(const Tone& tone, std::vector<double>& sound, bool isLoop)
{
    const auto first = static_cast<std::size_t>(tone.at * k_SoundRate);
    const auto count = static_cast<std::size_t>(tone.length * k_SoundRate);
    if (!isLoop)
        sound.resize(std::max(sound.size(), first + count));
    std::minstd_rand random;
    std::uniform_real_distribution<double> spread(-1, 1);
    // The factor for one sample: count steps of it lead from pitch to endPitch by equal ratios.
    // The max keeps a tone too short for one sample from dividing by 0.
    const double bend
        = std::pow(tone.endPitch / tone.pitch, 1.0 / static_cast<double>(std::max<std::size_t>(count, 1)));
    double turns = 0, noise = 0, pitch = tone.pitch;
    for (std::size_t i = 0; i < count; ++i, pitch *= bend) {
        const double seconds = static_cast<double>(i) / k_SoundRate, left = 1 - seconds / tone.length;
        // Summed sample by sample, so that a sliding pitch makes no jump in the wave.
        turns += pitch / k_SoundRate;
        noise += (spread(random) - noise) * std::min(1.0, pitch * 6 / k_SoundRate); // the pitch of a noise: how bright
        // The fade is squared: half way through, a quarter of the loudness is left.
        const double loud = tone.loud * std::min(1.0, seconds / tone.rise) * left * left;
        // The remainder matters in a loop only; otherwise the buffer was made long enough above.
        sound[(first + i) % sound.size()] += loud * GetHeight(tone.wave, turns, noise);
    }
}

static void Add(const Recipe& recipe, std::vector<double>& sound, bool isLoop)
{
    recipe.CheckNames({ "at", "for", "pitch", "to", "loud", "rise", "beat" });
    Tone tone { GetWave(recipe), recipe.Find("at", 0), recipe.Find("for", 0.1), recipe.Find("pitch", 440), 0,
        recipe.Find("loud", 0.5), recipe.Find("rise", 0.002) };
    tone.endPitch = recipe.Find("to", tone.pitch);
    const double beat = recipe.Find("beat", 0.5);
    // The other Add divides by length and pitch and raises the ratio of the pitches to a power, so
    // these must be above 0.
    if (std::min({ tone.at, tone.rise, beat }) < 0 || std::min({ tone.length, tone.pitch, tone.endPitch }) <= 0)
        throw SampleError(recipe.GetPlace(), "a sound needs a length and a pitch above 0, and no time below");
    bool hasNotes = false;
    // Words 0 and 1 are the name and the wave; from 2 on, what has no '=' is a note. Each note or
    // "." moves the start on by a beat: "A4 . C4" with beat 0.5 sounds at 0 and at 1 second.
    for (std::size_t i = 2; i < recipe.GetCount(); ++i) {
        const std::string& note = recipe.GetWord(i);
        if (note.find('=') != note.npos)
            continue;
        hasNotes = true;
        if (note != ".") {
            tone.pitch = tone.endPitch = GetPitch(note, recipe.GetPlace());
            Add(tone, sound, isLoop);
        }
        tone.at += beat;
    }
    if (!hasNotes)
        Add(tone, sound, isLoop);
}

Sounds MakeSounds(const std::filesystem::path& sample)
{
    Sounds sounds;
    std::map<std::string, bool> loops;
    for (const Recipe& recipe : ReadRecipes(sample / "sounds/sounds.txt")) {
        const std::string& name = recipe.GetWord(0);
        CheckName(recipe.GetPlace(), name);
        if (recipe.GetWord(1) == "loop") {
            if (recipe.GetNumber(2) <= 0)
                throw SampleError(recipe.GetPlace(), "a loop lasts more than 0 seconds");
            sounds[name].resize(static_cast<std::size_t>(recipe.GetNumber(2) * k_SoundRate));
            loops[name] = true;
        } else {
            Add(recipe, sounds[name], loops[name]);
        }
    }
    return sounds;
}

// ---- files --------------------------------------------------------------------------------------------------------

std::vector<u8> ToBytes(const std::vector<double>& sound)
{
    // A little noise, so that quiet tones don't turn into steps.
    std::minstd_rand random;
    std::uniform_real_distribution<double> spread(-0.5, 0.5);
    std::vector<u8> bytes;
    bytes.reserve(sound.size());
    // 128 is silence. The limits keep the result from 1 to 255, also where added tones go beyond
    // 1.
    for (const double height : sound)
        bytes.push_back(static_cast<u8>(std::lround(std::clamp(height * 127 + spread(random), -127.0, 127.0) + 128)));
    return bytes;
}

void PackSounds(const Sounds& sounds, GameFolder& game)
{
    for (const auto& [name, sound] : sounds) {
        const std::vector<u8> bytes = ToBytes(sound);
        const auto size = static_cast<u32>(bytes.size());
        ByteWriter file;
        file.WriteText("RIFF");
        // Counts what follows this field: 4 bytes of "WAVE", 24 of the format chunk, 8 of the data
        // chunk's head, then the samples.
        file.WriteU32(36 + size);
        file.WriteText("WAVEfmt ");
        file.WriteU32(16);
        file.WriteU16(1);
        file.WriteU16(1);
        file.WriteU32(k_SoundRate);
        file.WriteU32(k_SoundRate);
        file.WriteU16(1);
        file.WriteU16(8);
        file.WriteText("data");
        file.WriteU32(size);
        file.WriteBytes(bytes);
        game.AddFile(name + ".wav", file.Take());
        game.AddMediaName(name + ".wav");
    }
}
