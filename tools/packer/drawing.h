// SVG drawings, and what they look like in pixels.
#pragma once

#include "core/base/types.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

struct Picture
{
    struct Pixel
    {
        u8 red, green, blue, alpha;
    };

    int width = 0, height = 0;
    std::vector<Pixel> pixels; // top row first

    const Pixel& At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
};

// One way to draw a file of sample/pictures: at a size, in a state. The state
// is a class of the drawing's root, by which style.css tells its looks apart.
struct Drawing
{
    std::filesystem::path file;
    int width = 0, height = 0;
    std::string state;
};

// Draws with what all drawings share: the colours of style.css and the parts of
// parts.svg. Keeps in a folder what it has made, so that only changed drawings
// cost time.
class DrawingTable
{
public:
    DrawingTable(const std::filesystem::path& pictures, std::filesystem::path kept);

    std::vector<Picture> Draw(const std::vector<Drawing>& drawings); // in the order given

    // Where to keep something that is made of these drawings and a recipe. When
    // the file is there, it is up to date.
    std::filesystem::path Keep(
        const std::vector<Drawing>& drawings, const std::string& recipe, const std::string& extension);
    void RemoveUnused(); // what nobody has asked for

private:
    std::string Compose(const Drawing& drawing) const;
    std::filesystem::path Keep(const std::string& source, const std::string& extension);

    std::string m_style, m_parts;
    std::filesystem::path m_kept;
    std::set<std::filesystem::path> m_used;
};
