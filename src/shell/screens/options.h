// Sound and picture: two windows that open from the escape window. What the player accepts goes into the launch record
// and into the options file.
#pragma once

#include "shell/screens/actions.h"

// ---- sound
void Action_escape_sound(ShellApp& app);
void Action_escape_sound_volume(ShellApp& app, const Use& use);       // its partner shows the number
void Action_escape_sound_shell_volume(ShellApp& app, const Use& use); // is heard at once
void Action_escape_sound_accept(ShellApp& app);
void Action_escape_sound_cancel(ShellApp& app);

// ---- picture
void Action_escape_graphics(ShellApp& app);
void Action_escape_graphics_run_profiler(ShellApp& app, const Use& use); // another video card
void Action_escape_graphics_accept(ShellApp& app);

void FillProfilerList(ShellApp& app);                // the video cards
void FillDisplayModes(ShellApp& app, i32 device);    // what one of them offers; the game needs no more
void ShowGraphicsOptions(ShellApp& app, i32 window); // as they were accepted
void ShowSoundOptions(ShellApp& app, i32 window);
