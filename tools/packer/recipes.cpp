#include "packer/recipes.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iostream>
#include <iterator>

namespace fs = std::filesystem;

void Warn(const Place& place, const std::string& text)
{
    std::cerr << place.Name() << ": warning: " << text << '\n';
}

std::string ReadText(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw SampleError({ path, 0 }, "cannot be read");
    return { std::istreambuf_iterator(file), {} };
}

// ---- recipes
// ----------------------------------------------------------------------------------------------------

const std::string& Recipe::GetWord(std::size_t index) const
{
    if (index >= m_words.size())
        throw SampleError(m_place, "something is missing behind \"" + m_words.back() + '"');
    return m_words[index];
}

double Recipe::ToNumber(const std::string& word) const
{
    double number = 0;
    const char* end = word.data() + word.size();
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
    const std::size_t cross = std::min(word.find('x'), word.size() - 1);
    const auto width = static_cast<int>(ToNumber(word.substr(0, cross)));
    const auto height = static_cast<int>(ToNumber(word.substr(cross + 1)));
    if (width < 1 || height < 1 || width > 2048 || height > 2048)
        throw SampleError(m_place, '"' + word + "\" is no size, like 96x24");
    return { width, height };
}

double Recipe::Find(std::string_view name, double otherwise) const
{
    for (const std::string& word : m_words) {
        if (word.size() > name.size() && word.starts_with(name) && word[name.size()] == '=')
            return ToNumber(word.substr(name.size() + 1));
    }
    return otherwise;
}

std::string Recipe::FindWord(std::string_view name) const
{
    for (const std::string& word : m_words) {
        if (word.size() > name.size() && word.starts_with(name) && word[name.size()] == '=')
            return word.substr(name.size() + 1);
    }
    return {};
}

bool Recipe::Has(std::string_view word) const
{
    return std::ranges::find(m_words, word) != m_words.end();
}

static std::vector<std::string> SplitWords(std::string_view line, const Place& place)
{
    std::vector<std::string> words;
    for (;;) {
        line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
        if (line.empty() || line.front() == '#')
            return words;
        const bool quoted = line.front() == '"';
        line.remove_prefix(quoted);
        const std::size_t end = line.find_first_of(quoted ? "\"" : " \t\r");
        if (quoted && end == line.npos)
            throw SampleError(place, "a quotation mark is missing");
        words.emplace_back(line.substr(0, end));
        line.remove_prefix(std::min(end == line.npos ? end : end + quoted, line.size()));
    }
}

std::vector<Recipe> ReadRecipes(const fs::path& path)
{
    std::vector<Recipe> recipes;
    const std::string text = ReadText(path);
    Place place { path, 0 };
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        ++place.line;
        std::vector<std::string> words = SplitWords(std::string_view(text).substr(start, end - start), place);
        if (!words.empty())
            recipes.emplace_back(place, std::move(words));
        start = end + 1;
    }
    return recipes;
}

std::vector<fs::path> ListFiles(const fs::path& folder, std::string_view extension)
{
    std::vector<fs::path> files;
    if (!fs::is_directory(folder))
        return files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension))
            files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}
