/*
 * Turns layout text into blocks and attributes. LoadFile and ParseImport fetch a whole file
 * through the loader, ParseText cuts it at the first zero byte, and ParseLines takes it line by
 * line, passing headers to OpenBlock and the rest to ParseImport or AddAttribute. All of them
 * share m_source, the name, folder and line being read: messages, import paths and the file that
 * new blocks belong to depend on it, so it is swapped for nested text and restored afterwards.
 */
#include "core/base/text.h"
#include "core/layout/escape.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>

static constexpr std::string_view k_Blanks = " \t\v\f"; // inside a line

void ldl_Parser::ReportSyntax() const
{
    ldl_Error("Syntax Error - line %u file \"%s\"", m_source.line, m_source.name.c_str());
}

void ldl_Parser::ReportLongName(std::string_view name) const
{
    ldl_Error("Error line %u file \"%s\" -\n\nName \"%s\" is too long.", m_source.line, m_source.name.c_str(),
        std::string(name).c_str());
}

std::optional<std::string> ldl_Parser::ReadFile(const std::string& path)
{
    u32 size = 0;
    u8* data = m_loader != nullptr ? m_loader->Load(path.c_str(), &size) : nullptr;
    if (data == nullptr)
        return std::nullopt;
    // Copied by size, because the loader gets its buffer back before the text is parsed.
    std::string text(reinterpret_cast<const char*>(data), size);
    m_loader->Free(&data);
    return text;
}

bool ldl_Parser::LoadFile(const char* name)
{
    const std::string path = name != nullptr ? name : m_source.folder + m_source.name;
    if (m_loader == nullptr || path.empty())
        return false;
    if (const auto text = ReadFile(path)) {
        GetCurrentFileRecord()->wasRead = true;
        // For the messages; its blocks belong to the first file.
        const std::string own = std::exchange(m_source.name, std::string(GetFileName(path)));
        ParseText(*text);
        m_source.name = own;
    }
    // True even when the loader found no such file; wasRead tells the difference.
    return true;
}

void ldl_Parser::ParseText(std::string_view text)
{
    m_source.line = 0;
    ParseLines(text.substr(0, text.find('\0')));
}

void ldl_Parser::ParseLines(std::string_view text)
{
    std::vector<ldl_DataBlock*> open; // a "}" returns to the block that was current before its header
    u32 refused = 0;                  // headers open since the one of a block that could not be made
    while (const auto line = ReadLine(&text)) {
        std::string_view rest = *line;
        const std::string_view first = TakeWord(&rest);
        // The stack is local to this text, so an imported file starts at top level even when the
        // import stands inside a block.
        ldl_DataBlock* current = open.empty() ? nullptr : open.back();
        if (line->find('}') != line->npos) {
            // A refused header with one more header inside counts to 2, and their two "}" bring it
            // back to 0 without touching the open blocks.
            if (refused > 0)
                --refused;
            else if (!open.empty())
                open.pop_back();
        } else if (first.starts_with('$')) {
            // A line that starts with "$" ends the text; whatever follows is not read.
            return;
        } else if (EqualsNoCase(first, "import")) {
            if (refused == 0)
                ParseImport(SkipBlanks(rest));
        } else if (line->find('{') != line->npos) {
            ldl_DataBlock* block = refused == 0 ? OpenBlock(*line, current) : nullptr;
            if (block != nullptr)
                open.push_back(block);
            else
                ++refused;
        } else if (refused == 0) {
            AddAttribute(current, *line);
        }
    }
}

// The next line that says something, without the blanks before it.
std::optional<std::string_view> ldl_Parser::ReadLine(std::string_view* text)
{
    while (!text->empty()) {
        ++m_source.line;
        std::string_view line = text->substr(0, text->find_first_of("\r\n"));
        // A line of blanks gives npos here, and removing more than the size is undefined, hence
        // the min.
        line.remove_prefix(std::min(line.find_first_not_of(k_Blanks), line.size()));
        const bool comment = line.starts_with('#');

        // A comment runs to the line feed, so a lone carriage return does not end it as it ends
        // other lines.
        text->remove_prefix(std::min(text->find_first_of(comment ? "\n" : "\r\n"), text->size()));
        // "\r\n" is one break; taken as two, it would count an extra line and spoil the numbers in
        // messages.
        text->remove_prefix(text->starts_with("\r\n") ? 2 : std::min<std::size_t>(1, text->size()));
        if (!comment && !line.empty())
            return line;
    }
    return std::nullopt;
}

// "name {", "name : template : template {" without blanks in the list, or either after the word "template".
ldl_DataBlock* ldl_Parser::OpenBlock(std::string_view header, ldl_DataBlock* parent)
{
    std::string_view rest = header;
    // The word is dropped only in front, which lets "template import {" make a block named
    // "import". Any other first word is the name, so rest goes back to the start.
    if (!EqualsNoCase(TakeWord(&rest), "template"))
        rest = header;

    std::string_view name = TakeWord(&rest);
    std::string_view templates;
    // "button:base:wide {" comes in as one word: the name is cut to "button", rest restarts at the
    // first colon, and templates becomes "base:wide". This works because name is a view into
    // header.
    if (header.find(':') != header.npos) {
        name = name.substr(0, name.find(':'));
        rest = SkipBlanks({ name.end(), header.end() });
        if (rest.starts_with(':'))
            rest.remove_prefix(1);
        templates = TakeWord(&rest);
        if (templates.ends_with('{'))
            templates.remove_suffix(1);
    }

    // A repeated header opens the existing block again, so its lines add to that block instead of
    // making a second one.
    ldl_DataBlock* block = FindDataBlock(name, parent);
    if (block == nullptr)
        block = CreateBlock(name, parent);
    if (block != nullptr && !templates.empty())
        block->AddTemplates(templates);
    return block;
}

static i32 ParseNumber(std::string_view text)
{
    // Ints and the edges of rects both come through here; doubles are not limited.
    return std::clamp(ParseInt(text), -k_MostLayoutNumber, k_MostLayoutNumber);
}

void ldl_Parser::AddAttribute(ldl_DataBlock* block, std::string_view line)
{
    if (block == nullptr) {
        // Reached by a line outside any block; lines in a refused block are skipped earlier,
        // without this message.
        ldl_Error("Adding an attribute to an uninstantiated datablock.");
        return;
    }
    const std::string type(TakeWord(&line));
    const std::string name(TakeWord(&line));
    const std::string value(SkipBlanks(line));
    if (name.empty()) {
        ReportSyntax();
    } else if (name.size() > k_MostFullName) {
        ReportLongName(name);
    } else if (EqualsNoCase(type, "int")) {
        block->DefineInt(name.c_str(), ParseNumber(value));
    } else if (EqualsNoCase(type, "double")) {
        block->DefineDouble(name.c_str(), std::strtod(value.c_str(), nullptr));
    } else if (EqualsNoCase(type, "string")) {
        block->DefineString(name.c_str(), ParseString(value).c_str());
    } else if (EqualsNoCase(type, "bool")) {
        // Anything but TRUE, in whatever letter case, counts as false without a message.
        block->DefineBool(name.c_str(), EqualsNoCase(value, "TRUE"));
    } else if (EqualsNoCase(type, "rect")) {
        block->DefineRect(name.c_str(), ParseRect(value));
    } else {
        ldl_Error("Error line %u file \"%s\" -\n\nUnrecognized attribute type \"%s\"", m_source.line,
            m_source.name.c_str(), type.c_str());
    }
}

static bool IsQuoted(std::string_view text)
{
    // A single '"' both starts and ends with a quote; the size check keeps it from passing as a
    // quoted text.
    return text.size() >= 2 && text.starts_with('"') && text.ends_with('"');
}

std::string ldl_Parser::ParseString(std::string_view text) const
{
    if (IsQuoted(text))
        return ldl_UnescapeString(text.substr(1, text.size() - 2));
    ldl_Error(
        "Error line %u file \"%s\" -\n\nStrings must be enclosed in quotes.", m_source.line, m_source.name.c_str());
    // After the message the text is still used as it stands, so the attribute gets defined.
    return ldl_UnescapeString(text);
}

// "[left, top, right, bottom]"
RECT ldl_Parser::ParseRect(std::string_view text) const
{
    RECT rect;
    i32* const k_Edges[] = { &rect.left, &rect.top, &rect.right, &rect.bottom };
    // For "[10, 20, 110, 45]" the first round skips "[" and reads 10 up to the comma, the next two
    // skip ", " and read 20 and 110, and the last stops at "]" with 45.
    for (i32* edge : k_Edges) {
        const bool first = edge == &rect.left;
        const bool last = edge == &rect.bottom;
        text.remove_prefix(std::min(text.find_first_not_of(first ? " \t\v\f[" : " \t\v\f,"), text.size()));
        if (text.empty() && !first) {
            ldl_Error(
                "Error line %u file \"%s\" -\n\nIllegal formatting for RECT.", m_source.line, m_source.name.c_str());
            break;
        }
        const std::string_view number = text.substr(0, text.find_first_of(last ? " \t\v\f]" : " \t\v\f,"));
        *edge = ParseNumber(number);
        text.remove_prefix(number.size());
    }
    return rect;
}

void ldl_Parser::ParseImport(std::string_view text)
{
    // Text without quotes becomes an empty name and so ends in the syntax message below.
    const std::string name(IsQuoted(text) ? text.substr(1, text.size() - 2) : "");
    if (GetFileName(name).empty()) {
        ldl_Error("Error line %u file \"%s\"\n\nSyntax for import files is -\n\timport \"<filename>\"", m_source.line,
            m_source.name.c_str());
        return;
    }
    // Files are told apart by name without folder. As the record is added before the file is read,
    // two files that import each other do not go round forever.
    if (m_fileNames.Find(GetFileName(name)) != nullptr)
        return;

    const std::string path = m_source.folder + name;
    // Must come before m_source changes, since the import is listed under the file that asks for
    // it.
    GetCurrentFileRecord()->imports.push_back(name);
    ldl_FileRecord& file = AddFileRecord({ std::string(GetFileName(name)), std::string(GetFolder(path)) });

    auto imported = ReadFile(path);
    // With folder "ui\" and import "common\a.txt", "ui\common\a.txt" is tried first, then plain
    // "a.txt". A name without a folder gets no second try.
    if (!imported && file.name != name)
        imported = ReadFile(file.name);
    if (!imported) {
        ldl_Error("Error line %u file \"%s\"\n\nCould not find import file \"%s\"", m_source.line,
            m_source.name.c_str(), name.c_str());
        // The record stays with wasRead false, which keeps WriteFiles from replacing the file with
        // an empty one.
        return;
    }
    file.wasRead = true;
    const Source importing = std::exchange(m_source, { name, file.folder });
    ParseText(*imported);
    // Brings back the importing file's line count too, which ParseText had restarted for the
    // import.
    m_source = importing;
}

ldl_FileRecord& ldl_Parser::AddFileRecord(ldl_FileRecord file)
{
    // A deque does not move its elements when it grows at the end, so pointers to earlier records
    // stay valid.
    ldl_FileRecord& added = m_files.emplace_back(std::move(file));
    m_fileNames.Add(added.name, &added);
    return added;
}

// Blocks that were made by the program belong to the first file.
ldl_FileRecord* ldl_Parser::GetCurrentFileRecord()
{
    ldl_FileRecord* file = m_fileNames.Find(GetFileName(m_source.name));
    return file != nullptr ? file : &m_files.front();
}
