// The game's own text formats, as sample/rules holds them and as the recipes make them.
#pragma once

#include "core/base/types.h"
#include "packer/game_folder.h"
#include "packer/recipes.h"

#include <span>
#include <string>
#include <vector>

// Lines that begin with '#' are comments and come back empty. Warns of braces in texts: the shell ends a text there.
std::string ReadRulesText(const std::filesystem::path& file);

// The first line with this text; the whole file without one.
Place FindLine(const std::filesystem::path& file, const std::string& text);

// For a value between quotes. Warns of what would end it too early, and of one that the shell would cut.
std::string Quote(const Place& place, const std::string& text, std::size_t most = 1023);

// The same for the name of a picture or sound. Warns when it is not among those of the game, if any were packed.
std::string QuoteMedia(const Place& place, const std::string& name, const GameFolder& game);

// All that "text" lines say, as one text.
void AppendText(const Recipe& recipe, std::string* text);

std::string ToText(std::span<const u8> bytes);
