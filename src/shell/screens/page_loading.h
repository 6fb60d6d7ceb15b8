// What pages stand on is loaded by the first one that needs it, behind the loading screen, together with their windows.
#pragma once

#include "core/base/types.h"

#include <span>

class ShellApp;

void LoadCharacterPages(ShellApp& app); // pilots, campaign, training
void LoadMissionPages(ShellApp& app);   // past battles

// Puts together those that are not there yet. They stay hidden.
void PrebuildWindows(ShellApp& app, std::span<const i32> windows);
