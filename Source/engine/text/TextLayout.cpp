#include "engine/text/TextLayout.h"

#include "runtime/text/Utf.h"

#include <hb.h>

namespace Qz::Engine {

// Thai vowels that stand before the letter after which they are spoken.
static bool IsWrittenFirst(char32_t c) { return c >= 0x0E40 && c < 0x0E45; }

// Chinese, Japanese and Thai have no spaces between words; their closing signs don't start a line.
static bool BreaksBefore(char32_t c) {
    static constexpr std::u32string_view cClosing = U"、。，．！？：；）」』】〕》〉ー";
    return ((c >= 0x0E00 && c < 0x0E30) || IsWrittenFirst(c) || (c >= 0x2E80 && c < 0xD7B0) ||
            (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0)) &&
           cClosing.find(c) == cClosing.npos;
}

// Players write endless words. A word with more than cLongestWord letters may be broken after every cLettersTogether.
static constexpr int32_t cLongestWord = 16, cLettersTogether = 4;

// Accents and vowel signs, and characters that combine several others into one picture or letter.
static bool BelongsToFormer(char32_t c) {
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK || c == 0x200D || (c >= 0x1F3FB && c < 0x1F400);
}
static bool JoinsTheNext(char32_t c) {
    return c == 0x200D || IsWrittenFirst(c) ||
           hb_unicode_combining_class(hb_unicode_funcs_get_default(), c) == HB_UNICODE_COMBINING_CLASS_VIRAMA;
}

static Reading ReadingOf(char32_t c) {
    using enum Reading;
    hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    if (hb_unicode_general_category(unicode, c) == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER) return Number;
    // Hebrew, Arabic and their neighbours, with their signs.
    if ((c >= 0x0590 && c < 0x0900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)) return FromRight;
    const hb_script_t script = hb_unicode_script(unicode, c);
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN ? Sign : FromLeft;
}

TextLayout::TextLayout(Font& font, RichText text)
    : _text(std::move(text)), _ascent(font.Ascent()), _descent(font.Descent()), _space(font.Shape(" ").width) {
    for (size_t i = 0; i < _text.spans.size(); ++i) Split(font, _text.spans[i], static_cast<int32_t>(i));
}

void TextLayout::Split(Font& font, const TextSpan& span, int32_t index) {
    const auto add = [&](Piece piece) {
        piece.span = index;
        piece.spaceBefore = std::exchange(_pending, 0);
        piece.mayBreakBefore |= piece.spaceBefore > 0 && !span.staysTogether;
        _pieces.push_back(std::move(piece));
    };
    if (!span.sprite.empty()) return add({.shaped = {.width = _ascent + _descent}});

    size_t wordStart = 0;
    int32_t letters = 0; // in the word so far
    char32_t former = 0;
    bool mayBreak = false;
    auto reading = Reading::Sign; // the direction in which the piece so far is read
    const auto endWord = [&](size_t end) {
        if (end > wordStart)
            add({.shaped = font.Shape(std::string_view(span.text).substr(wordStart, end - wordStart),
                                      reading == Reading::FromRight),
                 .mayBreakBefore = mayBreak,
                 .reading = reading,
                 .start = wordStart});
        mayBreak = false;
        reading = Reading::Sign;
    };
    for (size_t at = 0; at < span.text.size();) {
        const size_t start = at;
        const char32_t c = DecodeUtf8(span.text, at);
        const bool isJoined = JoinsTheNext(std::exchange(former, c));
        const bool isLetter = !isJoined && !BelongsToFormer(c);
        const bool mayStartLine = isLetter && BreaksBefore(c);
        if (isLetter) letters = mayStartLine ? 1 : letters + 1;
        const bool isTooLong = isLetter && letters > cLongestWord && letters % cLettersTogether == 1;
        const Reading own = isLetter ? ReadingOf(c) : reading;
        const bool isTurned = own != Reading::Sign && reading != Reading::Sign &&
                              (own == Reading::FromRight) != (reading == Reading::FromRight);
        if (c == ' ' || c == '\n' || c == '\t' || c == '\r') {
            endWord(start);
            wordStart = at;
            letters = 0;
            if (c == '\n') add({.isLineBreak = true});
            if (c == ' ' || c == '\t') _pending += _space;
        } else if (!span.staysTogether && (mayStartLine || isTooLong)) {
            endWord(start);
            wordStart = start;
            mayBreak = true;
        } else if (isTurned) {
            endWord(start);
            wordStart = start;
        }
        reading = std::max(reading, own);
    }
    endWord(span.text.size());
}

float TextLayout::SizeOf(const Piece& piece, const TextShape& shape) const {
    const TextSpan& span = _text.spans[piece.span];
    return (span.fixedSize > 0 ? span.fixedSize * shape.fixedSizes : shape.size) * span.relativeSize;
}

// The index after the last piece of the line.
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

// Returns the index after the run that starts at `from`. Right-to-left pieces form one run, with the signs and numbers
// between them, and the pieces that touch them without a space. Every other piece is a run of its own.
size_t TextLayout::FindRunEnd(size_t from, size_t lineEnd) const {
    using enum Reading;
    size_t end = from;
    while (_pieces[end].reading < FromLeft && end + 1 < lineEnd && _pieces[end + 1].spaceBefore == 0) ++end;
    if (_pieces[end].reading != FromRight) return from + 1;
    for (size_t i = end; i < lineEnd && _pieces[i].reading != FromLeft; ++i)
        if (_pieces[i].reading == FromRight || (i == end && _pieces[i].spaceBefore == 0)) end = i + 1;
    return end;
}

float TextLayout::PlaceLine(size_t from, size_t to, const TextShape& shape) {
    float height = 0;
    for (size_t i = from; i < to; ++i) height = std::max(height, SizeOf(_pieces[i], shape));
    if (height == 0) height = shape.size; // an empty line
    const float spacing = _lines++ > 0 ? shape.lineSpacing - 1 : 0;
    const float baseline = -_size.y - (spacing * (_ascent + _descent) + _ascent) * height;
    _size.y = _descent * height - baseline;

    float x = 0;
    int32_t formerSpan = -1; // none, where the line starts
    const auto place = [&](Piece& piece, const Piece& hasSpace) {
        const TextSpan& span = _text.spans[piece.span];
        const float size = SizeOf(piece, shape), space = formerSpan < 0 ? 0 : hasSpace.spaceBefore * size;
        const float width = piece.shaped.width * size;
        piece.left = x + space;
        const Rect all{{x + space, baseline - _descent * size}, {width, (_ascent + _descent) * size}};
        if (!span.sprite.empty()) _marks.push_back({Mark::Sprite, all, {}, size, baseline, piece.span});
        for (const Glyph& glyph : piece.shaped.glyphs)
            _marks.push_back({Mark::Letter,
                              {Vec2{x + space, baseline} + glyph.area.min * size, glyph.area.size * size},
                              glyph.key,
                              size,
                              baseline,
                              piece.span});
        // If the previous piece is of the same span, the underline covers the space between them, too.
        const bool goesOn = std::exchange(formerSpan, piece.span) == piece.span;
        const float start = goesOn ? x : x + space;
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
    for (size_t run = from; run < to;) {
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
        size_t marks, links; // the indexes at which those of the next line start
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
    if (!wraps) { // width and height are proportional to the size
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

// Words and spaces are measured by themselves, as in the layout. Unlike the layout, this counts the spaces at the end.
float TextLayout::CaretAt(Font& font, size_t bytesBefore, float size) const {
    if (_pieces.empty()) return static_cast<float>(bytesBefore) * _space * size;
    const Piece* last = &_pieces[0];
    for (const Piece& piece : _pieces)
        if (piece.start < bytesBefore) last = &piece;
    const std::string_view before = std::string_view(_text.spans[0].text).substr(0, bytesBefore);
    const std::string_view words = before.substr(0, before.find_last_not_of(' ') + 1);
    const bool isFromRight = last->reading == Reading::FromRight;
    const float word = font.Shape(words.substr(std::min(last->start, words.size())), isFromRight).width;
    const float width = (word + static_cast<float>(before.size() - words.size()) * _space) * size;
    return isFromRight ? last->left + last->shaped.width * size - width : last->left + width;
}

} // namespace Qz::Engine
