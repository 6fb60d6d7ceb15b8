// The sample game that the build has packed, for tests that play it.
#pragma once

#include "support/temp_folder.h"

std::filesystem::path GetBuildFolder(); // where the test program lies, with the game and the pictures of tests

void CopySampleGame(const TempFolder& folder);
