// What a person finds on the screen: controls by their layout names, and the rows and texts in them.
#pragma once

#include "platform/platform.h"

#include <span>
#include <string>

class ozu_ListBox;
class ozu_Region;

// A layout name, alone or followed by what lies in there: "row" and a number from 1 on, or a text that it shows.
using Target = std::span<const std::string>;
std::string Describe(Target target);

std::string GetName(const ozu_Region& region); // empty: it has none, or it is not the one that is found by it
bool IsInLayout(const std::string& name);
bool IsOnScreen(const ozu_Region* region); // null: no
plat::Point GetMiddle(const ozu_Region& region);

// Also what is hidden, such as a row that has scrolled away. Null: there is nothing like it now.
ozu_Region* FindTarget(Target target);

ozu_ListBox* GetListBox(ozu_Region* region); // its own, or that of a drop-down. Null: it has none
plat::i32 GetRowOf(const ozu_ListBox& list, const ozu_Region& region); // the one that holds the region, or is it
plat::i32 CountRows(ozu_Region* region);                               // -1: it is no list
std::string GetShownText(ozu_Region* region);                          // a drop-down shows one of its rows
