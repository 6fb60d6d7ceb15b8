/*
 * Turns the lines of pictures.txt into packed 16-bit pictures. Each line becomes one entry for
 * each of its states, the drawings of all entries are drawn in one call, and every result is
 * written twice, once for each pixel format. Soft pictures get a record of their alpha besides.
 * Entries, drawings and pictures are matched by index, so their order must not change on the way.
 */
#include "packer/pictures.h"

#include "core/base/text.h"
#include "media/pixels/pixel_format.h"
#include "packer/drawing.h"
#include "packer/recipes.h"
#include "packer/record_archive_writer.h"

#include <array>
#include <set>

namespace fs = std::filesystem;

// Each line of pictures.txt: NAME DRAWING SIZE [STATE...] [soft]. With states, "*" in the name is the first letter of
// each, or what stands before its '='.
namespace {

// One picture to make, so a line with three states gives three of these. The place is kept for
// messages.
struct Entry
{
    Place place;
    std::string name;
    Drawing drawing;
    bool soft = false; // keeps half-transparent pixels; otherwise each is there or not
};

} // namespace

static std::vector<Entry> ReadEntries(const fs::path& folder)
{
    std::vector<Entry> entries;
    std::set<std::string> names;
    for (const Recipe& recipe : ReadRecipes(folder / "pictures.txt")) {
        Entry entry { recipe.GetPlace(), recipe.GetWord(0), {}, false };
        std::tie(entry.drawing.width, entry.drawing.height) = recipe.GetSize(2);
        entry.drawing.file = recipe.GetFile(folder, 1, ".svg");
        std::vector<std::string> states;
        for (std::size_t i = 3; i < recipe.GetCount(); ++i) {
            if (recipe.GetWord(i) == "soft")
                entry.soft = true;
            else
                states.push_back(recipe.GetWord(i));
        }
        // Without states one empty state stands in, so that the loop below still makes one entry.
        if (states.empty())
            states.emplace_back();
        for (const std::string& state : states) {
            Entry one = entry;
            // For the name BTN* the state U=up+lit gives BTNU, drawn in the state "up lit"; the
            // state down has no sign and gives BTNd, drawn as "down".
            const std::size_t sign = state.find('='), star = entry.name.find('*');
            one.drawing.state = sign == state.npos ? state : state.substr(sign + 1);
            std::ranges::replace(one.drawing.state, '+', ' ');
            if (star != entry.name.npos)
                one.name.replace(star, 1, sign == state.npos ? state.substr(0, 1) : state.substr(0, sign));
            CheckName(one.place, one.name);
            // Compared in lower case, so names that differ just in capitals clash.
            if (!names.insert(ToLower(one.name)).second)
                throw SampleError(one.place, "another picture is called \"" + one.name + '"');
            entries.push_back(one);
        }
    }
    return entries;
}

// ---- pixels -------------------------------------------------------------------------------------------------------

// Colours of the palette lie on the screen's 32 levels and stay as they are.
// What lies between two levels is mixed from both in a fixed pattern.
static u8 Dither(u8 value, int x, int y)
{
    // The value doubled is in sixteenths of a level. 100 gives 200, or 12.5 levels: the eight
    // cells below 8 make it 12 (96), the other eight 13 (104). A multiple of 8 has no remainder
    // for the pattern to lift. 255 can reach level 32, hence the limit of 31.
    static constexpr int k_Pattern[4][4] = { { 0, 8, 2, 10 }, { 12, 4, 14, 6 }, { 3, 11, 1, 9 }, { 15, 7, 13, 5 } };
    const int level = (value * 2 + k_Pattern[y & 3][x & 3]) / 16;
    return static_cast<u8>(std::min(level, 31) << 3);
}

static std::vector<u8> MakeRim(const Entry& entry, const Picture& picture, PixelFormat format)
{
    RimHeader header;
    header.width = static_cast<i16>(picture.width);
    header.height = static_cast<i16>(picture.height);
    header.pitch = static_cast<i16>(picture.width * 2);
    ByteWriter record;
    record.Write(header);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const auto [red, green, blue, alpha] = picture.At(x, y);
            // Packed before the test for black, because dithering can turn a dark colour into 0.
            // Such a pixel, and black itself, becomes the faintest blue unless it is meant to be
            // see-through.
            u16 pixel = PackPixel(format, Dither(red, x, y), Dither(green, x, y), Dither(blue, x, y));
            // Black is the colour that keyed pictures don't show: nothing else may have it.
            if (!entry.soft && alpha < 128)
                pixel = 0;
            else if (pixel == 0)
                pixel = PackPixel(format, 0, 0, 8);
            record.WriteU16(pixel);
        }
    }
    return record.Take();
}

// One byte a pixel, in the same row order as the colours that MakeRim writes.
static std::vector<u8> MakeAlp(const Picture& picture)
{
    ByteWriter record;
    record.Write(AlpHeader {});
    for (const Picture::Pixel& pixel : picture.pixels)
        record.WriteU8(pixel.alpha);
    return record.Take();
}

void PackPictures(const fs::path& sample, DrawingTable& table, GameFolder& game)
{
    const fs::path folder = sample / "pictures";
    const std::vector<Entry> entries = ReadEntries(folder);
    std::vector<Drawing> drawings;
    for (const Entry& entry : entries)
        drawings.push_back(entry.drawing);
    const std::vector<Picture> pictures = table.Draw(drawings);

    using Records = std::vector<std::pair<std::string, std::vector<u8>>>;
    // Every picture goes into narrow and wide; soft holds just those marked so, and its archive is
    // written even when empty.
    Records narrow, wide, soft;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        narrow.emplace_back(entries[i].name + ".rim", MakeRim(entries[i], pictures[i], PixelFormat::Rgb555));
        wide.emplace_back(entries[i].name + ".rim", MakeRim(entries[i], pictures[i], PixelFormat::Rgb565));
        // Registered as .bmp, the name that the rules use for it, though the record is a .rim.
        game.AddMediaName(entries[i].name + ".bmp");
        if (entries[i].soft)
            soft.emplace_back(entries[i].name + ".alp", MakeAlp(pictures[i]));
    }
    game.AddFile("rim555.zfs", WriteZfs(narrow));
    game.AddFile("rim565.zfs", WriteZfs(wide));
    game.AddFile("alp.zfs", WriteZfs(soft));
}
