/*
 * The base action ignores its event; a subclass supplies the effect.
 */
#include "ui/action.h"

void ozu_Action::Execute(ozu_Control*, i32, std::intptr_t) { }
