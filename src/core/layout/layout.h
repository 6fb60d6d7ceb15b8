// The program's layout. Whoever is built from a block asks here for it.
#pragma once

#include "core/layout/parser.h"

extern ldl_Parser* g_ldl; // belongs to the registry (ui/registry.h), which the UI root makes

// Null without a name, a database or such a block.
ldl_DataBlock* FindBlock(const char* fullName);
bool LdlBlockExists(const char* fullName);

std::string ReadLdlText(const char* fullName); // the block's "text"; empty where there is none

// 0x00BBGGRR from the three attributes KEYred, KEYgreen and KEYblue; otherwise when the block has none of them.
u32 ReadColour(const ldl_DataBlock& block, const std::string& key, u32 otherwise = 0);

// Every fault in a layout goes to the player as a message box. Returns after OK; Cancel ends the program.
void ldl_Error(const char* format, ...) __attribute__((format(printf, 1, 2)));
extern void (*g_BeforeEnd)(); // runs then: the display goes away under whoever draws
