// The text files of the sample game, and how a person learns what is wrong with one.
#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Where somebody has to look.
struct Place
{
    std::string file;
    int line = 0; // 0: the whole file

    std::string Name() const { return line > 0 ? file + ':' + std::to_string(line) : file; }
};

class SampleError : public std::runtime_error
{
public:
    SampleError(const Place& place, const std::string& text)
        : std::runtime_error(place.Name() + ": " + text)
    { }
};

// For what the shell would take without a word, but not as it was meant.
void Warn(const Place& place, const std::string& text);

// A name that the shell can look for: at most eight letters and digits. Throws.
void CheckName(const Place& place, const std::string& name);

std::string ReadText(const std::filesystem::path& path);

// A text as the shell takes it: one byte a letter, whatever the editor has made of it. Warns of what it cannot write.
std::string ReadLetters(const std::filesystem::path& path);

// One line of a recipe file: words between blanks; double quotes hold a word
// together. '#' begins a comment.
class Recipe
{
public:
    Recipe(Place place, std::vector<std::string> words)
        : m_place(std::move(place))
        , m_words(std::move(words))
    { }

    const Place& GetPlace() const { return m_place; }
    std::size_t GetCount() const { return m_words.size(); }
    const std::string& GetWord(std::size_t index) const;
    double GetNumber(std::size_t index) const;
    int GetInteger(std::size_t index) const;
    std::pair<int, int> GetSize(std::size_t index) const; // 640x480
    // A file that this line names. Throws when it is not there.
    std::filesystem::path GetFile(const std::filesystem::path& folder, std::size_t index, const char* extension) const;

    // The number behind "NAME=", or the given one.
    double Find(std::string_view name, double otherwise) const;
    // What stands there, empty without it.
    std::string FindWord(std::string_view name) const;
    bool Has(std::string_view word) const;
    void CheckNames(std::initializer_list<std::string_view> names) const; // throws for any other "NAME="

private:
    std::optional<std::string> FindValue(std::string_view name) const;
    double ToNumber(const std::string& word) const;

    Place m_place;
    std::vector<std::string> m_words;
};

std::vector<Recipe> ReadRecipes(const std::filesystem::path& path);

// The files of a folder with this extension, in the order of their names, without those that editors keep.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder, std::string_view extension = {});
