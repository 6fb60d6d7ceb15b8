/*
 * Fills a block from the template blocks it names. AddTemplates gathers the names and then applies
 * the whole list, FindTemplate resolves each one, and CopyFromTemplate merges attributes and
 * descends into the children. The parser's TakeRoom can end the work at any level, which leaves
 * the block partly filled.
 */
#include "core/base/text.h"
#include "core/layout/layout.h"

#include <algorithm>

void ldl_DataBlock::AddTemplates(std::string_view names)
{
    while (!names.empty()) {
        std::string_view entry = names.substr(0, names.find(':'));
        // The last entry has no ':' behind it, so the step is limited to what is left: "a:b" loses
        // two characters, then one.
        names.remove_prefix(std::min(entry.size() + 1, names.size()));
        const std::string name(TakeWord(&entry));
        // A name that leads nowhere is not kept: what it may mean later must not change this block.
        if (!name.empty() && FindTemplate(name) != nullptr && std::ranges::count(m_templateNames, name) == 0)
            m_templateNames.push_back(name);
        if (!m_parser->TakeRoom(m_templateNames.size()))
            return;
    }
    // Each copy overwrites the values before it, so with "a:b" b is copied first and a wins. Names
    // from earlier calls stand further ahead in the list, are applied again and win over new ones.
    for (auto name = m_templateNames.rbegin(); name != m_templateNames.rend(); ++name) {
        if (ldl_DataBlock* source = FindTemplate(*name))
            CopyFromTemplate(source);
    }
}

ldl_DataBlock* ldl_DataBlock::FindTemplate(std::string_view fullName) const
{
    ldl_DataBlock* source = m_parser->FindDataBlock(fullName);
    // A block that began with itself or with one around it would have no end.
    for (const ldl_DataBlock* block = this; block != nullptr && source != nullptr; block = block->m_parent) {
        // Blocks further in are allowed as templates; only this block and its parents are refused,
        // with the same message as a missing one.
        if (block == source)
            source = nullptr;
    }
    if (source == nullptr)
        ldl_Error("Error -\n\n'%s' template data block not found - line %u.", std::string(fullName).c_str(),
            m_parser->GetLineNumber());
    return source;
}

void ldl_DataBlock::CopyFromTemplate(ldl_DataBlock* source)
{
    if (!m_parser->TakeRoom(1 + source->m_attributes.size() + m_templateBlocks.size()))
        return;
    // Applying a source again moves it to the end, so it is listed once and the latest stays last.
    std::erase(m_templateBlocks, source);
    m_templateBlocks.push_back(source);
    source->m_isTemplate = true;

    for (const ldl_Attribute& attribute : source->m_attributes)
        MergeAttribute(attribute);

    // By number: a template that lies within this block may get further children on the way.
    for (std::size_t i = 0; i < source->m_children.size(); ++i) {
        ldl_DataBlock* from = source->m_children[i].get();
        ldl_DataBlock* child = FindChild(from->m_shortName);
        if (child == nullptr) {
            child = m_parser->CreateBlock(from->m_shortName, this);
            if (child == nullptr)
                continue;
            // Only a child made here takes over the template names; one that already existed keeps
            // its own list.
            child->m_templateNames = from->m_templateNames;
        }
        child->CopyFromTemplate(from);
    }
}

void ldl_DataBlock::MergeAttribute(const ldl_Attribute& attribute)
{
    // A value of the same type is overwritten, even one the block had before. On a type conflict
    // the block's own value stays and the copying goes on.
    ldl_Attribute* own = m_attributeNames.Find(attribute.name);
    if (own == nullptr)
        AddAttribute(attribute);
    else if (own->GetType() == attribute.GetType())
        own->value = attribute.value;
    else
        ldl_Error("Error line #%u\n\nAttribute '%s' type doesn't match template attribute type.",
            m_parser->GetLineNumber(), attribute.name.c_str());
}
