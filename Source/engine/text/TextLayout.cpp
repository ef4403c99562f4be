#include "engine/text/TextLayout.h"

#include "engine/text/Unicode.h"

namespace Qz::Engine {

static bool IsSpace(char c) { return c == ' ' || c == '\t' || c == '\r'; }

// Players may write very long words. A word with more than cLongestWord letters can be broken after every
// cLettersTogether letters if it doesn't fit on a line.
static constexpr int32_t cLongestWord = 16, cLettersTogether = 4;

// Also breaks long rows of signs such as ":) :) :)" at their spaces. Unicode doesn't let lines start with these signs.
// Returns which breaks are inside a word.
static std::vector<bool> BreakLongWords(std::string_view text, std::vector<bool>& mayBreak) {
    std::vector<bool> breaksWord(text.size());
    for (size_t start = 0, end = 0; start < text.size(); start = end) {
        while (++end < text.size() && !mayBreak[end]) {
        }
        if (end - start <= cLongestWord) continue;
        int32_t letters = 0;
        for (size_t at = start; at < end; at = EndOfLetter(text, at)) {
            letters = IsSpace(text[at]) ? 0 : letters + 1;
            breaksWord[at] = letters > cLongestWord && letters % cLettersTogether == 1;
            if (letters == 1 || breaksWord[at]) mayBreak[at] = true;
        }
    }
    return breaksWord;
}

TextLayout::TextLayout(Font& font, RichText text)
    : _text(std::move(text)), _ascent(font.Ascent()), _descent(font.Descent()) {
    constexpr std::string_view cSprite = "©"; // like a sprite, it is read as the words around it, and stays with them
    std::string all;
    for (const TextSpan& span : _text.spans) all += span.sprite.empty() ? span.text : cSprite;
    Reading reading(all);
    const std::vector<bool> breaksWord = BreakLongWords(all, reading.mayBreak);
    _startsOnRight = reading.startsOnRight;
    const float space = font.Shape(" ").width;
    size_t at = 0;
    for (size_t i = 0; i < _text.spans.size(); ++i) {
        const TextSpan& span = _text.spans[i];
        const size_t spanStart = at, end = at + (span.sprite.empty() ? span.text.size() : cSprite.size());
        while (at < end) {
            const size_t start = at;
            while (++at < end && !reading.mayBreak[at] && reading.levels[at] == reading.levels[start] &&
                   IsSpace(all[at]) == IsSpace(all[start]) && all[at] != '\n') {
            }
            Piece& piece = _pieces.emplace_back(Piece{.span = static_cast<int32_t>(i),
                                                      .level = reading.levels[start],
                                                      .mayBreakBefore = reading.mayBreak[start] && !span.staysTogether,
                                                      .breaksWord = breaksWord[start],
                                                      .isSpace = IsSpace(all[start]),
                                                      .isLineBreak = all[start] == '\n',
                                                      .start = start - spanStart});
            if (piece.isSpace)
                piece.shaped.width = static_cast<float>(at - start) * space;
            else if (!span.sprite.empty())
                piece.shaped.width = _ascent + _descent;
            else if (!piece.isLineBreak)
                piece.shaped = font.Shape(std::string_view(all).substr(start, at - start), piece.level % 2 == 1);
        }
    }
}

float TextLayout::SizeOf(const Piece& piece, const TextShape& shape) const {
    const TextSpan& span = _text.spans[piece.span];
    return (span.fixedSize > 0 ? span.fixedSize * shape.fixedSizes : shape.size) * span.relativeSize;
}

// Returns the index after the last piece of the line.
size_t TextLayout::FindLineEnd(size_t from, const TextShape& shape) const {
    float width = 0;
    size_t lastBreak = from;
    for (size_t i = from; i < _pieces.size(); ++i) {
        const Piece& piece = _pieces[i];
        if (piece.isLineBreak) return i;
        if (piece.isSpace && width == 0) continue; // at the start of the line
        const bool isBetter = !piece.breaksWord || lastBreak == from || _pieces[lastBreak].breaksWord;
        if (width > 0 && piece.mayBreakBefore && isBetter) lastBreak = i;
        width += piece.shaped.width * SizeOf(piece, shape);
        if (!piece.isSpace && width > shape.width + 0.01f && lastBreak > from) return lastBreak;
    }
    return _pieces.size();
}

// Returns the smallest width at which the paragraph doesn't need more lines or broken words. Its lines are then
// similarly long, so that no word is alone on the last one.
float TextLayout::FindBalancedWidth(size_t from, TextShape shape) const {
    const auto countLines = [&](float width) {
        shape.width = width;
        int32_t lines = 0;
        size_t at = from;
        do {
            at = FindLineEnd(at, shape);
            lines += at < _pieces.size() && _pieces[at].breaksWord ? 2 : 1;
        } while (at < _pieces.size() && !_pieces[at].isLineBreak);
        return lines;
    };
    float low = shape.width / 2, high = shape.width;
    const int32_t lines = countLines(high);
    if (lines == 1) return high;
    for (int i = 0; i < 6; ++i) (countLines((low + high) / 2) > lines ? low : high) = (low + high) / 2;
    return high;
}

float TextLayout::PlaceLine(size_t from, size_t to, const TextShape& shape) {
    // Spaces at the start and end of a line take no room.
    size_t first = from, last = to;
    while (first < last && _pieces[first].isSpace) ++first;
    while (last > first && _pieces[last - 1].isSpace) --last;
    float height = 0;
    for (size_t i = first; i < last; ++i) height = std::max(height, SizeOf(_pieces[i], shape));
    if (height == 0) height = shape.size; // the line is empty
    const float spacing = _lines++ > 0 ? shape.lineSpacing - 1 : 0;
    const float baseline = -_size.y - (spacing * (_ascent + _descent) + _ascent) * height;
    _size.y = _descent * height - baseline;

    std::vector<uint8_t> levels;
    for (size_t i = first; i < last; ++i) levels.push_back(_pieces[i].level);
    float x = 0;
    for (const int32_t i : OrderFromLeft(levels)) {
        Piece& piece = _pieces[first + i];
        const TextSpan& span = _text.spans[piece.span];
        const float size = SizeOf(piece, shape), width = piece.shaped.width * size;
        piece.left = x;
        const Rect all{{x, baseline - _descent * size}, {width, (_ascent + _descent) * size}};
        if (!span.sprite.empty()) _marks.push_back({Mark::Sprite, all, {}, size, baseline, piece.span});
        for (const Glyph& glyph : piece.shaped.glyphs)
            _marks.push_back({glyph.isPicture ? Mark::Emoji : Mark::Letter,
                              {Vec2{x, baseline} + glyph.area.min * size, glyph.area.size * size},
                              glyph.key,
                              size,
                              baseline,
                              piece.span});
        if (span.isUnderlined)
            _marks.push_back({Mark::Underline,
                              {{x, baseline - 0.15f * size}, {width, 0.07f * size}},
                              {},
                              size,
                              baseline,
                              piece.span});
        if (span.link >= 0) _links.push_back({all, span.link});
        x += width;
    }
    for (size_t i = last; i < to; ++i) // the caret can be behind these spaces
        _pieces[i].left = _startsOnRight ? -_pieces[i].shaped.width * shape.size : x;
    return x;
}

void TextLayout::Arrange(const TextShape& shape) {
    _marks.clear();
    _links.clear();
    _size = {};
    _lines = 0;
    struct Line {
        size_t marks, links; // the indices at which the marks and links of the next line start
        float width;
    };
    std::vector<Line> lines;
    size_t end = _pieces.size();
    while (end > 0 && _pieces[end - 1].isSpace) --end;
    TextShape paragraph = shape;
    for (size_t from = 0; from < end;) {
        if (shape.align == 0.5f && (from == 0 || _pieces[from - 1].isLineBreak))
            paragraph.width = FindBalancedWidth(from, shape);
        const size_t to = FindLineEnd(from, paragraph);
        const float width = PlaceLine(from, to, shape);
        lines.push_back({_marks.size(), _links.size(), width});
        _size.x = std::max(_size.x, width);
        from = to < _pieces.size() && _pieces[to].isLineBreak ? to + 1 : to;
    }
    size_t mark = 0, link = 0;
    for (const Line& line : lines) {
        const float by = (_size.x - line.width) * shape.align;
        for (; mark < line.marks; ++mark) _marks[mark].area.min.x += by;
        for (; link < line.links; ++link) _links[link].area.min.x += by;
    }
}

void TextLayout::Fit(TextShape shape, float min, Vec2 box, bool wraps) {
    const float max = shape.size;
    const auto fits = [&](float size) {
        shape.size = size;
        shape.fixedSizes = size / max;
        shape.width = wraps ? box.x : 1e9f;
        Arrange(shape);
        return _size.x <= box.x + 0.01f && _size.y <= box.y + 0.01f;
    };
    if (fits(max) || min >= max) return;
    if (!wraps) { // without wrapping, width and height are proportional to the size
        const float part = std::min(box.x / std::max(_size.x, 1e-6f), box.y / std::max(_size.y, 1e-6f));
        fits(std::max(min, max * part));
        return;
    }
    float low = min, high = max;
    for (int i = 0; i < 7; ++i) (fits((low + high) / 2) ? low : high) = (low + high) / 2;
    fits(low);
}

void TextLayout::Cut(Vec2 box) {
    std::erase_if(_marks, [&](const Mark& mark) { return mark.area.Center().x > box.x || mark.baseline < -box.y; });
    _size = {std::min(_size.x, box.x), std::min(_size.y, box.y)};
}

const std::string* TextLayout::LinkAt(Vec2 point) const {
    for (const Link& link : _links)
        if (link.area.Contains(point)) return &_text.links[link.link];
    return nullptr;
}

float TextLayout::CaretAt(Font& font, size_t bytesBefore, float size) const {
    if (_pieces.empty()) return 0;
    const Piece* last = &_pieces[0];
    for (const Piece& piece : _pieces)
        if (piece.start < bytesBefore) last = &piece;
    const bool isFromRight = last->level % 2 == 1;
    const std::string_view before = std::string_view(_text.spans[0].text).substr(0, bytesBefore);
    const float part = font.Shape(before.substr(std::min(last->start, before.size())), isFromRight).width;
    return last->left + (isFromRight ? last->shaped.width - part : part) * size;
}

} // namespace Qz::Engine
