// Which class reads a file, by its extension, and the whole-file reader that everything goes through.
#pragma once

#include "core/base/file_loader.h"
#include "core/base/object.h"

#include <memory>
#include <span>
#include <vector>

class ozu_Image;

class ozu_FileFormat : public ozu_Base
{ };

class ozu_ImageFormat : public ozu_FileFormat
{
public:
    static constexpr i32 k_Undecodable = 1; // or in a form that nobody serves

    // A loose file first, then the picture archives. -1: the file is there and cannot be read.
    virtual i32 Load(const char* path, ozu_Image* image);
    i32 LoadFromArchive(const char* path, ozu_Image* image);

protected:
    virtual i32 Decode(std::span<const u8> file, ozu_Image* image) = 0;
};

class ozu_BmpFormat : public ozu_ImageFormat
{
protected:
    i32 Decode(std::span<const u8> file, ozu_Image* image) override;
};

class ozu_TgaFormat : public ozu_ImageFormat
{
protected:
    i32 Decode(std::span<const u8> file, ozu_Image* image) override;
};

class ozu_SoundFormat : public ozu_FileFormat
{
public:
    virtual i32 Load(const char* name, std::span<const u8>* samples); // valid until Free
    void Free();
    ~ozu_SoundFormat() override;

protected:
    u8* m_file = nullptr;
};

class ozu_WavFormat : public ozu_SoundFormat
{
public:
    i32 Load(const char* name, std::span<const u8>* samples) override;
};

// Films are read by the film player itself.
class ozu_MovieFormat : public ozu_FileFormat
{ };

class ozu_AviFormat : public ozu_MovieFormat
{ };

// The shell installs a subclass that reads through its resource cache.
class ozu_FileFormats : public ozu_Base, public ldl_DefaultLoader
{
public:
    virtual std::unique_ptr<ozu_FileFormat> CreateFileFormat(const char* path); // null: nobody reads such files

    using ozu_Base::operator new;
    using ozu_Base::operator delete;
};
