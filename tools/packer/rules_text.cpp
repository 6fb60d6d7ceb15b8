/*
 * Reads the hand-written rule files so that their line numbers survive, and makes quoted texts for
 * the tables. ReadRulesText blanks comments without moving a line break, and FindLine relies on
 * that to turn a match into a line number. Quote and QuoteMedia only warn and pass the text on
 * unchanged between its quotes.
 */
#include "packer/rules_text.h"

#include "core/base/text.h"

#include <algorithm>

std::string ReadRulesText(const std::filesystem::path& file)
{
    std::string text = ReadLetters(file);
    Place place { file, 1 };
    int firstLine = 0; // of the text between quotes that is open
    bool isComment = false;
    char before = '\n';
    for (char& c : text) {
        // Only in the first column and outside quotes: a '#' further along, or within a text of
        // several lines, is kept.
        if (before == '\n' && c == '#' && firstLine == 0)
            isComment = true;
        before = c;
        if (c == '\n') {
            isComment = false;
            ++place.line;
        } else if (isComment) {
            c = ' ';
        } else if (c == '"') {
            firstLine = firstLine == 0 ? place.line : 0;
        } else if (firstLine > 0 && (c == '{' || c == '}')) {
            Warn(place, "a text cannot hold a brace: the shell ends it there");
        }
    }
    if (firstLine > 0)
        throw SampleError({ file, firstLine }, "a quotation mark is missing");
    return text.ends_with('\n') ? text : text + '\n';
}

Place FindLine(const std::filesystem::path& file, const std::string& text)
{
    // Comments are blank by now, so a name that only a comment mentions is not found.
    const std::string whole = ReadRulesText(file);
    const std::size_t found = whole.find(text);
    if (text.empty() || found == whole.npos)
        return { file, 0 };
    return { file, static_cast<int>(std::ranges::count(std::string_view(whole).substr(0, found), '\n')) + 1 };
}

std::string Quote(const Place& place, const std::string& text, std::size_t most)
{
    if (text.find_first_of("\"{}") != text.npos)
        Warn(place, '"' + text + "\": a text cannot hold a brace or a quotation mark: the shell ends it there");
    if (text.size() > most)
        Warn(place, '"' + text + "\" is cut: there is room for " + std::to_string(most) + " letters");
    return '"' + text + '"';
}

std::string QuoteMedia(const Place& place, const std::string& name, const GameFolder& game)
{
    const std::set<std::string>& media = game.GetMediaNames();
    // Lower case serves the comparison only; the name is quoted as it was written.
    if (!media.empty() && !media.contains(ToLower(name)))
        Warn(place, "there is no picture or sound \"" + name + '"');
    return Quote(place, name);
}

void AppendText(const Recipe& recipe, std::string* text)
{
    if (!text->empty())
        *text += ' ';
    *text += recipe.GetWord(1);
}

std::string ToText(std::span<const u8> bytes)
{
    return { bytes.begin(), bytes.end() };
}
