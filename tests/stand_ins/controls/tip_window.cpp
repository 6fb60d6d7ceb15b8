// A tip without its text.
#include "core/ui/control.h"
#include "core/ui/ui.h"
#include "core/ui/window.h"

ozu_Window* MakeTipWindow(i32* result, const char* block)
{
    return Make<ozu_Window>(result, ozu_UniqueId(), block, 0u, ozu_Window::k_TipLayer);
}
