/*
 * Reads the text files that people edit and splits them into recipes: one for each line that has
 * words, with its place for messages. Text comes in as UTF-8 or single bytes and leaves as one
 * byte a letter, which the splitting then works on. A recipe hands out its words by position or by
 * NAME=VALUE, and turns them into numbers, sizes or files on request. Input that can't be used
 * throws SampleError with the place; Warn reports and lets packing go on.
 */
#include "packer/recipes.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iostream>
#include <iterator>
#include <set>

namespace fs = std::filesystem;

void Warn(const Place& place, const std::string& text)
{
    static std::set<std::string> said; // some files are read twice
    const std::string warning = place.Name() + ": warning: " + text + '\n';
    if (said.insert(warning).second)
        std::cerr << warning;
}

void CheckName(const Place& place, const std::string& name)
{
    static constexpr std::size_t k_Longest = 8;
    // The limit of 0x80 keeps out letters that isalnum may accept in some locales, and the
    // unsigned parameter keeps its argument in range.
    const auto isPlain = [](unsigned char c) { return c < 0x80 && std::isalnum(c) != 0; };
    if (name.empty() || name.size() > k_Longest || !std::ranges::all_of(name, isPlain))
        throw SampleError(place, '"' + name + "\" is no name: it needs one to eight letters and digits");
}

std::string ReadText(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw SampleError({ path, 0 }, "cannot be read");
    return { std::istreambuf_iterator(file), {} };
}

// Takes one letter off the front: of UTF-8, or a byte that stands for itself.
static char32_t TakeLetter(std::string_view* text)
{
    const auto byte = [&](std::size_t index) { return static_cast<unsigned char>((*text)[index]); };
    // The first byte tells the length. C3 A9 has two bytes: C3 & 1F is 3, and 3 << 6 | 29 gives
    // E9.
    const std::size_t size = byte(0) >= 0xF0 ? 4 : byte(0) >= 0xE0 ? 3 : byte(0) >= 0xC0 ? 2 : 1;
    char32_t letter = size == 1 ? byte(0) : byte(0) & (0x7Fu >> size);
    for (std::size_t i = 1; i < size; ++i) {
        if (i >= text->size() || (byte(i) & 0xC0) != 0x80) {
            // Not UTF-8 after all, or cut short: E9 before a blank is taken as the single letter
            // E9. The byte must be read before the prefix goes, since byte looks at the shortened
            // text.
            letter = byte(0);
            text->remove_prefix(1);
            return letter;
        }
        letter = letter << 6 | (byte(i) & 0x3Fu);
    }
    text->remove_prefix(size);
    return letter;
}

std::string ReadLetters(const fs::path& path)
{
    static constexpr char32_t k_ByteOrderMark = 0xFEFF;
    const std::string text = ReadText(path);
    std::string letters;
    Place place { path, 1 };
    for (std::string_view rest = text; !rest.empty();) {
        // Kept so that the warning can show the letter's own bytes, the part by which rest got
        // shorter.
        const std::string_view before = rest;
        const char32_t letter = TakeLetter(&rest);
        place.line += letter == '\n';
        if (letter == '\r' || letter == k_ByteOrderMark)
            continue;
        if (letter > 0xFF)
            Warn(
                place, "the shell has no letter \"" + std::string(before.substr(0, before.size() - rest.size())) + '"');
        // Letters up to FF become that one byte. Greater ones become a question mark, so each
        // letter kept takes one byte.
        letters += letter > 0xFF ? '?' : static_cast<char>(letter);
    }
    return letters;
}

// ---- recipes ------------------------------------------------------------------------------------------------------

const std::string& Recipe::GetWord(std::size_t index) const
{
    // The message needs at least one word, which holds for recipes from ReadRecipes, as it drops
    // empty lines.
    if (index >= m_words.size())
        throw SampleError(m_place, "something is missing behind \"" + m_words.back() + '"');
    return m_words[index];
}

double Recipe::ToNumber(const std::string& word) const
{
    double number = 0;
    const char* end = word.data() + word.size();
    // The number has to use up the whole word, so 12x fails. An empty word also stops at its end
    // and needs its own test.
    if (std::from_chars(word.data(), end, number).ptr != end || word.empty())
        throw SampleError(m_place, '"' + word + "\" is no number");
    return number;
}

double Recipe::GetNumber(std::size_t index) const
{
    return ToNumber(GetWord(index));
}

int Recipe::GetInteger(std::size_t index) const
{
    const double number = GetNumber(index);
    if (number != static_cast<int>(number))
        throw SampleError(m_place, '"' + GetWord(index) + "\" is no whole number");
    return static_cast<int>(number);
}

std::pair<int, int> Recipe::GetSize(std::size_t index) const
{
    const std::string& word = GetWord(index);
    int width = 0, height = 0;
    const char* end = word.data() + word.size();
    const char* cross = std::from_chars(word.data(), end, width).ptr;
    // For 96x24 the first number stops at the x, and the second must reach the end. The test for
    // the end comes before *cross is read. A number too large for int leaves its 0 in place and
    // fails as less than 1.
    if (cross == end || *cross != 'x' || std::from_chars(cross + 1, end, height).ptr != end || width < 1 || height < 1
        || width > 2048 || height > 2048)
        throw SampleError(m_place, '"' + word + "\" is no size, like 96x24");
    return { width, height };
}

fs::path Recipe::GetFile(const fs::path& folder, std::size_t index, const char* extension) const
{
    const fs::path file = folder / (GetWord(index) + extension);
    if (!fs::is_regular_file(file))
        throw SampleError(m_place, "there is no " + file.string());
    return file;
}

// The fallback is for a missing name. NAME= with nothing behind it counts as present and throws as
// no number.
double Recipe::Find(std::string_view name, double otherwise) const
{
    const std::optional<std::string> value = FindValue(name);
    return value ? ToNumber(*value) : otherwise;
}

// A missing name and an empty value both give an empty string.
std::string Recipe::FindWord(std::string_view name) const
{
    return FindValue(name).value_or("");
}

std::optional<std::string> Recipe::FindValue(std::string_view name) const
{
    for (const std::string& word : m_words) {
        // The sign must follow the name at once: looking for gain finds gain=3 and gives 3, but
        // passes over gains=3. The first match wins.
        if (word.size() > name.size() && word.starts_with(name) && word[name.size()] == '=')
            return word.substr(name.size() + 1);
    }
    return std::nullopt;
}

// Compares whole words, so gain=3 doesn't count as gain.
bool Recipe::Has(std::string_view word) const
{
    return std::ranges::find(m_words, word) != m_words.end();
}

// Catches misspelt names, which the Find methods would pass over in silence. Words without a sign
// aren't looked at.
void Recipe::CheckNames(std::initializer_list<std::string_view> names) const
{
    for (const std::string& word : m_words) {
        const std::size_t equals = word.find('=');
        if (equals != word.npos && std::ranges::find(names, std::string_view(word).substr(0, equals)) == names.end())
            throw SampleError(m_place, "nothing here is called \"" + word.substr(0, equals) + '"');
    }
}

// The line ACE "Ann Lee" # old gives ACE and Ann Lee. A # starts a comment just where a word would
// begin, so it can stand inside quotes or within a word. A pair of quotes with nothing between
// gives an empty word.
static std::vector<std::string> SplitWords(std::string_view line, const Place& place)
{
    std::vector<std::string> words;
    for (;;) {
        // With nothing but blanks left the search gives npos, and min turns that into the whole
        // rest.
        line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
        if (line.empty() || line.front() == '#')
            return words;
        const bool quoted = line.front() == '"';
        line.remove_prefix(quoted);
        const std::size_t end = line.find_first_of(quoted ? "\"" : " \t\r");
        if (quoted && end == line.npos)
            throw SampleError(place, "a quotation mark is missing");
        words.emplace_back(line.substr(0, end));
        // Skips the closing quote as well. A bare word that runs to the end of the line has npos
        // here, which min limits.
        line.remove_prefix(std::min(end == line.npos ? end : end + quoted, line.size()));
    }
}

std::vector<Recipe> ReadRecipes(const fs::path& path)
{
    std::vector<Recipe> recipes;
    const std::string text = ReadLetters(path);
    Place place { path, 0 };
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        // Counted for empty lines and comments too, so that places match what an editor shows.
        ++place.line;
        std::vector<std::string> words = SplitWords(std::string_view(text).substr(start, end - start), place);
        if (!words.empty())
            recipes.emplace_back(place, std::move(words));
        start = end + 1;
    }
    return recipes;
}

// A missing folder gives an empty list. The extension includes its dot and must match in case; an
// empty one takes every file. Folders inside aren't entered.
std::vector<fs::path> ListFiles(const fs::path& folder, std::string_view extension)
{
    std::vector<fs::path> files;
    if (!fs::is_directory(folder))
        return files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        // What an open editor keeps beside a file: .MENU.LDL.swp, MENU.LDL~, #MENU.LDL#.
        const std::string name = entry.path().filename();
        if (name.starts_with('.') || name.starts_with('#') || name.ends_with('~'))
            continue;
        if (entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension))
            files.push_back(entry.path());
    }
    // The order of a directory_iterator is unspecified; sorting makes it the same on each run.
    std::ranges::sort(files);
    return files;
}
