#pragma once
// Parses text with markup into spans, each of which has a single style:
//
//     "You won <color=#ffd34d><b>500</b></color> <sprite=chips><br><link=help>Why?</link>"
//
// The tags are <color=#rrggbb> or <color=name>, <size=50%> or <size=20>, <sprite=name>, <link=id>, <b>, <i>, <u>,
// <nobr> and <br>. A tag applies up to its closing tag, or to the end of the text. Anything else is displayed
// literally.
#include "engine/math/Vectors.h"

namespace Qz::Engine {

// A piece of text in a single style, or a sprite.
struct TextSpan {
    std::string text; // with line breaks as \n; empty for a sprite
    std::string sprite;
    std::optional<Color> color;
    float relativeSize = 1, fixedSize = 0; // factor for the text size, and an absolute size to replace it; 0 for none
    bool isBold = false, isItalic = false, isUnderlined = false, staysTogether = false;
    int32_t link = -1; // index in RichText::links; -1 for none
};

struct RichText {
    std::vector<TextSpan> spans;
    std::vector<std::string> links; // the ids of the links

    static RichText Parse(std::string_view text);
    // Escapes untrusted text for use in markup: its tags are displayed literally, and line breaks become spaces.
    static std::string Escape(std::string_view text);
};

} // namespace Qz::Engine
