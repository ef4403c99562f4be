#include <cmath>
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

#define QZ_COMPONENT(TYPE, BASE, ...)                                                                                  \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)                                                                          \
    }
QZ_COMPONENT(Canvas, Component, _height, _isInWorld, _distance)
QZ_COMPONENT(CanvasGroup, Component, Alpha, Interactable)
QZ_COMPONENT(Image, Graphic, _bottom, _edge, _radius, _border, _softness, _picture)
QZ_COMPONENT(Label, Graphic, _text, _size, _outline, _align, _edge, _bottom)
QZ_COMPONENT(Mask, Component, _radius)
QZ_COMPONENT(Grid, Component, _columns, _rows, _spacing)
QZ_COMPONENT(Button, Component, Interactable)
void Graphic::Describe(DescriptionOf<Graphic>& type) {
    type.Base<Component>();
    type.Field("_color", &Graphic::_color);
    type.Field("_takesTaps", &Graphic::_takesTaps);
}

void Image::Draw(Painter& painter) {
    const SceneObject& o = Owner();
    Quad quad{.area = o.Area,
              .radius = _radius,
              .border = _border,
              .softness = _softness,
              .top = _color,
              .bottom = _bottom.a > 0 ? _bottom : _color,
              .edge = _border > 0 ? _edge : _color,
              .alpha = painter.alpha};
    if (_picture.size() != 5) return painter.batch.Add(o.ToClip, quad);
    quad.kind = Quad::Picture; // nine pieces: only those in the middle grow
    const float corner = _picture[4], unit = 1.0f / Batch::cAtlas;
    const float xs[] = {0, corner, o.Area.size.x - corner, o.Area.size.x},
                ys[] = {0, corner, o.Area.size.y - corner, o.Area.size.y};
    const float us[] = {0, corner, _picture[2] - corner, _picture[2]},
                vs[] = {0, corner, _picture[3] - corner, _picture[3]};
    for (int i = 0; i < 9; ++i) {
        const int x = i % 3, y = i / 3;
        quad.area = {o.Area.min + Vec2{xs[x], ys[y]}, {xs[x + 1] - xs[x], ys[y + 1] - ys[y]}};
        quad.source = {{(_picture[0] + us[x]) * unit, (_picture[1] + _picture[3] - vs[y]) * unit},
                       {(us[x + 1] - us[x]) * unit, (vs[y] - vs[y + 1]) * unit}};
        painter.batch.Add(o.ToClip, quad);
    }
}

void Label::Draw(Painter& painter) {
    if (!_run) _run = painter.font.Shape(_text, _size);
    const Rect& area = Owner().Area;
    const Vec2 start{area.min.x + (area.size.x - _run->width) * _align,
                     area.Center().y - (_run->ascent - _run->descent) / 2};
    for (const bool isOutline : {true, false}) { // an outline never lies over the letter before
        if (isOutline && _outline == 0) continue;
        for (const TextRun::Glyph& glyph : _run->glyphs)
            painter.batch.Add(Owner().ToClip, {.area = {glyph.area.min + start, glyph.area.size},
                                               .border = isOutline ? _outline : 0,
                                               .top = isOutline ? _edge : _color,
                                               .bottom = isOutline       ? _edge
                                                         : _bottom.a > 0 ? _bottom
                                                                         : _color,
                                               .edge = _edge,
                                               .alpha = painter.alpha,
                                               .kind = Quad::Glyph,
                                               .source = glyph.source,
                                               .glyphSpread = _run->spread});
    }
}

void Grid::Arrange() {
    const Vec2 cell{1.0f / static_cast<float>(_columns), 1.0f / static_cast<float>(_rows)};
    int32_t i = 0;
    for (const auto& child : Owner().Children()) {
        if (!child->IsActive()) continue;
        Placement& place = child->Place;
        place.anchorMin = Vec2{static_cast<float>(i % _columns), static_cast<float>(_rows - 1 - i / _columns)} * cell;
        place.anchorMax = place.anchorMin + cell;
        place.position = {0, 0};
        place.size = {-_spacing, -_spacing};
        ++i;
    }
}

namespace {

void LayOut(SceneObject& object, const Rect& parent, const Matrix& toClip) {
    const Placement& p = object.Place;
    const Vec2 from = parent.min + p.anchorMin * parent.size, span = (p.anchorMax - p.anchorMin) * parent.size;
    const Vec2 size = span + p.size, at = from + span * p.pivot + p.position;
    object.Area = {p.pivot * size * -1, size};
    object.ToClip = toClip * Matrix::Moved({at.x, at.y, p.depth});
    if (p.turn.x != 0 || p.turn.y != 0 || p.turn.z != 0) object.ToClip = object.ToClip * Matrix::Turned(p.turn);
    if (p.scale != Vec2{1, 1}) object.ToClip = object.ToClip * Matrix::Scaled(p.scale);
}

void Draw(SceneObject& object, Painter& painter) {
    const float alpha = painter.alpha;
    bool isMasked = false;
    for (const auto& component : object.Components()) {
        if (!component->IsActive()) continue;
        if (auto* group = component.As<CanvasGroup>().Get()) painter.alpha *= group->Alpha;
        if (auto* graphic = component.As<Graphic>().Get()) graphic->Draw(painter);
        if (auto* grid = component.As<Grid>().Get()) grid->Arrange();
        if (auto* mask = component.As<Mask>().Get()) {
            const auto pixel = [&](Vec2 corner) {
                const Vec4 clip = object.ToClip.Place(corner);
                return Vec2{clip.x / clip.w + 1, clip.y / clip.w + 1} * 0.5f * painter.screen;
            };
            const Vec2 low = pixel(object.Area.min), high = pixel(object.Area.min + object.Area.size);
            painter.batch.PushMask({low, high - low}, mask->_radius * (high.y - low.y) / object.Area.size.y);
            isMasked = true;
        }
    }
    for (const auto& child : object.Children())
        if (child->IsActive() && painter.alpha > 0) {
            LayOut(*child, object.Area, object.ToClip);
            Draw(*child, painter);
        }
    if (isMasked) painter.batch.PopMask();
    painter.alpha = alpha;
}

} // namespace

void DrawCanvases(SceneObject& root, Painter& painter) {
    for (const auto& child : root.Children()) {
        const Canvas* canvas = child->IsActive() ? child->Get<Canvas>() : nullptr;
        if (!canvas) continue;
        const float aspect = painter.screen.x / painter.screen.y, height = canvas->_height;
        const Rect area{{-height * aspect / 2, -height / 2}, {height * aspect, height}};
        const float angle = 2 * std::atan(height / 2 / canvas->_distance) * 57.2957795f;
        LayOut(*child, area,
               canvas->_isInWorld ? Matrix::Perspective(angle, aspect, 1, 10 * canvas->_distance) *
                                        Matrix::Moved({0, 0, -canvas->_distance})
                                  : Matrix::Scaled({2 / area.size.x, 2 / area.size.y}));
        Draw(*child, painter);
    }
}

} // namespace Qz::Engine
