// Looks for what the shell would misread in a layout without a word.
#pragma once

#include "packer/recipes.h"

#include <set>

class LayoutCheck
{
public:
    // The pictures and sounds that there are: "arrow.bmp", "touch.wav".
    LayoutCheck(std::filesystem::path folder, std::set<std::string> media)
        : m_folder(std::move(folder))
        , m_media(std::move(media))
    { }

    void Read(const std::string& file); // and what it imports; warns of each fault

private:
    struct Block
    {
        std::string name;
        int nextString = 0; // of a string table
        bool hasStringCount = false;
    };

    void ReadLine(const std::string& line, const Place& place);
    void OpenBlock(const std::string& header, const Place& place);
    void ReadAttribute(const std::string& line, const Place& place);
    void CheckString(const std::string& name, const std::string& text, const Place& place);

    std::filesystem::path m_folder;
    std::set<std::string> m_media;
    std::set<std::string> m_read, m_blocks; // files; blocks at the top
    std::vector<Block> m_open;
};
