#include "core/layout/parser.h"

#include "core/base/text.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <ranges>
#include <utility>

// Templates multiply their children. This is far beyond any layout, and stops a damaged one.
static constexpr std::size_t k_MostBlocks = 100'000;

u8* ldl_DefaultLoader::Load(const char* path, u32* size)
{
    const auto bytes = plat::Current().GetFiles().Read(path);
    if (size != nullptr)
        *size = bytes ? static_cast<u32>(bytes->size()) : 0;
    if (!bytes)
        return nullptr;

    u8* data = new u8[bytes->size() + 1];
    *std::ranges::copy(*bytes, data).out = 0;
    return data;
}

void ldl_DefaultLoader::Free(u8** data)
{
    delete[] std::exchange(*data, nullptr);
}

ldl_Parser::ldl_Parser(const char* fileName, const char* baseFolder, bool ownsLoader)
{
    if (ownsLoader) {
        m_ownLoader = std::make_unique<ldl_DefaultLoader>();
        m_loader = m_ownLoader.get();
    }
    if (fileName != nullptr)
        m_source = { std::string(GetFileName(fileName)), std::string(GetFolder(fileName)) };
    if (baseFolder != nullptr) {
        m_baseFolder = baseFolder;
        if (!m_baseFolder->empty() && !m_baseFolder->ends_with('\\'))
            *m_baseFolder += '\\';
    }
    m_files.push_back({ m_source.name, m_source.folder });
    LoadFile(nullptr);
}

ldl_Parser::~ldl_Parser() = default;

ozu_FileLoader* ldl_Parser::SetFileLoader(ozu_FileLoader* loader)
{
    if (loader == nullptr)
        return nullptr;
    ozu_FileLoader* previous = m_ownLoader == nullptr ? m_loader : nullptr;
    m_ownLoader.reset();
    m_loader = loader;
    return previous;
}

// Codes count as signed: the order of the blocks in a written file comes from here.
std::size_t ldl_Parser::HashName(std::string_view name)
{
    i32 sum = 0;
    for (const char c : name)
        sum += static_cast<signed char>(c);
    constexpr i32 count = k_BucketCount;
    return static_cast<std::size_t>((sum % count + count) % count);
}

ldl_DataBlock* ldl_Parser::FindDataBlock(const char* name, const ldl_DataBlock* parent) const
{
    return name != nullptr ? FindDataBlock(std::string_view(name), parent) : nullptr;
}

ldl_DataBlock* ldl_Parser::FindDataBlock(std::string_view name, const ldl_DataBlock* parent) const
{
    if (parent != nullptr)
        return parent->FindChild(name);
    for (ldl_DataBlock* block : std::views::reverse(m_index[HashName(name)])) {
        if (EqualsNoCase(block->m_fullName, name))
            return block;
    }
    return nullptr;
}

ldl_DataBlock* ldl_Parser::CreateBlock(std::string_view name, ldl_DataBlock* parent)
{
    const std::size_t parentLength = parent != nullptr ? parent->m_fullName.size() + 1 : 0;
    const std::string dotted = "." + std::string(name) + ".";
    if (dotted.find("..") != dotted.npos) {
        ReportSyntax();
        return nullptr;
    }
    const auto isLong = [](const auto& part) { return std::ranges::size(part) > k_MostShortName; };
    if (parentLength + name.size() > k_MostFullName || std::ranges::any_of(std::views::split(name, '.'), isLong)) {
        ReportLongName(name);
        return nullptr;
    }

    for (std::size_t dot; (dot = name.find('.')) != name.npos; name.remove_prefix(dot + 1)) {
        const std::string_view first = name.substr(0, dot);
        ldl_DataBlock* block = FindDataBlock(first, parent);
        parent = block != nullptr ? block : AddBlock(first, parent);
        if (parent == nullptr)
            return nullptr;
    }
    return AddBlock(name, parent);
}

ldl_DataBlock* ldl_Parser::AddBlock(std::string_view shortName, ldl_DataBlock* parent)
{
    if (m_blockCount == k_MostBlocks) {
        ldl_Error("Error -  Out of memory!");
        return nullptr;
    }
    auto& siblings = parent != nullptr ? parent->m_children : m_blocks;
    siblings.emplace_back(new ldl_DataBlock(this, parent, shortName));
    ldl_DataBlock* block = siblings.back().get();
    block->m_definingFile = parent != nullptr ? parent->m_definingFile : GetCurrentFileRecord();
    m_index[HashName(block->m_fullName)].push_back(block);
    ++m_blockCount;
    return block;
}

void ldl_Parser::DeleteAllBlocks()
{
    m_index = {};
    m_blocks.clear();
    m_blockCount = 0;
}
