// Damaged data from outside must never do more to a reader than make it refuse. One line in a test covers a format:
//
//     TEST(Damaged, PilotFile) { ReadDamaged(k_Pilot, [](auto bytes) { PilotStats().Read(bytes); }); }
//
// The sanitizers see what goes wrong.
#pragma once

#include "platform/platform.h"

// Reads the sample whole, then cut at every length and with every byte changed in a few ways. Of a sample above 2 KB,
// some hundred mutations that are the same every time.
void ReadDamaged(std::span<const plat::u8> sample, const std::function<void(std::span<const plat::u8>)>& read);
void ReadDamaged(std::string_view sample, const std::function<void(std::span<const plat::u8>)>& read);
