#pragma once
// Breaks text into lines, and positions its glyphs. The text is shaped once, and can then be arranged for any size and
// width:
//
//     TextLayout layout(font, RichText::Parse("Buy <b>now</b>"));
//     layout.Arrange({.size = 32, .width = 200, .align = 0.5f});
//     layout.Size(); layout.Marks(); layout.LinkAt(point);
//
// Lines break where the rules of the text's script allow it, and its words are placed in their reading direction
// (`Unicode.h`). The lines of a centred paragraph are similarly long.
#include "engine/text/Font.h"
#include "engine/text/RichText.h"

namespace Qz::Engine {

struct TextShape {
    float size = 32;
    float width = 1e9f; // maximum width of a line; only words that can't be broken exceed it
    float align = 0;    // alignment of shorter lines: 0 left, 1 right
    float lineSpacing = 1;
    float fixedSizes = 1; // factor for absolute sizes in the markup
};

class TextLayout {
public:
    TextLayout() = default;
    TextLayout(Font& font, RichText text);

    void Arrange(const TextShape& shape);
    // Arranges the text at the largest size that fits into the box, from `min` to the shape's size.
    void Fit(TextShape shape, float min, Vec2 box, bool wraps);
    void Cut(Vec2 box); // removes everything to the right of the box, or below it

    // A letter, emoji, sprite or underline to draw. Positions are relative to the upper left corner of the text, with y
    // pointing up.
    struct Mark {
        enum Kind : uint8_t { Letter, Emoji, Sprite, Underline } kind;
        Rect area;
        Atlas::Key key; // only for letters and emojis
        float size;     // text size of the span
        float baseline; // y coordinate of the line's baseline
        int32_t span;
    };
    const std::vector<Mark>& Marks() const noexcept { return _marks; }
    const std::vector<TextSpan>& Spans() const noexcept { return _text.spans; }
    Vec2 Size() const noexcept { return _size; } // size of the arranged text
    int32_t LineCount() const noexcept { return _lines; }
    const std::string* LinkAt(Vec2 point) const; // returns the link's id, or null
    // Returns the caret's x coordinate in a single line of plain text. The caret is next to the previous letter, on the
    // side where the next one will appear.
    float CaretAt(Font& font, size_t bytesBefore, float size) const;

private:
    // A piece of text that can't be broken. Lines can only break before a piece.
    struct Piece {
        ShapedText shaped;
        int32_t span = 0;
        uint8_t level = 0; // see Reading::levels
        bool mayBreakBefore = false, breaksWord = false, isSpace = false, isLineBreak = false;
        size_t start = 0; // index in the span's text
        float left = 0;   // x coordinate in the line, once the text is arranged
    };
    struct Link {
        Rect area;
        int32_t link;
    };
    float SizeOf(const Piece& piece, const TextShape& shape) const;
    size_t FindLineEnd(size_t from, const TextShape& shape) const;
    float FindBalancedWidth(size_t from, TextShape shape) const;
    float PlaceLine(size_t from, size_t to, const TextShape& shape); // returns the line's width

    RichText _text;
    std::vector<Piece> _pieces;
    float _ascent = 0, _descent = 0;
    bool _startsOnRight = false; // whether lines are read from right to left

    std::vector<Mark> _marks;
    std::vector<Link> _links;
    Vec2 _size;
    int32_t _lines = 0;
};

} // namespace Qz::Engine
