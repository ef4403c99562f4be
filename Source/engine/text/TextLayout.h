#pragma once
// Breaks a text into lines and places its glyphs. Shaped once, it is laid out for any size and width:
//
//     TextLayout layout(font, RichText::Parse("Buy <b>now</b>"));
//     layout.Arrange({.size = 32, .width = 200, .align = 0.5f});
//     layout.Size(); layout.Marks(); layout.LinkAt(point);
//
// Lines break at spaces, and between the characters of scripts that don't use spaces. Right-to-left words, such as
// Hebrew ones, follow one another from the right, even within a line that begins on the left.
#include "engine/text/Font.h"
#include "engine/text/RichText.h"

namespace Qz::Engine {

// The direction in which text is read. Numbers are read from the left in every script. Signs are read in the direction
// of the text next to them.
enum class Reading : uint8_t { Sign, Number, FromLeft, FromRight };

struct TextShape {
    float size = 32;
    float width = 1e9f; // where lines break; only a word that is longer reaches beyond
    float align = 0;    // how lines are aligned among each other: 0 left, 1 right
    float lineSpacing = 1;
    float fixedSizes = 1; // a factor for sizes that are set in the text itself
};

class TextLayout {
public:
    TextLayout() = default;
    TextLayout(Font& font, RichText text);

    void Arrange(const TextShape& shape);
    // Arranges it with the largest size, from `min` to the shape's, at which it fits into the box.
    void Fit(TextShape shape, float min, Vec2 box, bool wraps);
    void Cut(Vec2 box); // leaves out what is to the right of the box, or below it

    // Something to draw. Positions are relative to the upper left corner of the text, with y going up.
    struct Mark {
        enum Kind : uint8_t { Letter, Sprite, Underline } kind;
        Rect area;
        Atlas::Key key; // only for letters
        float size;     // the size of the text that it is in
        float baseline; // the y coordinate on which its line stands
        int32_t span;
    };
    const std::vector<Mark>& Marks() const noexcept { return _marks; }
    const std::vector<TextSpan>& Spans() const noexcept { return _text.spans; }
    Vec2 Size() const noexcept { return _size; } // what it takes up
    int32_t LineCount() const noexcept { return _lines; }
    const std::string* LinkAt(Vec2 point) const; // its id; null if there is none
    // Where the caret stands in a plain line: beside the letter before it, on the side where the next one will appear.
    float CaretAt(Font& font, size_t bytesBefore, float size) const;

private:
    // A piece that is never broken. Lines may only break before it.
    struct Piece {
        ShapedText shaped;
        int32_t span = 0;
        float spaceBefore = 0; // left out where a line starts
        bool mayBreakBefore = false;
        bool isLineBreak = false;
        Reading reading = Reading::Sign;
        size_t start = 0; // in its span's text
        float left = 0;   // in its line, once it is placed
    };
    struct Link {
        Rect area;
        int32_t link;
    };
    void Split(Font& font, const TextSpan& span, int32_t index);
    float SizeOf(const Piece& piece, const TextShape& shape) const;
    size_t FindLineEnd(size_t from, const TextShape& shape) const;
    size_t FindRunEnd(size_t from, size_t lineEnd) const;
    float PlaceLine(size_t from, size_t to, const TextShape& shape); // returns its width

    RichText _text;
    std::vector<Piece> _pieces;
    float _ascent = 0, _descent = 0, _space = 0, _pending = 0;

    std::vector<Mark> _marks;
    std::vector<Link> _links;
    Vec2 _size;
    int32_t _lines = 0;
};

} // namespace Qz::Engine
