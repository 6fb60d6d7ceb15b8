/*
 * Checks the reading of perk formulas and their evaluation as postfix expressions on a stack. A
 * formula is picked by its row in the table, and its variables get their numbers from a binding
 * string such as "%R%S", matched in order with a list of values. A missing row or variable counts
 * as 0 instead of failing.
 */
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "gamedata/perks_table.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

namespace {

PerksTable MakeTable(std::string_view formula)
{
    PerksTable table;
    EXPECT_EQ(table.Read(WrapPlainText("Airdroppable \"" + std::string(formula) + "\"\n")), 0);
    return table;
}

} // namespace

TEST(PerksTable, FormulasWork)
{
    // R is 3 and Size is 4 here. RndUp drops the fraction and adds one, so a whole 5 becomes 6,
    // while RndDown cuts toward zero. Commas and parentheses have no effect, and an operator
    // without operands leaves the stack usable. The sum to 78 needs room for twelve operands, and
    // 1e30 would not survive a conversion to a 32-bit integer.
    const struct
    {
        const char* formula;
        f32 value;
    } k_Cases[] = {
        { "", 0.0f },
        { "R 2 *", 6.0f },
        { "7 2 -", 5.0f },
        { "4, 2, -", 2.0f },
        { "5 RndUp", 6.0f },
        { "2.5 rndup", 3.0f },
        { "5.7 RndDown", 5.0f },
        { "-2.5 RndDown", -2.0f },
        { "1 10 20 if", 10.0f },
        { "0 10 20 if", 20.0f },
        { "SIZE size + ( 1 + )", 9.0f },
        { "+ 3", 3.0f },
        { "1 2 3 4 5 6 7 8 9 10 11 12 + + + + + + + + + + +", 78.0f },
        { "1e30 RndDown", 1e30f },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(EvaluatePerkFormula(MakeTable(c.formula), 0, "%R%S", { 3, 4 }), c.value) << c.formula;
}

TEST(PerksTable, VariablesComeFromTheBinding)
{
    const PerksTable table = MakeTable("Crew 1000 * R 10 * + Full +");
    // The result is Crew * 1000 + R * 10 + Full, so its digits show which variable got which
    // value. An unknown %x uses up no value, so %C still takes the 2. Full comes out of 0x1FF as
    // 255.
    const struct
    {
        const char* binding;
        std::initializer_list<i32> values;
        f32 value;
    } k_Cases[] = {
        { "", { 3 }, 0.0f },
        { "%R", { 3 }, 30.0f },
        { "%C%R", { 2, 3 }, 2030.0f },
        { "R%x %C", { 2, 3 }, 2000.0f },
        { "%F", { 0x1FF }, 255.0f },
        { "%R%C", { 1 }, 10.0f },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(EvaluatePerkFormula(table, 0, c.binding, c.values), c.value) << c.binding;
    for (const i32 number : { -1, 1, 53 })
        EXPECT_EQ(EvaluatePerkFormula(table, number, "%R", { 3 }), 0.0f) << number;
}

TEST(PerksTable, RowsStandInTheOrderOfTheFile)
{
    PerksTable table;
    // The unknown word takes no row: ecm is row 0 although its number is 10, and Weak_Point is row
    // 1, giving 6 * 2 = 12.
    const std::vector<u8> text = WrapPlainText("ecm 5 unknown Weak_Point \"6 R *\"\n");
    EXPECT_EQ(table.Read(text), 0);
    EXPECT_EQ(table.At(0).name, "ECM");
    EXPECT_EQ(table.At(0).number, 10);
    EXPECT_EQ(EvaluatePerkFormula(table, 1, "%R", { 2 }), 12.0f);

    ByteWriter body;
    for (i32 number = 0; number < k_PerkFormulaCount; ++number) {
        body.WriteI32(number);
        body.WriteString("name");
        body.WriteString(std::to_string(number));
    }
    std::vector<u8> image = WrapBody(BodyFormat::Binary, body.GetBytes());
    EXPECT_EQ(table.Read(image), 0);
    EXPECT_EQ(EvaluatePerkFormula(table, 52), 52.0f);
    image.push_back(0);
    EXPECT_EQ(table.Read(image), 2);

    // Damaged formulas are also evaluated, since a damaged image may still load and leave odd text
    // in a row.
    const auto read = [](auto bytes) {
        PerksTable damaged;
        damaged.Read(bytes);
        for (i32 number = 0; number < k_PerkFormulaCount; ++number)
            EvaluatePerkFormula(damaged, number, "%R", { 1 });
    };
    ReadDamaged(text, read);
    ReadDamaged(image, read);
}
