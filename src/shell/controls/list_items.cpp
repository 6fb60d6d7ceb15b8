/*
 * Hands a row's block to ozu_Control with neither callback nor action.
 */
#include "shell/controls/list_items.h"

ListItemBase::ListItemBase(i32* result, i32 id, const char* block)
    : ozu_Control(result, id, block, nullptr, nullptr)
{ }
