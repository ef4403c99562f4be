#pragma once
// Parses a text with marks into pieces, each of which has a single style:
//
//     "You won <color=#ffd34d><b>500</b></color> <sprite=chips><br><link=help>Why?</link>"
//
// <color=#rrggbb> or by name, <size=50%> or <size=20>, <sprite=name>, <link=id>, <b>, <i>, <u>, <nobr>, <br>. A mark
// applies up to its closing tag, or the end of the text. Anything else is shown as it is.
#include "engine/math/Vectors.h"

namespace Qz::Engine {

// A piece of text in a single style, or a sprite.
struct TextSpan {
    std::string text; // with line breaks as \n; empty for a sprite
    std::string sprite;
    std::optional<Color> color;
    float relativeSize = 1, fixedSize = 0; // a factor for the size of the text around it, or a size of its own
    bool isBold = false, isItalic = false, isUnderlined = false, staysTogether = false;
    int32_t link = -1; // an index in RichText::links
};

struct RichText {
    std::vector<TextSpan> spans;
    std::vector<std::string> links; // their ids

    static RichText Parse(std::string_view text);
    // Escapes what players wrote, for use in such a text: marks in it are shown as they are written, and line breaks
    // become spaces.
    static std::string Escape(std::string_view text);
};

} // namespace Qz::Engine
