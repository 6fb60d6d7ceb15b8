// Tags in a text that say how it looks from there on:
//
//   <B:1> <I:1> <U:1> <S:1>   bold, italic, underlined (that many pixels thick), with a shadow; 0 ends it
//   <C:255,0,0> <H:0,0,0>     colours of the text and of its shadow: red, green, blue
//   <T:arial.ttf> <P:16>      typeface and points
//   </B> and so on            puts back what is usual there
//
// The text may come from other players.
#pragma once

#include "media/text/text_base.h"

#include <optional>

struct TextTag
{
    char letter = '\0'; // in capitals; none: nothing that anybody could know
    bool isEnd = false;
    std::string_view value; // behind the colon
};

// Takes the tag with which the text begins. One that is never closed takes the rest of the text along.
std::optional<TextTag> TakeTextTag(std::string_view* text);

// False: the tag is none of the above. A value that makes no sense changes nothing.
bool ApplyTextTag(const TextTag& tag, const ozu_TextBase::Style& usual, ozu_TextBase::Style* style);
