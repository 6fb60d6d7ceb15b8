/*
 * Gives each test its own folder on disk and removes it with its contents at the end; names passed
 * in are joined to that folder's path.
 */
#include "support/temp_folder.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>

TempFolder::TempFolder()
{
    std::string name = std::filesystem::temp_directory_path() / "kx3-test-XXXXXX";
    // mkdtemp writes over the six X in place, so name is the real path only after this call.
    if (!mkdtemp(name.data()))
        throw std::runtime_error("no folder for the test");
    m_path = name;
}

TempFolder::~TempFolder()
{
    std::error_code error;
    std::filesystem::remove_all(m_path, error);
}

void TempFolder::Write(const std::string& name, const std::string& bytes) const
{
    const auto path = m_path / name;
    std::filesystem::create_directories(path.parent_path());
    std::filesystem::remove(path); // some disks wait for the data of a file that is written over
    std::ofstream file(path, std::ios::binary);
    // Flushed here, so that a full disk throws instead of passing unseen when the stream closes.
    if (!file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush())
        throw std::runtime_error("cannot write " + path.string());
}

std::string TempFolder::Read(const std::string& name) const
{
    std::ifstream file(m_path / name, std::ios::binary);
    return { std::istreambuf_iterator<char>(file), {} };
}
