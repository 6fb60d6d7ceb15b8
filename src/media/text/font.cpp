// From the font's key to the pictures of its characters. How they become lines is in font_layout.cpp.
#include "media/text/font.h"

#include "core/base/debug_log.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <charconv>
#include <set>

namespace {

constexpr i32 k_MostPoints = 360; // letters as high as the screen
constexpr u32 k_DotsPerInch = 96;

// A face while its characters are turned into pictures.
class Face
{
public:
    explicit Face(std::vector<u8> file)
        : m_file(std::move(file))
    { }
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;
    ~Face() { FT_Done_FreeType(m_library); } // closes the face, too

    bool Open(i32 points)
    {
        // The oldest interpreter follows a face's instructions in both directions: letters then have whole pixels.
        FT_UInt interpreter = 35;
        return FT_Init_FreeType(&m_library) == 0
            && FT_Property_Set(m_library, "truetype", "interpreter-version", &interpreter) == 0
            && FT_New_Memory_Face(m_library, m_file.data(), static_cast<FT_Long>(m_file.size()), 0, &m_face) == 0
            && SelectUnicode() && FT_Set_Char_Size(m_face, 0, points * 64, k_DotsPerInch, k_DotsPerInch) == 0;
    }

    // Valid until the next call; null for a damaged character. What the face doesn't have gets its box.
    FT_GlyphSlot Draw(u32 character)
    {
        return FT_Load_Char(m_face, character, FT_LOAD_RENDER | FT_LOAD_NO_BITMAP) == 0 ? m_face->glyph : nullptr;
    }

private:
    bool SelectUnicode()
    {
        const std::span maps(m_face->charmaps, static_cast<std::size_t>(m_face->num_charmaps));
        const auto found = std::ranges::find_if(maps, [](FT_CharMap map) {
            return (map->platform_id == 3 && map->encoding_id == 1) || (map->platform_id == 0 && map->encoding_id == 0);
        });
        return found != maps.end() && FT_Set_Charmap(m_face, *found) == 0;
    }

    const std::vector<u8> m_file;
    FT_Library m_library = nullptr;
    FT_Face m_face = nullptr;
};

// Five levels of opacity keep small letters crisp.
u8 RoundOpacity(u8 opacity)
{
    constexpr u8 k_Levels[] = { 0, 64, 128, 192, 255 };
    return k_Levels[(opacity * 4 + 127) / 255];
}

// Nobody has these. A control asks for its font with every frame until it gets one.
std::set<std::string> g_MissingFaces;
const RunReset k_Reset { [] { g_MissingFaces.clear(); } };

// From the game's folders, else one of the machine's own. A layout names a file there, not a path.
std::vector<u8> ReadFace(const std::string& name)
{
    if (GetFileName(name) != name || g_MissingFaces.contains(name))
        return {};
    plat::Files& files = plat::Current().GetFiles();
    auto file = files.Read(ozu_FontCache::Resolve(name));
    if (!file)
        file = files.Read(files.FontPath(name));
    if (file)
        return std::move(*file);
    DebugLog("There is no typeface \"%s\"", name.c_str());
    g_MissingFaces.insert(name);
    return {};
}

} // namespace

std::string ozu_Font::MakeKey(std::string_view face, i32 size, i32 bold, i32 italic)
{
    return std::string(face) + '|' + std::to_string(size) + '|' + std::to_string(bold) + '|' + std::to_string(italic);
}

ozu_Font::ozu_Font(i32* result, const char* key)
    : m_key(key != nullptr ? key : "")
{
    *result = key != nullptr ? result::k_Ok : result::k_Missing;
}

ozu_Font::~ozu_Font() = default;

// Bold and italic only tell fonts apart: a bold text names a bold face.
i32 ozu_Font::Open()
{
    Close();

    const std::size_t nameEnd = std::min(m_key.find_first_of("\t\n|"), m_key.size());
    const char* size = m_key.c_str() + std::min(nameEnd + 1, m_key.size());
    std::from_chars(size, m_key.c_str() + m_key.size(), m_pointSize);
    if (m_pointSize < 1 || m_pointSize > k_MostPoints)
        return result::k_Failed;
    std::vector<u8> face = ReadFace(m_key.substr(0, nameEnd));
    return face.empty() ? result::k_Failed : MakeGlyphs(std::move(face));
}

void ozu_Font::Close()
{
    m_glyphs = {};
    m_pictures.clear();
    m_pointSize = m_lineHeight = m_ascent = m_lineSpacing = m_tabWidth = 0;
}

// All at once: the line height depends on every character, and threads may share a font that never changes.
i32 ozu_Font::MakeGlyphs(std::vector<u8> file)
{
    Face face(std::move(file));
    if (!face.Open(m_pointSize))
        return result::k_Failed;

    i32 descent = 0;
    for (u32 character = 0; character < m_glyphs.size(); ++character) {
        const FT_GlyphSlot slot = face.Draw(character);
        if (slot == nullptr)
            continue;

        const FT_Bitmap& bitmap = slot->bitmap;
        Glyph& glyph = m_glyphs[character];
        glyph.loaded = true;
        glyph.advance = static_cast<i32>(slot->advance.x / 64);
        glyph.left = slot->bitmap_left;
        glyph.top = -slot->bitmap_top;
        glyph.width = static_cast<i32>(bitmap.width);
        glyph.height = static_cast<i32>(bitmap.rows);
        glyph.picture = m_pictures.size();
        for (i32 y = 0; y < glyph.height; ++y) {
            const u8* row = bitmap.buffer + std::ptrdiff_t { y } * bitmap.pitch;
            std::transform(row, row + glyph.width, std::back_inserter(m_pictures), RoundOpacity);
        }
        m_ascent = std::max(m_ascent, -glyph.top);
        descent = std::max(descent, glyph.top + glyph.height);
    }

    m_glyphs['\t'] = m_glyphs[' ']; // how far it leads depends on its place in the line

    m_pictures.shrink_to_fit();
    m_lineHeight = m_lineSpacing = m_ascent + descent;
    m_tabWidth = 4 * GetGlyph(' ').advance;
    return m_lineHeight > 0 ? result::k_Ok : result::k_Failed;
}
