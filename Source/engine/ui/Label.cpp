#include "engine/ui/Label.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "runtime/text/Strings.h"

namespace Qz::Engine {

QZ_RECORD(TextStyle, bottom, outline, edge, shadow, shadowOffset, shadowSoftness)
QZ_COMPONENT(Label, Graphic, _text, _font, _size, _leastSize, _wraps, _isPlain, _align, _verticalAlign, _lineSpacing,
             _style)

bool Label::UpdateText() {
    const Screen* screen = Screen::Find(Owner());
    if (!screen) return false;
    if (_source && _source->text == _text && _source->font == _font && _source->isPlain == _isPlain &&
        _source->wraps == _wraps)
        return true;
    _source = {_text, _font, _isPlain, _wraps};
    const Ref<Font> font = screen->Files.GetFont(_font);
    const std::string text = _isPlain && !_wraps ? Replace(_text, "\n", " ") : _text; // a single line without wrapping
    _layout = TextLayout(*font, _isPlain ? RichText{.spans = {{.text = text}}} : RichText::Parse(text));
    _constraints.reset();
    _measured = {};
    return true;
}

// Returns the sizes that are cached for layouts. Layouts need them in each frame, although they rarely change.
Label::Measured& Label::GetMeasured() {
    if (_measured.size != _size || _measured.lineSpacing != _lineSpacing)
        _measured = {.size = _size, .lineSpacing = _lineSpacing};
    return _measured;
}

Vec2 Label::PreferredSize() {
    if (!UpdateText()) return {};
    std::optional<Vec2>& unbroken = GetMeasured().unbroken;
    if (!unbroken) {
        _layout.Arrange({.size = _size, .lineSpacing = _lineSpacing});
        _constraints.reset();
        unbroken = _layout.Size();
    }
    return *unbroken;
}

float Label::PreferredHeight(float width) {
    if (!_wraps || !UpdateText()) return PreferredSize().y;
    Measured& measured = GetMeasured();
    if (measured.width != width) {
        _layout.Arrange({.size = _size, .width = width, .align = _align, .lineSpacing = _lineSpacing});
        _constraints.reset();
        measured.width = width;
        measured.height = _layout.Size().y;
    }
    return measured.height;
}

const TextLayout& Label::Layout() {
    const Constraints constraints{_size, _leastSize, _align, _lineSpacing, Owner().Area.size, _wraps};
    if (!UpdateText() || _constraints == constraints) return _layout;
    _constraints = constraints;
    const TextShape shape{
        .size = _size, .width = _wraps ? constraints.box.x : 1e9f, .align = _align, .lineSpacing = _lineSpacing};
    if (_leastSize > 0)
        _layout.Fit(shape, _leastSize, constraints.box, _wraps);
    else
        _layout.Arrange(shape);
    // Untrusted text may be far too long for its area, and would cover the objects around it.
    const Vec2 size = _layout.Size(), limit = constraints.box * 2;
    if (_isPlain && _leastSize > 0 && (size.x > limit.x || size.y > limit.y)) _layout.Cut(constraints.box);
    return _layout;
}

Vec2 Label::Corner() {
    const Rect& area = Owner().Area;
    const Vec2 free = area.size - Layout().Size();
    return {area.min.x + free.x * _align, area.min.y + area.size.y - free.y * (1 - _verticalAlign)};
}

const std::string* Label::LinkAt(Vec2 pixel) {
    const std::optional<Vec2> at = ScreenToLocal(Owner(), pixel);
    return at ? Layout().LinkAt(*at - Corner()) : nullptr;
}

// Draws all shadows first, then all outlines, then the letters, so that no shadow or outline covers another letter.
void Label::Draw(Painter& painter) {
    if (Layout().Marks().empty()) return;
    if (_style.shadow.a > 0)
        DrawMarks(painter, _style.shadowOffset, [&](const TextLayout::Mark&, Quad& quad) {
            quad.top = quad.bottom = quad.edge = Shade(_style.shadow);
            quad.border = _style.outline;
            quad.softness = _style.shadowSoftness;
        });
    if (_style.outline > 0)
        DrawMarks(painter, {}, [&](const TextLayout::Mark&, Quad& quad) {
            quad.top = quad.bottom = quad.edge = Shade(_style.edge);
            quad.border = _style.outline;
        });
    DrawMarks(painter, {}, [&](const TextLayout::Mark& mark, Quad& quad) {
        const TextSpan& span = _layout.Spans()[mark.span];
        const Color top = Shade(span.color.value_or(_color));
        const Color bottom = _style.bottom.a > 0 && !span.color ? Shade(_style.bottom) : top;
        // The gradient extends from the baseline to the top of capitals, so it is the same for all letters of a line.
        const auto shade = [&](float y) {
            return Mix(bottom, top, std::clamp((y - mark.baseline) / (0.72f * mark.size), 0.0f, 1.0f));
        };
        quad.bottom = shade(mark.area.min.y);
        quad.top = shade(mark.area.min.y + mark.area.size.y);
        quad.edge = top;
        if (span.isBold) quad.border = 0.03f * mark.size;
    });
    DrawPictures(painter);
}

void Label::DrawMarks(Painter& painter, Vec2 offset,
                      const std::function<void(const TextLayout::Mark&, Quad&)>& applyStyle) {
    const Vec2 corner = Corner() + offset;
    const Ref<Font> font = painter.screen.Files.GetFont(_font);
    for (const TextLayout::Mark& mark : _layout.Marks()) {
        if (mark.kind == TextLayout::Mark::Sprite || mark.kind == TextLayout::Mark::Emoji) continue;
        Quad quad{.area = {corner + mark.area.min, mark.area.size}, .alpha = painter.alpha};
        applyStyle(mark, quad);
        if (mark.kind == TextLayout::Mark::Underline) {
            quad.area = {quad.area.min - Vec2{quad.border, quad.border},
                         quad.area.size + Vec2{quad.border, quad.border} * 2};
            quad.border = 0;
            painter.batch->Add(Owner().ToClip, quad);
            continue;
        }
        quad.kind = Quad::Glyph;
        quad.source = font->PlaceOn(painter.batch->GetAtlas(), {{}, mark.key});
        quad.glyphSpread = Font::cSpread * mark.size;
        quad.border = std::min(quad.border, mark.size / 7); // a wider border would fill the whole quad
        if (!_layout.Spans()[mark.span].isItalic) {
            painter.batch->Add(Owner().ToClip, quad);
            continue;
        }
        constexpr float cSlant = 0.2f;
        const Matrix slanted{.y = {cSlant, 1, 0, 0}, .o = {-cSlant * (corner.y + mark.baseline), 0, 0, 1}};
        painter.batch->Add(Owner().ToClip * slanted, quad);
    }
}

// Draws sprites and emojis. Sprites are pictures in the folder text/. They are drawn in a square as high as the line.
void Label::DrawPictures(Painter& painter) {
    const Vec2 corner = Corner();
    const float pixels = PixelsPerUnit(Owner().ToClip, painter.screen.Size);
    const auto draw = [&](const Rect& area, const Atlas::Place& source) {
        painter.batch->Add(Owner().ToClip, {.area = {corner + area.min, area.size},
                                            .top = Tint,
                                            .bottom = Tint,
                                            .alpha = painter.alpha * _color.a,
                                            .kind = Quad::Picture,
                                            .source = source});
    };
    for (const TextLayout::Mark& mark : _layout.Marks()) {
        if (mark.kind == TextLayout::Mark::Emoji)
            draw(mark.area, painter.screen.Files.GetFont(_font)->PlaceOn(painter.batch->GetAtlas(), {{}, mark.key}));
        if (mark.kind != TextLayout::Mark::Sprite) continue;
        const Ref<Picture> picture = painter.screen.Files.TryPicture("text/" + _layout.Spans()[mark.span].sprite);
        if (!picture) continue;
        const float scale = std::min(mark.area.size.x / picture->Size().x, mark.area.size.y / picture->Size().y);
        const Vec2 size = picture->Size() * scale;
        draw({mark.area.Center() - size * 0.5f, size}, picture->PlaceOn(painter.batch->GetAtlas(), pixels * scale));
    }
}

} // namespace Qz::Engine
