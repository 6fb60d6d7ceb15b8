/*
 * Gives the program access to the one layout database in g_ldl and brings layout faults to the
 * player. Lookups by name go through FindBlock, so with no database they behave as if the block
 * were missing.
 */
#include "core/layout/layout.h"

#include "core/base/text.h"

#include <cstdlib>

static constexpr std::size_t k_MostErrorText = 1023;

ldl_Parser* g_ldl = nullptr;
void (*g_BeforeEnd)() = nullptr;

ldl_DataBlock* FindBlock(const char* fullName)
{
    return g_ldl != nullptr ? g_ldl->FindDataBlock(fullName) : nullptr;
}

bool LdlBlockExists(const char* fullName)
{
    return FindBlock(fullName) != nullptr;
}

std::string ReadLdlText(const char* fullName)
{
    const ldl_DataBlock* block = FindBlock(fullName);
    const char* text = block != nullptr ? block->GetString("text") : nullptr;
    return text != nullptr ? text : "";
}

u32 ReadColour(const ldl_DataBlock& block, const std::string& key, u32 otherwise)
{
    bool found = false;
    u32 colour = 0;
    const auto read = [&](const char* part, i32 shift) {
        const std::string name = key + part;
        found = found || block.GetAttributeType(name.c_str()) == ldl_Type::Int;
        // The cast keeps only the low 8 bits, so a part cannot spill into its neighbour: red 255,
        // green 128 and blue 0 give 0x000080FF, and a red of 300 counts as 44.
        colour |= static_cast<u32>(static_cast<u8>(block.GetInt(name.c_str()))) << shift;
    };
    read("red", 0);
    read("green", 8);
    read("blue", 16);
    return found ? colour : otherwise;
}

// Gives the display back to the player, then leaves without taking anything apart.
[[noreturn]] static void EndProgram()
{
    // The hook has to run first, while the platform is still installed.
    if (g_BeforeEnd != nullptr)
        g_BeforeEnd();
    plat::Install(nullptr);
    std::_Exit(EXIT_FAILURE);
}

void ldl_Error(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    const std::string text = FormatTextV(format, arguments).substr(0, k_MostErrorText);
    va_end(arguments);

    if (plat::Current().GetWindows().Ask(0, plat::Alert::Warning, "Error", text, true) == plat::Answer::Cancel)
        EndProgram();
}
