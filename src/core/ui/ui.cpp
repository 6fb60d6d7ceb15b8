/*
 * Defines the global pointer to the UI root, initially null.
 */
#include "core/ui/ui.h"

ozu_UI* g_pUI = nullptr;
