#pragma once

#include <filesystem>
#include <string>

// A folder for one test, gone after it.
class TempFolder
{
public:
    TempFolder();
    ~TempFolder();
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::filesystem::path& GetPath() const { return m_path; }

    // By their host names, '/' between folders, which are made as needed.
    void Write(const std::string& name, const std::string& bytes) const;
    std::string Read(const std::string& name) const; // empty where there is none

private:
    std::filesystem::path m_path;
};
