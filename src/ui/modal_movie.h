// A film that takes the program over: its own loop reads messages and mouse.
#pragma once

#include "core/base/types.h"

class ozu_DirectMovie;

extern ozu_DirectMovie* g_pModalMovie; // the film that has taken the program over

// Returns when the film has ended or the player has had enough. It is one that was opened with k_Modal.
i32 PlayModalMovie(ozu_DirectMovie& movie);
