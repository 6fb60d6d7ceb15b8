// There is no application window.
#include "core/app/app.h"

void ozu_App::WindowProc(const plat::Message&) { }
