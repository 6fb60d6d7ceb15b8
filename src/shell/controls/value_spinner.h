// A button that steps a number through a range with every press and every repeat of a held one, from the greatest back
// to the least. It shows the number, or the string that the table "stringtable" has for it.
#pragma once

#include "controls/button.h"

#include <memory>
#include <string>

class ozu_StringTable;

class ValueSpinner : public ozu_Button
{
public:
    ValueSpinner(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ~ValueSpinner() override;

    i32 GetValue() const { return m_nValue; }
    // k_OutOfRange: refused, nothing has changed. A bound takes the value along.
    i32 SetValue(i32 value);
    i32 SetMinValue(i32 value);
    i32 SetMaxValue(i32 value);
    i32 SetIncValue(i32 value);
    void Increment();

    void OnLeftDownInside(const ozu_MouseEvent& event) override;

protected:
    void Repeat() override;

private:
    i32 InitFromLdl(const std::string& name);
    void ShowValue();

    i32 m_nValue = 0;
    i32 m_nMinValue = 0;
    i32 m_nMaxValue = 100;
    i32 m_nIncValue = 1;
    std::string m_zeroText; // for 0 and less, where there is no table
    std::unique_ptr<ozu_StringTable> m_pStringTable;
};
