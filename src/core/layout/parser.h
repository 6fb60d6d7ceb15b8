// The layout database: all blocks, and the layout files that they came from and are written back to.
#pragma once

#include "core/base/file_loader.h"
#include "core/layout/data_block.h"

#include <deque>
#include <optional>

// A layout file that was read.
struct ldl_FileRecord
{
    std::string name;                 // without its folder
    std::string folder;               // ends with '\'; empty: the game's own
    std::vector<std::string> imports; // as the file names them; only the first import of a file is kept
    bool wasRead = false;
};

class ldl_Parser
{
public:
    static constexpr std::size_t k_MostShortName = 63;
    static constexpr std::size_t k_MostFullName = 255; // and the name of an attribute

    // Reads the file, when there is one and a loader. With a base folder, all files are written back into that.
    ldl_Parser(const char* fileName, const char* baseFolder, bool ownsLoader);
    ~ldl_Parser();
    ldl_Parser(const ldl_Parser&) = delete;
    ldl_Parser& operator=(const ldl_Parser&) = delete;

    // Returns the previous one, null when that was the parser's own. Null changes nothing.
    ozu_FileLoader* SetFileLoader(ozu_FileLoader* loader);

    // ---- blocks; those in a parent go by their short name, the others by their full name in its own letter case
    ldl_DataBlock* FindDataBlock(const char* name, const ldl_DataBlock* parent = nullptr) const;
    ldl_DataBlock* FindDataBlock(std::string_view name, const ldl_DataBlock* parent = nullptr) const;
    // A dotted name makes the blocks on its way. Null, after a message, for a name that cannot be.
    ldl_DataBlock* CreateBlock(std::string_view name, ldl_DataBlock* parent = nullptr);
    void DeleteAllBlocks();
    const std::vector<std::unique_ptr<ldl_DataBlock>>& GetBlocks() const { return m_blocks; } // top level

    // ---- layout text
    bool LoadFile(const char* name); // null: the parser's own file; false when there is nothing to load
    void ParseText(std::string_view text);
    bool WriteFiles(); // false at the first that cannot be written
    u32 GetLineNumber() const { return m_source.line; }

private:
    // What is being read, for messages and imports.
    struct Source
    {
        std::string name;
        std::string folder;
        u32 line = 0;
    };

    // Names of blocks are the same when also their codes add up to the same bucket.
    struct SameBlockName
    {
        bool operator()(std::string_view a, std::string_view b) const;
    };
    static i32 GetBucket(std::string_view name);

    bool TakeRoom(std::size_t size); // false, after one message, when the layout has grown beyond any sense
    ldl_DataBlock* AddBlock(std::string_view shortName, ldl_DataBlock* parent);

    void ReportSyntax() const;
    void ReportLongName(std::string_view name) const;
    std::optional<std::string> ReadFile(const std::string& path);
    void ParseLines(std::string_view text);
    std::optional<std::string_view> ReadLine(std::string_view* text);
    ldl_DataBlock* OpenBlock(std::string_view header, ldl_DataBlock* parent);
    void AddAttribute(ldl_DataBlock* block, std::string_view line);
    std::string ParseString(std::string_view text) const;
    RECT ParseRect(std::string_view text) const;
    void ParseImport(std::string_view text);
    ldl_FileRecord& AddFileRecord(ldl_FileRecord file);
    ldl_FileRecord* GetCurrentFileRecord();
    std::string FormatFile(const ldl_FileRecord& file) const;
    std::vector<const ldl_DataBlock*> CollectBlocks(const ldl_FileRecord& file, bool withImports) const;

    friend ldl_DataBlock; // copies children of templates

    Source m_source;
    std::optional<std::string> m_baseFolder;
    std::unique_ptr<ozu_FileLoader> m_ownLoader;
    ozu_FileLoader* m_loader = nullptr;
    std::deque<ldl_FileRecord> m_files; // the parser's own first; blocks point at them
    NameMap<ldl_FileRecord> m_fileNames;

    std::vector<std::unique_ptr<ldl_DataBlock>> m_blocks; // top level
    NameMap<ldl_DataBlock, SameBlockName> m_latestBlocks; // of each full name
    std::size_t m_room = 0;
    bool m_isFull = false;
};
