// A named block of typed attributes, as layout files describe windows and controls. Blocks form a forest; a control's
// block is a child of its window's and is found by its full name, "window.control".
#pragma once

#include "core/base/name_map.h"
#include "core/base/types.h"

#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class ldl_Parser;
struct ldl_FileRecord;

// Layouts have no larger numbers, nor negative ones: colours are the largest. Places can then be added, and multiplied
// by per cents, within 32 bits.
inline constexpr i32 k_MostLayoutNumber = 0xFFFFFF;

enum class ldl_Type : u32 { None = 0, Int = 1, Double = 2, String = 3, Bool = 4, Rect = 5 };

struct ldl_Attribute
{
    using Value = std::variant<i32, f64, std::string, bool, RECT>; // in the order of ldl_Type

    std::string name;
    Value value;

    ldl_Type GetType() const { return static_cast<ldl_Type>(value.index() + 1); }
};

// Names of attributes and children are compared without regard to letter case.
class ldl_DataBlock
{
public:
    const std::string& GetShortName() const { return m_shortName; }
    const std::string& GetFullName() const { return m_fullName; }
    ldl_DataBlock* GetParent() const { return m_parent; }
    const std::vector<std::unique_ptr<ldl_DataBlock>>& GetChildren() const { return m_children; }
    ldl_DataBlock* FindChild(std::string_view shortName) const { return m_childNames.Find(shortName); }

    // ---- questions: an attribute that is absent or of another type gives what stands for it, else 0, null or false
    const std::list<ldl_Attribute>& GetAttributes() const { return m_attributes; }
    const ldl_Attribute* FindAttribute(std::string_view name) const { return m_attributeNames.Find(name); }
    ldl_Type GetAttributeType(const char* name) const;
    bool HasAttribute(const char* name) const { return FindAttribute(name) != nullptr; }

    i32 GetInt(const char* name, i32 otherwise = 0) const; // a double is rounded, halves go up
    f64 GetDouble(const char* name) const;         // an int is not converted
    const char* GetString(const char* name) const; // valid until the attribute is set again
    bool GetBool(const char* name, bool otherwise = false) const;
    bool IsWord(const char* name, std::string_view word) const; // a text, in any letter case
    POINT GetPoint(const char* x, const char* y) const;
    RECT GetRect(const char* left, const char* top, const char* right, const char* bottom) const; // or one rect in left

    // ---- changes; false, after a message, when the attribute is of another type
    // Define makes the attribute where there is none. Set reports a missing one, and converts between int and double.
    bool DefineInt(const char* name, i32 value);
    bool DefineDouble(const char* name, f64 value);
    bool DefineString(const char* name, const char* value);
    bool DefineBool(const char* name, bool value);
    bool DefineRect(const char* name, const RECT& value);
    bool SetInt(const char* name, i32 value);
    bool SetDouble(const char* name, f64 value);
    bool SetString(const char* name, const char* value);
    bool SetBool(const char* name, bool value);
    bool SetRect(const char* name, const RECT& value);

    // ---- templates: blocks whose attributes and children this one begins with
    // Takes names separated by ':'. The whole list is applied, the first name last, so that it wins.
    void AddTemplates(std::string_view names);
    const std::vector<std::string>& GetTemplateNames() const { return m_templateNames; }
    const std::vector<const ldl_DataBlock*>& GetTemplateBlocks() const
    {
        return m_templateBlocks;
    }                                                // the latest is last
    bool IsTemplate() const { return m_isTemplate; } // somebody has used it as one
    const ldl_FileRecord* GetDefiningFile() const { return m_definingFile; }

private:
    friend ldl_Parser; // makes the blocks

    ldl_DataBlock(ldl_Parser* parser, ldl_DataBlock* parent, std::string_view shortName);

    void AddAttribute(ldl_Attribute attribute);
    bool Define(std::string_view name, ldl_Attribute::Value value);
    bool Set(std::string_view name, ldl_Attribute::Value value);
    ldl_DataBlock* FindTemplate(std::string_view fullName) const;
    void CopyFromTemplate(ldl_DataBlock* source);
    void MergeAttribute(const ldl_Attribute& attribute);

    ldl_Parser* m_parser;
    ldl_DataBlock* m_parent;
    std::string m_shortName;
    std::string m_fullName;
    const ldl_FileRecord* m_definingFile = nullptr; // where a top-level block is written back
    std::vector<std::unique_ptr<ldl_DataBlock>> m_children;
    std::list<ldl_Attribute> m_attributes; // texts stay where they are while others are added
    NameMap<ldl_DataBlock> m_childNames;
    NameMap<ldl_Attribute> m_attributeNames;

    std::vector<std::string> m_templateNames;
    std::vector<const ldl_DataBlock*> m_templateBlocks;
    bool m_isTemplate = false;
};
