/*
 * Steps a number through a closed range and shows it as the button's text. Presses and repeats
 * both go through Increment, which hands the new number to SetValue; that checks the range and
 * calls ShowValue. The setters keep the value between the bounds.
 */
#include "shell/controls/value_spinner.h"

#include "controls/string_table.h"
#include "core/layout/layout.h"

#include <utility>

ValueSpinner::ValueSpinner(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Button(result, id, block, std::move(callback), action)
{
    // InitFromLdl uses the block without a test, so it runs only after the base class has
    // succeeded.
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

ValueSpinner::~ValueSpinner() = default;

i32 ValueSpinner::InitFromLdl(const std::string& name)
{
    constexpr std::size_t k_LongestZeroText = 99;
    const ldl_DataBlock& block = *FindBlock(name.c_str());
    // Has to be saved before the setters below, since ShowValue overwrites the button's text.
    m_zeroText = m_text.substr(0, k_LongestZeroText);
    m_nValue = block.GetInt("val", m_nValue);
    m_nIncValue = block.GetInt("incval", m_nIncValue);
    m_nMaxValue = block.GetInt("maxval", m_nMaxValue);
    m_nMinValue = block.GetInt("minval", m_nMinValue);

    // Each puts the value where it belongs, and shows it as a number.
    SetMinValue(m_nMinValue);
    SetMaxValue(m_nMaxValue);
    SetIncValue(m_nIncValue);
    SetValue(m_nValue);

    const std::string table = name + ".stringtable";
    i32 result = result::k_Ok;
    if (!LdlBlockExists(table.c_str()))
        return result;
    // An empty table is accepted with any least value, because ShowValue passes over it.
    m_pStringTable.reset(Make<ozu_StringTable>(&result, table.c_str()));
    // Strings are found by the value.
    if (result == result::k_Ok && m_pStringTable->GetCount() > 0 && m_nMinValue != 0)
        result = result::k_Missing;
    return result;
}

// ---- the number -------------------------------------------------------------------------------------------------

i32 ValueSpinner::SetValue(i32 value)
{
    if (value < m_nMinValue || value > m_nMaxValue)
        return result::k_OutOfRange;
    m_nValue = value;
    ShowValue();
    return result::k_Ok;
}

i32 ValueSpinner::SetMinValue(i32 value)
{
    if (value > m_nMaxValue)
        return result::k_OutOfRange;
    m_nMinValue = value;
    // With the value at 3, a new least of 5 takes it to 5. SetValue cannot refuse that, as 5 has
    // just been tested against m_nMaxValue.
    return m_nValue < value ? SetValue(value) : result::k_Ok;
}

i32 ValueSpinner::SetMaxValue(i32 value)
{
    if (value < m_nMinValue)
        return result::k_OutOfRange;
    m_nMaxValue = value;
    return m_nValue > value ? SetValue(value) : result::k_Ok;
}

i32 ValueSpinner::SetIncValue(i32 value)
{
    // Since no step is negative, Increment needs to watch only the upper bound. A step of 0 leaves
    // the value where it is.
    if (value < 0)
        return result::k_OutOfRange;
    m_nIncValue = value;
    return result::k_Ok;
}

void ValueSpinner::Increment()
{
    // Added in 64 bits, so a value near the i32 limit cannot overflow. From 0 to 100 in steps of
    // 30, 90 leads to 120 and so back to 0, not to the remainder 20.
    const i64 next = i64 { m_nValue } + m_nIncValue;
    SetValue(next > m_nMaxValue ? m_nMinValue : static_cast<i32>(next));
}

void ValueSpinner::ShowValue()
{
    if (m_pStringTable != nullptr && m_pStringTable->GetCount() > 0)
        SetText(m_pStringTable->GetString(m_nValue));
    else if (m_nValue <= 0 && !m_zeroText.empty())
        SetText(m_zeroText.c_str());
    else
        SetText(std::to_string(m_nValue).c_str());
}

// ---- the mouse --------------------------------------------------------------------------------------------------

void ValueSpinner::OnLeftDownInside(const ozu_MouseEvent& event)
{
    // Stepped first, so that whatever the button does with the press already finds the new value.
    Increment();
    ozu_Button::OnLeftDownInside(event);
}

void ValueSpinner::Repeat()
{
    Increment();
    ozu_Button::Repeat();
}
