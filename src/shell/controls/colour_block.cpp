/*
 * Finds a layout block by its name and reads its "fontcolor" values as one colour.
 */
#include "shell/controls/colour_block.h"

#include "core/layout/layout.h"

std::optional<u32> ReadColourBlock(const std::string& name)
{
    const ldl_DataBlock* block = FindBlock(name.c_str());
    if (block == nullptr)
        return std::nullopt;
    return ReadColour(*block, "fontcolor");
}
