/*
 * Builds and owns the tree of blocks. Top-level blocks belong to m_blocks and children to their
 * parent, while m_latestBlocks only points at the newest block of each full name. CreateBlock
 * checks a name and walks along its dots; AddBlock makes each single block, counts it against the
 * room and enters it in the lookups.
 */
#include "core/layout/parser.h"

#include "core/base/text.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <ranges>
#include <utility>

// Templates multiply what they hold. This is far beyond any layout, and stops a damaged one.
static constexpr std::size_t k_Room = 1'000'000; // in attributes
static constexpr std::size_t k_BlockSize = 10;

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
    // Has to precede loading: GetCurrentFileRecord falls back on the first record, so there must
    // be one, even with an empty name.
    AddFileRecord({ m_source.name, m_source.folder });
    LoadFile(nullptr);
}

ldl_Parser::~ldl_Parser() = default;

ozu_FileLoader* ldl_Parser::SetFileLoader(ozu_FileLoader* loader)
{
    if (loader == nullptr)
        return nullptr;
    // Decided before the reset, which destroys the parser's own loader and would leave a dangling
    // pointer to return.
    ozu_FileLoader* previous = m_ownLoader == nullptr ? m_loader : nullptr;
    m_ownLoader.reset();
    m_loader = loader;
    return previous;
}

// Codes count as signed: the order of the blocks in a written file comes from here.
i32 ldl_Parser::GetBucket(std::string_view name)
{
    constexpr i32 k_Buckets = 101;
    i32 sum = 0;
    for (const char c : name)
        sum += static_cast<signed char>(c);
    // The remainder of a negative sum is negative: -5 gives -5, then 96 after adding 101. The
    // second remainder brings 104 back to 3.
    return (sum % k_Buckets + k_Buckets) % k_Buckets;
}

bool ldl_Parser::SameBlockName::operator()(std::string_view a, std::string_view b) const
{
    // Letter case is thus ignored only at times: "Ab" and "aB" both add up to 163 and match, while
    // "ab" adds up to 195, lands in another bucket and is a different name.
    return GetBucket(a) == GetBucket(b) && EqualsNoCase(a, b);
}

ldl_DataBlock* ldl_Parser::FindDataBlock(const char* name, const ldl_DataBlock* parent) const
{
    return name != nullptr ? FindDataBlock(std::string_view(name), parent) : nullptr;
}

ldl_DataBlock* ldl_Parser::FindDataBlock(std::string_view name, const ldl_DataBlock* parent) const
{
    return parent != nullptr ? parent->FindChild(name) : m_latestBlocks.Find(name);
}

ldl_DataBlock* ldl_Parser::CreateBlock(std::string_view name, ldl_DataBlock* parent)
{
    const std::size_t parentLength = parent != nullptr ? parent->m_fullName.size() + 1 : 0;
    // With a dot on both ends, one search for ".." finds an empty name, a leading or trailing dot
    // and a doubled one.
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

    // "a.b.c" finds or makes "a", then "b" in it. The last part is added without a lookup, so
    // callers who want an existing block must search first.
    for (std::size_t dot; (dot = name.find('.')) != name.npos; name.remove_prefix(dot + 1)) {
        const std::string_view first = name.substr(0, dot);
        ldl_DataBlock* block = FindDataBlock(first, parent);
        parent = block != nullptr ? block : AddBlock(first, parent);
        if (parent == nullptr)
            return nullptr;
    }
    return AddBlock(name, parent);
}

bool ldl_Parser::TakeRoom(std::size_t size)
{
    m_room += size;
    // Once full, it refuses everything, however small, until DeleteAllBlocks.
    if (m_room > k_Room && !std::exchange(m_isFull, true))
        ldl_Error("Error -  Out of memory!");
    return !m_isFull;
}

ldl_DataBlock* ldl_Parser::AddBlock(std::string_view shortName, ldl_DataBlock* parent)
{
    if (!TakeRoom(k_BlockSize))
        return nullptr;
    auto& siblings = parent != nullptr ? parent->m_children : m_blocks;
    siblings.emplace_back(new ldl_DataBlock(this, parent, shortName));
    ldl_DataBlock* block = siblings.back().get();
    block->m_definingFile = parent != nullptr ? parent->m_definingFile : GetCurrentFileRecord();
    if (parent != nullptr)
        parent->m_childNames.Add(block->m_shortName, block);
    // A later block of the same full name takes over the lookup; the earlier one stays in the
    // tree.
    m_latestBlocks.Replace(block->m_fullName, block);
    return block;
}

void ldl_Parser::DeleteAllBlocks()
{
    // Cleared first, so that the lookup does not point at destroyed blocks. The file records stay.
    m_latestBlocks.Clear();
    m_blocks.clear();
    m_room = 0;
    m_isFull = false;
}
