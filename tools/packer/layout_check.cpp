/*
 * Walks through a layout line by line and warns of what looks wrong in it; a missing file is an
 * error instead. Read cleans the lines, ReadLine takes each for an import, an attribute or the
 * start or end of a block, and ReadAttribute hands texts on to CheckString. The stack of open
 * blocks ties these steps together, as an attribute belongs to its last entry. Files read and top
 * blocks seen are remembered as long as the object lives, so a later layout is judged with what
 * the earlier ones brought in.
 */
#include "packer/layout_check.h"

#include "core/base/text.h"

#include <algorithm>
#include <map>
#include <sstream>

static bool IsOneOf(const std::string& word, std::initializer_list<const char*> words)
{
    return std::ranges::any_of(words, [&](const char* one) { return EqualsNoCase(word, one); });
}

// What the shell's controls ask their blocks for, with or without a number behind. Everything else, and the right name
// with another type, is passed over without a word.
static bool IsKnown(const std::string& type, std::string name)
{
    static const std::map<std::string, std::set<std::string>> k_Names {
        { "int",
            { "xpix", "ypix", "widthpix", "heightpix", "xpct", "ypct", "widthpct", "heightpct", "deflatetextrectx",
                "deflatetextrecty", "numimagegroups", "maxlength", "fontsize", "fontcolorred", "fontcolorgreen",
                "fontcolorblue", "fontshadowcolorred", "fontshadowcolorgreen", "fontshadowcolorblue", "boldfont",
                "italicfont", "underlinefont", "textbgred", "textbggreen", "textbgblue", "chromared", "chromagreen",
                "chromablue", "state", "numstates", "numstrings", "headeroffsetx", "headeroffsety", "rangerxoffsetx",
                "rangerxoffsety", "rangeryoffsetx", "rangeryoffsety", "itemwidth", "itemheight", "itemoffsetx",
                "itemoffsety", "xval", "yval", "minxval", "minyval", "maxxval", "maxyval", "incxval", "incyval",
                "pagexval", "pageyval", "val", "minval", "maxval", "incval", "buttonsize", "windowsize", "inflatex",
                "inflatey", "dispminy", "dispmaxy", "dispmaxheight", "barcolorred", "barcolorgreen", "barcolorblue",
                "valuespersecond", "maxvalue", "curvalue", "baroffsetx", "baroffsety", "barwidth", "barheight",
                "abstextx", "abstexty", "textareawidth", "textareaheight", "textfieldlength", "hypermaxlength",
                "period", "gammainc", "delay", "numcursors", "hotspotx", "hotspoty", "animdelay", "firstindex",
                "lastindex" } },
        { "double", { "xpix", "ypix", "widthpix", "heightpix" } },
        { "bool",
            { "windowblend", "enabled", "shadowfont", "vertcenter", "wordwrap", "usetextbg", "opaquecontrols",
                "alphachannel", "translucent", "transparent", "blindness", "draggable", "multiline", "password",
                "editabletext", "alwaysranger", "alwayspopup", "resizablethumb", "rigidthumb", "quantizedrag",
                "autoarrange", "lastmovieframe", "stretch", "retired" } },
        { "string",
            { "parent", "xanchor", "yanchor", "image", "activeimage", "focusimage", "activefocusimage", "disabledimage",
                "selectimage", "barimage", "cursor", "imageblttype", "imagebltflag", "alphabltflag", "text", "fontname",
                "fontsizedependent", "textblttype", "just", "fieldtext", "hypertext", "activatesound",
                "deactivatesound", "engagesound", "disengagesound", "executesound", "tipsound", "string", "stringtable",
                "type", "orientation", "alignment", "movie", "instruct", "loading", "tile", "icon" } },
    };
    // Type and name have to come in small letters. The number behind is cut off, so "image12" is
    // looked up as "image"; a name of digits alone becomes empty and is unknown. "rect" has no
    // list here, so no rect is known.
    name.erase(name.find_last_not_of("0123456789") + 1);
    const auto names = k_Names.find(type);
    return names != k_Names.end() && names->second.contains(name);
}

void LayoutCheck::Read(const std::string& file)
{
    // The name is entered before the file is read, so two layouts that import each other end here
    // instead of calling Read without end.
    if (!m_read.insert(ToLower(file)).second)
        return;
    const std::vector<std::filesystem::path> files = ListFiles(m_folder);
    const auto found
        = std::ranges::find_if(files, [&](const auto& path) { return EqualsNoCase(path.filename().string(), file); });
    if (found == files.end())
        throw SampleError({ m_folder / file, 0 }, "is missing");

    Place place { *found, 0 };
    std::istringstream text(ReadLetters(*found));
    for (std::string line; std::getline(text, line);) {
        ++place.line;
        // In a line of blanks alone nothing is found, and npos as the count erases all of it.
        line.erase(0, line.find_first_not_of(" \t"));
        if (line.starts_with('$'))
            break;
        if (!line.empty() && !line.starts_with('#'))
            ReadLine(line, place);
    }
    if (!m_open.empty())
        Warn(place, '"' + m_open.back().name + "\" is not closed");
    // The stack outlives the file. Left as it is, it would make the first blocks of the next
    // layout count as nested.
    m_open.clear();
}

void LayoutCheck::ReadLine(const std::string& line, const Place& place)
{
    const std::string word = line.substr(0, line.find_first_of(" \t"));
    if (IsOneOf(word, { "import" })) {
        // In import "a.txt" the name starts at 8 and the closing mark stands at 13, which gives
        // five letters. Without marks npos + 1 is 0, and Read looks for a file called like the
        // whole line.
        const std::size_t start = line.find('"') + 1;
        Read(line.substr(start, line.rfind('"') - start));
    } else if (IsOneOf(word, { "int", "double", "string", "bool", "rect" })) {
        ReadAttribute(line, place);
    } else if (line == "}") {
        if (m_open.empty())
            Warn(place, "there is nothing to close here");
        else
            m_open.pop_back();
    } else if (line.ends_with(" {")) {
        OpenBlock(line.substr(0, line.size() - 2), place);
    } else {
        Warn(place,
            "is neither a block (\"name {\", with a blank), nor an "
            "attribute, nor a lone \"}\"");
    }
}

void LayoutCheck::OpenBlock(const std::string& header, const Place& place)
{
    const std::string name = header.substr(0, header.find_first_of(" :"));
    // The text from the first colon on is split, so "a : b : c" gives an empty part, which is
    // skipped, then "b" and "c". Without a colon the minimum gives the length, as substr throws
    // for a start beyond the end.
    std::istringstream parts(header.substr(std::min(header.find(':'), header.size())));
    for (std::string part; std::getline(parts, part, ':');) {
        std::erase(part, ' ');
        if (!part.empty() && !m_blocks.contains(part))
            Warn(place, "there is no \"" + part + "\" above this line");
    }
    // The name is entered only after its parents were looked up, so a new block cannot name itself
    // as one. Nested blocks are not entered: their names may come again, and none can be a parent.
    if (m_open.empty() && !m_blocks.insert(name).second)
        Warn(place, "changes another block that is called \"" + name + '"');
    m_open.push_back({ name });
}

void LayoutCheck::ReadAttribute(const std::string& line, const Place& place)
{
    std::istringstream words(line);
    std::string type, name, value;
    // The value is the rest of the line with its inner blanks. It stays empty if nothing follows
    // the name.
    words >> type >> name >> std::ws;
    std::getline(words, value);
    if (m_open.empty())
        return Warn(place, "stands in no block");
    // For "12" with one blank behind, the last other character is at 1, and 1 + 1 is not the
    // length 3.
    if (value.find_last_not_of(" \t\r") + 1 != value.size())
        Warn(place, "has blanks behind its value, which then counts for something else");
    if (IsOneOf(type, { "int", "double" })
        && (value.empty() || value.find_first_not_of("-.0123456789 \t") != value.npos))
        Warn(place, "needs a number");
    if (IsOneOf(type, { "bool" }) && !IsOneOf(value, { "TRUE", "FALSE" }))
        Warn(place, "is TRUE or FALSE");
    if (!IsKnown(ToLower(type), ToLower(name)))
        Warn(place, "the shell reads no " + type + " called \"" + name + '"');
    // Counts from this line on, so "numstrings" has to stand above a gap to keep the warning away.
    if (IsOneOf(name, { "numstrings" }))
        m_open.back().hasStringCount = true;
    if (!IsOneOf(type, { "string" }))
        return;
    // The length is tested too because a lone quotation mark is both the first and the last
    // character.
    if (value.size() < 2 || value.front() != '"' || value.back() != '"')
        return Warn(place, "needs its text between quotation marks");
    CheckString(ToLower(name), value.substr(1, value.size() - 2), place);
}

void LayoutCheck::CheckString(const std::string& name, const std::string& text, const Place& place)
{
    if (text.find_first_of("{}") != text.npos)
        Warn(place, "a text cannot hold a brace: the block would end there");

    const std::string file = ToLower(text);
    // The ending alone decides, whatever the attribute is called: a caption that ends in ".wav" is
    // looked up as well.
    const bool isMedia = file.ends_with(".bmp") || file.ends_with(".tga") || file.ends_with(".wav");
    if (isMedia && !m_media.contains(file))
        Warn(place, "there is no picture or sound \"" + text + '"');

    static constexpr std::string_view k_Key = "string";
    // True for "string7", but not for "string" or "stringtable". The length is tested because a
    // search that starts at the end finds nothing, as it does behind digits.
    if (name.starts_with(k_Key) && name.find_first_not_of("0123456789", k_Key.size()) == name.npos
        && name.size() > k_Key.size()) {
        Block& table = m_open.back();
        const int number = std::stoi(name.substr(k_Key.size()));
        if (number != table.nextString && !table.hasStringCount)
            Warn(place, "a table without \"numstrings\" ends at its first gap");
        // Goes on from the number found, so one gap gives one warning: with string0, string1,
        // string3 it comes at 3, and 4 is expected next.
        table.nextString = number + 1;
    }
}
