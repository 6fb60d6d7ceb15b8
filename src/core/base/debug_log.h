// Lines for developers. They go nowhere until somebody chooses a mode; ShellMain switches them off.
#pragma once

#include "core/base/types.h"

#include <span>

inline constexpr i32 k_DebugOff = 0;
inline constexpr i32 k_DebugScreen = 1; // a text screen in memory
inline constexpr i32 k_DebugOutput = 2; // standard error
inline constexpr i32 k_DebugBox = 3;    // a message box, once it has an owner
inline constexpr i32 k_DebugFile = 4;

i32 SetDebugMode(i32 mode); // 2 for a mode that does not exist
i32 GetDebugMode();

// At most 255 characters of it.
void DebugLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

plat::WindowId SetDebugOwner(plat::WindowId owner);
u32 SetDebugBoxStyle(u32 style); // k_BoxWithCancel and one icon
void SetDebugTitle(const char* format, ...) __attribute__((format(printf, 1, 2)));
void SetDebugLogFile(const char* name);

inline constexpr u32 k_BoxWithCancel = 0x01;
inline constexpr u32 k_BoxStop = 0x10;
inline constexpr u32 k_BoxWarning = 0x30;
inline constexpr u32 k_BoxNote = 0x40;

void DebugFileAppend(const char* text);

// The text screen: 25 rows of 80 cells, each a character and its attribute. New lines come in at the bottom.
inline constexpr u32 k_DebugColumns = 80;
inline constexpr u32 k_DebugRows = 25;
void MonoPrint(const char* text);
std::span<const u8> GetDebugScreen();
