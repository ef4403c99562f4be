#include "engine/text/TextLayout.h"

#include "runtime/text/Utf.h"

#include <hb.h>

namespace Qz::Engine {

// Thai vowels that are written before a consonant, but spoken after it.
static bool IsLeadingVowel(char32_t c) { return c >= 0x0E40 && c < 0x0E45; }

// Returns whether a line can start with the character even if there is no space before it. This applies to emojis, and
// to East Asian and Thai characters, except for closing punctuation.
static bool CanStartLine(char32_t c) {
    static constexpr std::u32string_view cClosing = U"、。，．！？：；）」』】〕》〉ー";
    return ((c >= 0x0E00 && c < 0x0E30) || IsLeadingVowel(c) || (c >= 0x2E80 && c < 0xD7B0) ||
            (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x2600 && c < 0x27C0) ||
            (c >= 0x2B00 && c < 0x2C00) || c >= 0x1F000) &&
           cClosing.find(c) == cClosing.npos;
}

// Players may write very long words. A word with more than cLongestWord letters can be broken after every
// cLettersTogether letters.
static constexpr int32_t cLongestWord = 16, cLettersTogether = 4;

// Returns whether the character combines with the previous one, as accents, vowel signs and emoji modifiers do.
static bool BelongsToPrevious(char32_t c) {
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK || c == 0x200D || (c >= 0x1F3FB && c < 0x1F400) ||
           (c >= 0xE0020 && c < 0xE0080); // the letters that turn a black flag into England's
}
static bool JoinsNext(char32_t c) {
    return c == 0x200D ||
           hb_unicode_combining_class(hb_unicode_funcs_get_default(), c) == HB_UNICODE_COMBINING_CLASS_VIRAMA;
}

static bool IsHalfOfFlag(char32_t c) { return c >= 0x1F1E6 && c < 0x1F200; }

size_t EndOfLetter(std::string_view text, size_t start) {
    char32_t previous = DecodeUtf8(text, start);
    for (size_t next = start; next < text.size(); start = next) {
        const char32_t c = DecodeUtf8(text, next);
        const bool isFlag = IsHalfOfFlag(previous) && IsHalfOfFlag(c);
        if (previous <= ' ' || c <= ' ' || !(isFlag || JoinsNext(previous) || BelongsToPrevious(c))) break;
        previous = isFlag ? 0 : c; // after a whole flag, the next letter starts
    }
    return start;
}

static ReadingDirection DirectionOf(char32_t c) {
    using enum ReadingDirection;
    hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    if (hb_unicode_general_category(unicode, c) == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER) return Number;
    // Hebrew, Arabic and related scripts, with their punctuation.
    if ((c >= 0x0590 && c < 0x0900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)) return FromRight;
    const hb_script_t script = hb_unicode_script(unicode, c);
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN ? Sign : FromLeft;
}

TextLayout::TextLayout(Font& font, RichText text)
    : _text(std::move(text)), _ascent(font.Ascent()), _descent(font.Descent()), _space(font.Shape(" ").width) {
    SplitAll(font);
    using enum ReadingDirection;
    const auto count = [&](ReadingDirection reading) { return std::ranges::count(_pieces, reading, &Piece::reading); };
    const auto first = std::ranges::find_if(_pieces, [](const Piece& piece) { return piece.reading >= FromLeft; });
    _startsOnRight = first != _pieces.end() && first->reading == FromRight && count(FromRight) >= count(FromLeft);
    if (_startsOnRight) SplitAll(font);
}

void TextLayout::SplitAll(Font& font) {
    _pieces.clear();
    _pendingSpace = 0;
    for (size_t i = 0; i < _text.spans.size(); ++i) Split(font, _text.spans[i], static_cast<int32_t>(i));
}

bool TextLayout::IsFromRight(ReadingDirection reading) const {
    return reading == ReadingDirection::FromRight || (reading == ReadingDirection::Sign && _startsOnRight);
}

void TextLayout::Split(Font& font, const TextSpan& span, int32_t index) {
    const auto add = [&](Piece piece) {
        piece.span = index;
        piece.spaceBefore = std::exchange(_pendingSpace, 0);
        piece.mayBreakBefore |= piece.spaceBefore > 0 && !span.staysTogether;
        _pieces.push_back(std::move(piece));
    };
    if (!span.sprite.empty()) return add({.shaped = {.width = _ascent + _descent}});

    size_t wordStart = 0;
    int32_t letters = 0; // number of letters in the current word
    char32_t previous = 0;
    bool mayBreak = false;
    auto reading = ReadingDirection::Sign; // reading direction of the current piece
    const auto addPart = [&](size_t start, size_t end, ReadingDirection direction) {
        if (end > start)
            add({.shaped = font.Shape(std::string_view(span.text).substr(start, end - start), IsFromRight(direction)),
                 .mayBreakBefore = std::exchange(mayBreak, false),
                 .reading = direction,
                 .start = start});
    };
    const auto isSign = [&](size_t i) {
        return std::string_view("!?.,;:()\"'").find(span.text[i]) != std::string::npos;
    };
    const auto endWord = [&](size_t end) {
        size_t from = wordStart, to = end;
        if (_startsOnRight && reading != ReadingDirection::FromRight) { // the sign of "12!" is on the left there
            while (to > from && isSign(to - 1)) --to;
            while (from < to && isSign(from)) ++from;
        }
        addPart(wordStart, from, ReadingDirection::Sign);
        addPart(from, to, reading);
        addPart(to, end, ReadingDirection::Sign);
        mayBreak = false;
        reading = ReadingDirection::Sign;
    };
    for (size_t at = 0; at < span.text.size();) {
        const size_t start = at;
        const char32_t c = DecodeUtf8(span.text, at);
        at = EndOfLetter(span.text, start);
        const bool mayStartLine = !IsLeadingVowel(std::exchange(previous, c)) && CanStartLine(c);
        letters = mayStartLine ? 1 : letters + 1;
        const bool isTooLong = letters > cLongestWord && letters % cLettersTogether == 1;
        const ReadingDirection direction = DirectionOf(c);
        const bool changesDirection =
            direction != ReadingDirection::Sign && reading != ReadingDirection::Sign &&
            (direction == ReadingDirection::FromRight) != (reading == ReadingDirection::FromRight);
        if (c == ' ' || c == '\n' || c == '\t' || c == '\r') {
            endWord(start);
            wordStart = at;
            letters = 0;
            if (c == '\n') add({.isLineBreak = true});
            if (c == ' ' || c == '\t') _pendingSpace += _space;
        } else if (!span.staysTogether && (mayStartLine || isTooLong)) {
            endWord(start);
            wordStart = start;
            mayBreak = true;
        } else if (changesDirection) {
            endWord(start);
            wordStart = start;
        }
        reading = std::max(reading, direction);
    }
    endWord(span.text.size());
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
        if (i > from && piece.mayBreakBefore) lastBreak = i;
        width += ((i > from ? piece.spaceBefore : 0) + piece.shaped.width) * SizeOf(piece, shape);
        if (width > shape.width + 0.01f && lastBreak > from) return lastBreak;
    }
    return _pieces.size();
}

// Returns the index after the run that starts at `from`. Right-to-left pieces form one run, together with the signs and
// numbers that are between them or touch them without a space. Every other piece is a run of its own.
size_t TextLayout::FindRunEnd(size_t from, size_t lineEnd) const {
    using enum ReadingDirection;
    size_t end = from;
    while (_pieces[end].reading < FromLeft && end + 1 < lineEnd && _pieces[end + 1].spaceBefore == 0) ++end;
    if (_pieces[end].reading != FromRight) return from + 1;
    for (size_t i = end; i < lineEnd && _pieces[i].reading != FromLeft; ++i)
        if (_pieces[i].reading == FromRight || (i == end && _pieces[i].spaceBefore == 0)) end = i + 1;
    return end;
}

// Returns the index of the first piece of the run that ends before `end`, in a line that starts on the right.
// Left-to-right pieces form one run, together with the signs and numbers between them, and numbers after them. Every
// other piece is a run of its own.
size_t TextLayout::FindRunStart(size_t lineStart, size_t end) const {
    using enum ReadingDirection;
    size_t start = end - 1;
    if (_pieces[start].reading == Sign) return start;
    for (size_t i = end; i > lineStart && _pieces[i - 1].reading != FromRight; --i)
        if (_pieces[i - 1].reading == FromLeft) start = i - 1;
    return start;
}

float TextLayout::PlaceLine(size_t from, size_t to, const TextShape& shape) {
    float height = 0;
    for (size_t i = from; i < to; ++i) height = std::max(height, SizeOf(_pieces[i], shape));
    if (height == 0) height = shape.size; // the line is empty
    const float spacing = _lines++ > 0 ? shape.lineSpacing - 1 : 0;
    const float baseline = -_size.y - (spacing * (_ascent + _descent) + _ascent) * height;
    _size.y = _descent * height - baseline;

    float x = 0;
    int32_t previousSpan = -1; // -1 at the start of the line
    const auto place = [&](Piece& piece, const Piece& spaceOwner) {
        const TextSpan& span = _text.spans[piece.span];
        const float size = SizeOf(piece, shape), space = previousSpan < 0 ? 0 : spaceOwner.spaceBefore * size;
        const float width = piece.shaped.width * size;
        piece.left = x + space;
        const Rect all{{x + space, baseline - _descent * size}, {width, (_ascent + _descent) * size}};
        if (!span.sprite.empty()) _marks.push_back({Mark::Sprite, all, {}, size, baseline, piece.span});
        for (const Glyph& glyph : piece.shaped.glyphs)
            _marks.push_back({glyph.isPicture ? Mark::Emoji : Mark::Letter,
                              {Vec2{x + space, baseline} + glyph.area.min * size, glyph.area.size * size},
                              glyph.key,
                              size,
                              baseline,
                              piece.span});
        // If the previous piece belongs to the same span, underlines and links also cover the space between them.
        const bool continuesSpan = std::exchange(previousSpan, piece.span) == piece.span;
        const float start = continuesSpan ? x : x + space;
        if (span.isUnderlined)
            _marks.push_back({Mark::Underline,
                              {{start, baseline - 0.15f * size}, {x + space + width - start, 0.07f * size}},
                              {},
                              size,
                              baseline,
                              piece.span});
        if (span.link >= 0)
            _links.push_back({{{start, all.min.y}, {x + space + width - start, all.size.y}}, span.link});
        x += space + width;
    };
    for (size_t end = to; _startsOnRight && end > from;) {
        const size_t run = FindRunStart(from, end);
        for (size_t i = run; i < end; ++i) place(_pieces[i], _pieces[i > run || end == to ? i : end]);
        end = run;
    }
    for (size_t run = from; !_startsOnRight && run < to;) {
        const size_t end = FindRunEnd(run, to);
        for (size_t i = end; i-- > run;) place(_pieces[i], _pieces[i + 1 < end ? i + 1 : run]);
        run = end;
    }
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
    for (size_t from = 0; from < _pieces.size();) {
        const size_t to = FindLineEnd(from, shape);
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

// Measures words and spaces separately, like the layout. Unlike the layout, includes the spaces at the end.
float TextLayout::CaretAt(Font& font, size_t bytesBefore, float size) const {
    if (_pieces.empty()) return static_cast<float>(bytesBefore) * _space * size;
    const Piece* last = &_pieces[0];
    for (const Piece& piece : _pieces)
        if (piece.start < bytesBefore) last = &piece;
    const std::string_view before = std::string_view(_text.spans[0].text).substr(0, bytesBefore);
    const std::string_view words = before.substr(0, before.find_last_not_of(' ') + 1);
    const float spaces = static_cast<float>(before.size() - words.size()) * _space;
    if (_startsOnRight && spaces > 0 && last == &_pieces.back()) return -spaces * size; // the next word appears there
    const bool isFromRight = IsFromRight(last->reading);
    const float word = font.Shape(words.substr(std::min(last->start, words.size())), isFromRight).width;
    const float width = (word + spaces) * size;
    return isFromRight ? last->left + last->shaped.width * size - width : last->left + width;
}

} // namespace Qz::Engine
