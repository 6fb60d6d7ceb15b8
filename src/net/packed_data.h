// The flattened form of a record that travels in messages and lies in files. It stays as it is until Write runs.
#pragma once

#include "core/base/types.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;
class ByteWriter;

class NetPackedData
{
public:
    static constexpr std::size_t k_MostRead = 248;
    static constexpr std::size_t k_MostWritten = 247; // so that every record can be sent

    virtual ~NetPackedData() = default;

    void Write(); // from the record's fields
    void Read();  // into them; what is missing becomes 0 or empty

    std::span<const u8> GetPacked() const { return m_packed; }
    void PatchPacked(std::size_t position, u8 value); // beyond the end: nothing

    // False changes nothing: there is nothing, or too much.
    bool Load(std::span<const u8> bytes);
    bool LoadFrom(ByteReader& file); // behind a length byte
    void StoreIn(ByteWriter& file);  // runs Write first

protected:
    // Records add their own fields behind those of their base.
    virtual void Pack(ByteWriter& writer) const = 0;
    virtual void Unpack(ByteReader& reader) = 0;

private:
    std::vector<u8> m_packed;
};

// Texts in packed records end with a NUL. Reading keeps "most" characters.
void WriteNetText(ByteWriter& writer, std::string_view text);
std::string ReadNetText(ByteReader& reader, std::size_t most);

// Shortens texts until they fit into that many bytes with their NULs: the first one first.
void ShortenToFit(std::size_t room, std::initializer_list<std::string_view*> texts);
