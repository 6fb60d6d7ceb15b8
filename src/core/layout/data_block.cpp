/*
 * Stores the typed attributes of a block and answers questions about them. Attributes live in a
 * list, and a name map points into it. Readers go through FindAttribute and GetValue, which treat
 * a wrong type like a missing attribute. The typed writers all end in Define or Set, which keep an
 * attribute's type fixed once it exists.
 */
#include "core/layout/data_block.h"

#include "core/base/text.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <cmath>

static i32 RoundToInt(f64 value)
{
    // Halves go up on both sides of zero: 2.5 gives 3 and -2.5 gives -2. The clamp comes before
    // the cast, which is undefined for a double outside the range of i32; NaN would pass the clamp
    // and is caught first.
    const f64 rounded = std::floor(value + 0.5);
    return std::isnan(rounded) ? 0
                               : static_cast<i32>(std::clamp<f64>(rounded, -k_MostLayoutNumber, k_MostLayoutNumber));
}

// The full name is built from m_shortName, which must therefore stay declared before m_fullName. A
// block "ok" under "main" becomes "main.ok".
ldl_DataBlock::ldl_DataBlock(ldl_Parser* parser, ldl_DataBlock* parent, std::string_view shortName)
    : m_parser(parser)
    , m_parent(parent)
    , m_shortName(shortName)
    , m_fullName(parent != nullptr ? parent->m_fullName + "." + m_shortName : m_shortName)
{ }

void ldl_DataBlock::AddAttribute(ldl_Attribute attribute)
{
    // The map keeps the address of the list element, which stays valid while others are added; a
    // vector would move them. Define and MergeAttribute look the name up first, so that it is not
    // entered twice.
    ldl_Attribute& added = m_attributes.emplace_back(std::move(attribute));
    m_attributeNames.Add(added.name, &added);
}

template <class T> static const T* GetValue(const ldl_Attribute* attribute)
{
    return attribute != nullptr ? std::get_if<T>(&attribute->value) : nullptr;
}

ldl_Type ldl_DataBlock::GetAttributeType(const char* name) const
{
    const ldl_Attribute* attribute = FindAttribute(name);
    return attribute != nullptr ? attribute->GetType() : ldl_Type::None;
}

i32 ldl_DataBlock::GetInt(const char* name, i32 otherwise) const
{
    const ldl_Attribute* attribute = FindAttribute(name);
    // Only a double is converted here. Any other type than these two gives otherwise, just as a
    // missing attribute does.
    if (const f64* value = GetValue<f64>(attribute))
        return RoundToInt(*value);
    const i32* value = GetValue<i32>(attribute);
    return value != nullptr ? *value : otherwise;
}

f64 ldl_DataBlock::GetDouble(const char* name) const
{
    const f64* value = GetValue<f64>(FindAttribute(name));
    return value != nullptr ? *value : 0.0;
}

const char* ldl_DataBlock::GetString(const char* name) const
{
    const std::string* value = GetValue<std::string>(FindAttribute(name));
    return value != nullptr ? value->c_str() : nullptr;
}

bool ldl_DataBlock::GetBool(const char* name, bool otherwise) const
{
    const bool* value = GetValue<bool>(FindAttribute(name));
    return value != nullptr ? *value : otherwise;
}

bool ldl_DataBlock::IsWord(const char* name, std::string_view word) const
{
    const std::string* value = GetValue<std::string>(FindAttribute(name));
    return value != nullptr && EqualsNoCase(*value, word);
}

POINT ldl_DataBlock::GetPoint(const char* x, const char* y) const
{
    return { GetInt(x), GetInt(y) };
}

RECT ldl_DataBlock::GetRect(const char* left, const char* top, const char* right, const char* bottom) const
{
    // One rect attribute under the first name answers for all four, and the other names are then
    // not looked at. Otherwise each side is read by itself, and a missing one is 0.
    if (const RECT* value = GetValue<RECT>(FindAttribute(left)))
        return *value;
    return { GetInt(left), GetInt(top), GetInt(right), GetInt(bottom) };
}

bool ldl_DataBlock::Define(std::string_view name, ldl_Attribute::Value value)
{
    ldl_Attribute* attribute = m_attributeNames.Find(name);
    if (attribute == nullptr) {
        AddAttribute({ std::string(name), std::move(value) });
        return true;
    }
    // The index of the variant is the type. Nothing is converted here, so an int attribute cannot
    // be defined again with a double; the old value stays.
    if (attribute->value.index() != value.index()) {
        ldl_Error("Error line #%u\n\nAttribute type doesn't match template data.", m_parser->GetLineNumber());
        return false;
    }
    attribute->value = std::move(value);
    return true;
}

bool ldl_DataBlock::Set(std::string_view name, ldl_Attribute::Value value)
{
    ldl_Attribute* attribute = m_attributeNames.Find(name);
    if (attribute == nullptr) {
        ldl_Error("Error -\n\nCannot set attribute value '%s' .. attribute not found", std::string(name).c_str());
        return false;
    }
    // Numbers are brought to the attribute's type before the types are compared: 3 becomes 3.0 for
    // a double, 2.5 becomes 3 for an int. All other differences fail below and leave the attribute
    // as it was.
    if (const i32* number = std::get_if<i32>(&value); number != nullptr && attribute->GetType() == ldl_Type::Double)
        value = static_cast<f64>(*number);
    else if (const f64* number = std::get_if<f64>(&value); number != nullptr && attribute->GetType() == ldl_Type::Int)
        value = RoundToInt(*number);
    if (attribute->value.index() != value.index()) {
        ldl_Error(
            "Error -\n\nCannot set attribute value '%s' .. attribute is of another type", attribute->name.c_str());
        return false;
    }
    attribute->value = std::move(value);
    return true;
}

bool ldl_DataBlock::DefineInt(const char* name, i32 value)
{
    return Define(name, value);
}

bool ldl_DataBlock::DefineDouble(const char* name, f64 value)
{
    return Define(name, value);
}

bool ldl_DataBlock::DefineString(const char* name, const char* value)
{
    // Made a string here, so the block holds its own copy of the text. The value must not be null.
    return Define(name, std::string(value));
}

bool ldl_DataBlock::DefineBool(const char* name, bool value)
{
    return Define(name, value);
}

bool ldl_DataBlock::DefineRect(const char* name, const RECT& value)
{
    return Define(name, value);
}

bool ldl_DataBlock::SetInt(const char* name, i32 value)
{
    return Set(name, value);
}

bool ldl_DataBlock::SetDouble(const char* name, f64 value)
{
    return Set(name, value);
}

bool ldl_DataBlock::SetString(const char* name, const char* value)
{
    return Set(name, std::string(value));
}

bool ldl_DataBlock::SetBool(const char* name, bool value)
{
    return Set(name, value);
}

bool ldl_DataBlock::SetRect(const char* name, const RECT& value)
{
    return Set(name, value);
}
