#pragma once

#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "platform/files.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

#include <cstdlib>

// A machine that has nothing but the files of one folder.
class FilesMachine : public plat::Machine
{
public:
    explicit FilesMachine(const std::filesystem::path& root)
        : m_files(root)
    { }

    plat::Files& GetFiles() override { return m_files; }
    plat::Clock& GetClock() override { std::abort(); }
    plat::Windows& GetWindows() override { std::abort(); }
    plat::Display& GetDisplay() override { std::abort(); }
    plat::Input& GetInput() override { std::abort(); }
    plat::Sound& GetSound() override { std::abort(); }
    std::unique_ptr<plat::Film> OpenFilm(std::string_view, bool) override { return nullptr; }
    std::unique_ptr<plat::Disc> OpenDisc() override { return nullptr; }
    plat::u64 TotalMemory() const override { return 0; }

private:
    plat::DiskFiles m_files;
};

class GameFilesTest : public testing::Test
{
protected:
    GameFilesTest()
    {
        plat::Install(std::make_unique<FilesMachine>(m_folder.GetPath()));
        RunReset::RunAll();
        CreateShellHeap();
    }
    ~GameFilesTest() override
    {
        RunReset::RunAll();
        DestroyShellHeap();
        plat::Install(nullptr);
    }

    void Write(const std::string& name, const std::string& bytes) { m_folder.Write(name, bytes); }
    void Write(const std::string& name, std::span<const u8> bytes)
    {
        m_folder.Write(name, { reinterpret_cast<const char*>(bytes.data()), bytes.size() });
    }

    TempFolder m_folder;
};
