/*
 * Keeps the table of perk formulas and works them out. The formulas are postfix: operands go onto
 * a stack and an operator replaces them with its result. EvaluatePerkFormula first lets Bind
 * assign the caller's numbers to variables, then takes the row's formula word by word; a word is a
 * variable, an operation or a constant. Keyword numbers tie it all together, as they index the
 * variables, name the operations and number the rows, so the keyword table cannot be renumbered on
 * its own.
 */
#include "gamedata/perks_table.h"

#include "gamedata/keywords.h"
#include "gamedata/data_image.h"
#include "gamedata/text_values.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace {

constexpr i32 k_BytesLeft = 2;

// clang-format off
constexpr KeywordEntry k_PerkFormulaKeywords[] = {
    { "}", 1 }, { "{", 2 }, { "Perk", 3 }, { "Flaw", 4 }, { "AUX", 5 },
    { "R", 6 }, { "R_Range", 7 }, { "H_Range", 8 }, { "D_Arc", 9 }, { "O_Arc", 10 }, { "WpnLink", 11 },
    { "WpnCount", 12 }, { "ArmCount", 13 }, { "Size", 14 }, { "Crew", 15 }, { "Passenger", 16 }, { "Limited", 17 },
    { "Full", 18 },
    { "Defun", 19 }, { "RndDown", 20 }, { "RndUp", 21 }, { "+", 22 }, { "*", 23 }, { "-", 24 }, { "(", 25 },
    { ")", 26 }, { ",", 27 }, { "if", 28 },
    { "Airdroppable", 29 }, { "Ammo_Fuel_Containment_System", 30 }, { "Amphibious", 31 },
    { "Backup_Communication_System", 32 }, { "Backup_Fire_Control", 33 }, { "Backup_Life_Support", 34 },
    { "Backup_Sensors", 35 }, { "Battle_Arm", 36 }, { "Easy_To_Modify", 37 }, { "Ejection_System", 38 }, { "ECM", 39 },
    { "ECCM", 40 }, { "Emergency_Medical", 41 }, { "Fire_Resistant", 42 }, { "Haywire_Resistant", 43 },
    { "Heat_Resistant_Armor", 44 }, { "HEP_Desert", 45 }, { "HEP_Extreme_Heat", 46 }, { "HEP_Extreme_Cold", 47 },
    { "HEP_Underwater", 48 }, { "Improved_Rear_Defense", 49 }, { "Jump_Jets", 50 }, { "Life_Support", 51 },
    { "Manipulator_Arm", 52 }, { "Reinforced_Armor", 53 }, { "Reinforced_Chassis", 54 },
    { "Reinforced_Crew_Compartment", 55 }, { "Rugged_Movement_System", 56 }, { "Satellite_Uplink", 57 },
    { "Shielded_Weapons", 58 }, { "Sniper_Systems", 59 }, { "Stealth", 60 }, { "Target_Designator", 61 },
    { "Weapon_Link", 62 }, { "Zero_G_Movement", 63 }, { "Defective_Active_Sensors", 64 },
    { "Defective_Fire_Control", 65 }, { "Exposed_Auxiliary_Systems", 66 }, { "Exposed_Crew_Compartment", 67 },
    { "Exposed_Fire_Control_Systems", 68 }, { "Exposed_Movement_System", 69 }, { "Extreme_Overheating", 70 },
    { "Fragile_Chassis", 71 }, { "Hazardous_Ammo_Fuel_Storage", 72 }, { "Highly_Flammable", 73 },
    { "Large_Sensors_Profile", 74 }, { "No_Sensors", 75 }, { "Overheating", 76 }, { "Random_Shutdown", 77 },
    { "Sensor_Dependent", 78 }, { "Vulnerable_To_Haywire_Effects", 79 }, { "Weak_Facing", 80 }, { "Weak_Point", 81 },
    { ";", 82 }, { ":", 83 }, { "entry_count", 84 },
};
// clang-format on

enum { k_RoundDown = 20, k_RoundUp, k_Add, k_Multiply, k_Subtract, k_If = 28 };

// The token of Airdroppable, which thereby gets number 0.
constexpr i32 k_FirstFormula = 29;
constexpr i32 k_FirstVariable = 6;
// Position plus 6 is the token: h is at 2 and stands for H_Range, 8. The size of Variables comes
// from here too.
constexpr std::string_view k_VariableLetters = "RrhDOlwaSCPLF"; // in the order of their keywords
constexpr std::string_view k_ByteVariables = "LF";

using Variables = std::array<f32, k_VariableLetters.size()>;

Variables Bind(std::string_view binding, std::span<const i32> values)
{
    // Variables that the binding does not name stay 0.
    Variables variables {};
    // Looks at pairs of characters, a percent sign and its letter. "%R%S" with 5 and 8 sets R to 5
    // and Size to 8. It stops when the values run out.
    for (std::size_t i = 1; i < binding.size() && !values.empty(); ++i) {
        const std::size_t variable
            = binding[i - 1] == '%' ? k_VariableLetters.find(binding[i]) : std::string_view::npos;
        // An unknown letter uses up no value, so the next known one gets it.
        if (variable == std::string_view::npos)
            continue;
        const bool isByte = k_ByteVariables.find(binding[i]) != std::string_view::npos;
        // Limited and Full keep only their low byte: 256 becomes 0, and 257 becomes 1.
        variables[variable] = static_cast<f32>(isByte ? values.front() & 0xFF : values.front());
        values = values.subspan(1);
    }
    return variables;
}

// A formula that takes more than it has put there gets zeros.
class Stack
{
public:
    // Operations work in f64, but each result is rounded to f32 as it is stored, so longer
    // formulas round at every step.
    void Push(f64 value) { m_values.push_back(static_cast<f32>(value)); }

    f64 Pop()
    {
        if (m_values.empty())
            return 0.0;
        const f32 value = m_values.back();
        m_values.pop_back();
        return value;
    }

private:
    std::vector<f32> m_values;
};

void Apply(i32 operation, Stack* stack)
{
    switch (operation) {
    // Rounds towards zero: -1.5 becomes -1.
    case k_RoundDown: stack->Push(std::trunc(stack->Pop())); break;
    case k_RoundUp: // a whole number goes up by one, too
        // 2.5 gives 3, and so does 2.0.
        stack->Push(std::trunc(stack->Pop() + 1.0));
        break;
    case k_Add: {
        const f64 right = stack->Pop();
        stack->Push(stack->Pop() + right);
        break;
    }
    case k_Multiply: {
        const f64 right = stack->Pop();
        stack->Push(stack->Pop() * right);
        break;
    }
    case k_Subtract: {
        // The right operand was pushed last and comes off first: "7 3 -" gives 4. It is taken in a
        // statement of its own because C++ does not fix the order of two Pop calls in one
        // subtraction.
        const f64 right = stack->Pop();
        stack->Push(stack->Pop() - right);
        break;
    }
    case k_If: {
        // The operands stand as condition, then, otherwise: "R 4 2 if" gives 4 unless R is 0, and
        // 2 if it is. Both choices are always taken off the stack.
        const f64 otherwise = stack->Pop();
        const f64 then = stack->Pop();
        stack->Push(stack->Pop() != 0.0 ? then : otherwise);
        break;
    }
    }
}

std::string_view TakeToken(std::string_view* formula)
{
    constexpr std::string_view k_Separators = " ,\t";
    // With nothing but separators left the search gives npos, and the minimum turns that into the
    // whole length. The token is then empty, which tells the caller to stop.
    formula->remove_prefix(std::min(formula->find_first_not_of(k_Separators), formula->size()));
    // Only blanks, commas and tabs part words, so operators need them too: "2*" would be a single
    // token.
    const std::string_view token = formula->substr(0, formula->find_first_of(k_Separators));
    formula->remove_prefix(token.size());
    return token;
}

} // namespace

i32 PerksTable::Read(std::span<const u8> image)
{
    return ReadTableImage(
        image, k_BytesLeft, [this](std::string_view text) { ParseText(text); },
        [this](ByteReader& reader) { ReadRows(reader); });
}

void PerksTable::ParseText(std::string_view text)
{
    // The rows stand in the order of their numbers: the first word of the file is row 0, whatever it is.
    for (PerksTableRow& row : m_rows) {
        const i32 token = NextKeyword(k_PerkFormulaKeywords, text);
        // Rows that the text does not reach keep what they had.
        if (token == keyword::k_End)
            return;
        // The number comes from the keyword and not from the row's place, so the two agree only if
        // the file keeps the order of the keywords.
        row.number = token - k_FirstFormula;
        // Token t has to stand at index t - 1 of the keyword table; a gap or a swap there would
        // give rows the wrong names.
        row.name = k_PerkFormulaKeywords[token - 1].name;
        row.formula = ReadTextValue(text);
    }
}

void PerksTable::ReadRows(ByteReader& reader)
{
    // The file holds no count: as many rows are read as the table has.
    for (PerksTableRow& row : m_rows) {
        row.number = reader.ReadI32();
        row.name = reader.ReadString();
        row.formula = reader.ReadString();
    }
}

f32 EvaluatePerkFormula(
    const PerksTable& table, i32 number, std::string_view binding, std::initializer_list<i32> values)
{
    const Variables variables = Bind(binding, values);
    Stack stack;
    // Only this view is shortened while reading; the formula in the table stays whole.
    std::string_view formula = table.At(number).formula;
    for (std::string_view token = TakeToken(&formula); !token.empty(); token = TakeToken(&formula)) {
        const KeywordEntry* word = LookupKeyword(k_PerkFormulaKeywords, token);
        if (word == nullptr) {
            // The zero stands in case ReadFloat finds no number and sets nothing.
            f32 constant = 0.0f;
            ReadFloat(token, &constant);
            stack.Push(constant);
        } else if (word->token >= k_FirstVariable && word->token < k_FirstVariable + std::ssize(variables)) {
            stack.Push(variables[static_cast<std::size_t>(word->token - k_FirstVariable)]);
        } else {
            // Words without an operation, such as brackets, leave the stack alone.
            Apply(word->token, &stack);
        }
    }
    // The top of the stack is the result, and whatever lies below is ignored. "R 2 * 1 +" with R
    // as 5 pushes 5 and 2, makes 10, adds 1 and returns 11. An empty formula gives 0.
    return static_cast<f32>(stack.Pop());
}
