#include "core/base/text.h"
#include "core/layout/escape.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <map>
#include <ranges>
#include <utility>

namespace {

// A piece of a file or of a block's body, and the blocks that the reader knows after it.
struct Part
{
    const char* section = nullptr;
    const std::string* import = nullptr; // else one block
    std::vector<const ldl_DataBlock*> blocks;
};

// A template must stand before the blocks that name it. Otherwise, and in a ring, the order stays.
class TemplatesFirst
{
public:
    TemplatesFirst(const ldl_Parser& parser, const std::vector<Part>& parts)
        : m_parser(parser)
        , m_parts(parts)
        , m_visited(parts.size())
    {
        for (std::size_t i = 0; i < parts.size(); ++i) {
            for (const ldl_DataBlock* block : parts[i].blocks)
                m_places[block] = i;
        }
    }

    std::vector<Part> Sort()
    {
        for (std::size_t i = 0; i < m_parts.size(); ++i)
            Visit(i);
        return std::move(m_sorted);
    }

private:
    void Visit(std::size_t i)
    {
        if (m_visited[i])
            return;
        m_visited[i] = true;
        for (const ldl_DataBlock* block : m_parts[i].blocks)
            VisitTemplatesOf(*block);
        m_sorted.push_back(m_parts[i]);
    }

    void VisitTemplatesOf(const ldl_DataBlock& block)
    {
        for (const std::string& name : block.GetTemplateNames()) {
            const ldl_DataBlock* holder = m_parser.FindDataBlock(name);
            while (holder != nullptr && !m_places.contains(holder))
                holder = holder->GetParent();
            if (holder != nullptr)
                Visit(m_places[holder]);
        }
        for (const auto& child : block.GetChildren())
            VisitTemplatesOf(*child);
    }

    const ldl_Parser& m_parser;
    const std::vector<Part>& m_parts;
    std::map<const ldl_DataBlock*, std::size_t> m_places;
    std::vector<bool> m_visited;
    std::vector<Part> m_sorted;
};

bool HoldsTemplate(const ldl_DataBlock& block)
{
    return block.IsTemplate()
        || std::ranges::any_of(block.GetChildren(), [](const auto& child) { return HoldsTemplate(*child); });
}

// Rects never are: they are always written.
bool IsEqual(const ldl_Attribute::Value& a, const ldl_Attribute::Value& b)
{
    const auto isSame = [&]<class T>(const T& value) {
        if constexpr (std::is_same_v<T, RECT>)
            return false;
        else
            return value == std::get<T>(b);
    };
    return a.index() == b.index() && std::visit(isSame, a);
}

// Whether reading the block's header brings this value back: the last template that has the attribute decides.
bool ComesFromTemplate(const ldl_DataBlock& block, const ldl_Attribute& attribute)
{
    for (const ldl_DataBlock* source : std::views::reverse(block.GetTemplateBlocks())) {
        if (const ldl_Attribute* original = source->FindAttribute(attribute.name))
            return IsEqual(original->value, attribute.value);
    }
    return false;
}

// A copy of a template's child in which nothing was changed. It is made again when its parent's header is read.
bool IsPlainCopy(const ldl_DataBlock& block)
{
    return block.GetTemplateNames().empty() && !block.GetTemplateBlocks().empty() && block.GetChildren().empty()
        && !block.GetAttributes().empty()
        && std::ranges::all_of(
            block.GetAttributes(), [&](const ldl_Attribute& attribute) { return ComesFromTemplate(block, attribute); });
}

// Reading the header applies the block's own templates over what it had from its parent's, so that must be written out.
bool HasValuesFromOutsideItsList(const ldl_DataBlock& block)
{
    const auto& names = block.GetTemplateNames();
    return !names.empty() && std::ranges::any_of(block.GetTemplateBlocks(), [&](const ldl_DataBlock* source) {
        return std::ranges::none_of(
            names, [&](const std::string& name) { return EqualsNoCase(name, source->GetFullName()); });
    });
}

std::string FormatAttribute(const ldl_Attribute& attribute)
{
    const char* name = attribute.name.c_str();
    switch (attribute.GetType()) {
    case ldl_Type::Int: return FormatText("\tint\t%s\t%d\n", name, std::get<i32>(attribute.value));
    case ldl_Type::Double: return FormatText("\tdouble\t%s\t%f\n", name, std::get<f64>(attribute.value));
    case ldl_Type::Bool:
        return FormatText("\tbool\t%s\t%s\n", name, std::get<bool>(attribute.value) ? "TRUE" : "FALSE");
    case ldl_Type::String:
        return FormatText(
            "\tstring\t%s\t\"%s\"\n", name, ldl_EscapeString(std::get<std::string>(attribute.value)).c_str());
    case ldl_Type::Rect: {
        const RECT& rect = std::get<RECT>(attribute.value);
        return FormatText("\trect\t%s\t[%d, %d, %d, %d]\n", name, rect.left, rect.top, rect.right, rect.bottom);
    }
    case ldl_Type::None: break;
    }
    return {};
}

// These would be read as something else at the start of a line.
bool NeedsKeyword(std::string_view name)
{
    return name.starts_with('#') || name.starts_with('$') || EqualsNoCase(name, "import")
        || EqualsNoCase(name, "template");
}

// A block as a child of its parent; whole: with what its templates have too.
void WriteBlock(
    std::string& text, const ldl_Parser& parser, const ldl_DataBlock& block, const std::string& indent, bool whole)
{
    whole = whole || HasValuesFromOutsideItsList(block);
    if (!whole && IsPlainCopy(block))
        return;

    text += indent + (NeedsKeyword(block.GetShortName()) ? "template " : "") + block.GetShortName();
    for (const std::string& name : block.GetTemplateNames())
        text += ":" + name;
    text += " {\n";

    for (const ldl_Attribute& attribute : block.GetAttributes()) {
        if (whole || !ComesFromTemplate(block, attribute))
            text += indent + FormatAttribute(attribute);
    }
    std::vector<Part> children;
    for (const auto& child : block.GetChildren())
        children.push_back({ .blocks = { child.get() } });
    for (const Part& child : TemplatesFirst(parser, children).Sort())
        WriteBlock(text, parser, *child.blocks.front(), indent + "\t", whole);
    text += indent + "}\n";
}

constexpr const char* k_Imports = "              Imports              ";
constexpr const char* k_Templates = "             Templates             ";
constexpr const char* k_Data = "                Data               ";

std::string FormatSection(const char* title)
{
    const std::string rule = "##" + std::string(35, '-') + "##\n";
    return (title == k_Imports ? "" : "\n") + rule + "##" + title + "##\n" + rule;
}

} // namespace

std::vector<const ldl_DataBlock*> ldl_Parser::CollectBlocks(const ldl_FileRecord& file, bool withImports) const
{
    // The newest of a bucket comes first.
    std::vector<const ldl_DataBlock*> blocks;
    for (const auto& block : std::views::reverse(m_blocks)) {
        if (block->m_definingFile == &file)
            blocks.push_back(block.get());
    }
    std::ranges::stable_sort(blocks, {}, [](const ldl_DataBlock* block) { return GetBucket(block->m_fullName); });
    if (withImports) {
        for (const std::string& import : file.imports)
            std::ranges::copy(CollectBlocks(*m_fileNames.Find(GetFileName(import)), true), std::back_inserter(blocks));
    }
    return blocks;
}

std::string ldl_Parser::FormatFile(const ldl_FileRecord& file) const
{
    std::vector<Part> parts;
    for (const std::string& import : file.imports)
        parts.push_back({ k_Imports, &import, CollectBlocks(*m_fileNames.Find(GetFileName(import)), true) });
    for (const char* section : { k_Templates, k_Data }) {
        for (const ldl_DataBlock* block : CollectBlocks(file, false)) {
            if (HoldsTemplate(*block) == (section == k_Templates))
                parts.push_back({ section, nullptr, { block } });
        }
    }

    const std::string rule = std::string(39, '#') + "\n";
    const std::time_t now = std::time(nullptr);
    std::string text = rule + "# File: " + file.name + "\n# Last Access: " + std::ctime(&now) + rule;
    const char* section = nullptr;
    for (const Part& part : TemplatesFirst(*this, parts).Sort()) {
        if (part.section != std::exchange(section, part.section))
            text += FormatSection(section);
        if (part.import != nullptr) {
            text += "import \"" + *part.import + "\"\n";
        } else {
            WriteBlock(text, *this, *part.blocks.front(), "", false);
            text += "\n";
        }
    }
    return text + "\n$\n";
}

bool ldl_Parser::WriteFiles()
{
    plat::Files& files = plat::Current().GetFiles();
    for (const ldl_FileRecord& file : m_files) {
        if (file.name.empty())
            return false; // text that was read without a file name has no place to go back to
        // An import that could not be read is not replaced by an empty file.
        if (!file.wasRead && CollectBlocks(file, false).empty())
            continue;

        const std::string folder = m_baseFolder.value_or(file.folder);
        if (!folder.empty() && !files.MakeFolders(folder)) {
            ldl_Error("Couldn't create folder \"%s\"", folder.c_str());
            return false;
        }
        const std::string text = FormatFile(file);
        files.ClearReadOnly(folder + file.name);
        if (!files.Replace(folder + file.name, AsBytes(text))) {
            ldl_Error("Couldn't create \"%s\": %s", (folder + file.name).c_str(), std::strerror(errno));
            return false;
        }
    }
    return true;
}
