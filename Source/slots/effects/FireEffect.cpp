#include "slots/effects/FireEffect.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "slots/effects/Chance.h"
#include "slots/game/SlotGame.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT(ScrolledPicture, Graphic, _picture, _bottom, _glow, _tiling, _offset)
QZ_ENUMERATION(FireEffect::Axis, X, Y)
QZ_COMPONENT(FireEffect, Component, TilingX, TilingY, ScrollSpeedMin, ScrollSpeedMax, ScrollAxis, TemperatureCoarse,
             TemperatureDetail, Opacity, Renderers)

// Splits an axis at the seams between copies of the picture. Calls `piece` for each part with its start and end on the
// axis, and then its start and end in the picture, all from 0 to 1.
static void ForEachPiece(float offset, float tiling, const auto& piece) {
    const float end = offset + tiling;
    for (float from = offset; from < end - 1e-4f;) {
        const float first = std::floor(from + 1e-4f), to = std::min(first + 1, end);
        piece((from - offset) / tiling, (to - offset) / tiling, std::max(0.0f, from - first), to - first);
        from = to;
    }
}

void ScrolledPicture::Draw(Painter& painter) {
    static constexpr float cMaxTiles = 100; // limit in each direction, whatever templates and scripts request
    const Ref<Picture> picture = _picture.empty() ? nullptr : painter.screen.Files.TryPicture(_picture);
    if (!picture || _tiling.x <= 0 || _tiling.y <= 0) return;
    const Vec2 tiling{std::min(_tiling.x, cMaxTiles), std::min(_tiling.y, cMaxTiles)};
    const Vec2 offset{_offset.x - std::floor(_offset.x), _offset.y - std::floor(_offset.y)};
    const Rect& area = Owner().Area;
    Quad quad{.alpha = painter.alpha, .glow = _glow, .kind = Quad::Picture};
    const float magnification =
        std::max(area.size.x / tiling.x / picture->Size().x, area.size.y / tiling.y / picture->Size().y);
    quad.source =
        picture->PlaceOn(painter.batch->GetAtlas(), magnification * PixelsPerUnit(Owner().ToClip, painter.screen.Size));
    const Rect all = quad.source.source;
    ForEachPiece(offset.y, tiling.y, [&](float low, float high, float bottom, float top) {
        quad.bottom = Shade(Lerp(_bottom, _color, low));
        quad.top = Shade(Lerp(_bottom, _color, high));
        ForEachPiece(offset.x, tiling.x, [&](float left, float right, float from, float to) {
            quad.area = {area.min + area.size * Vec2{left, low}, area.size * Vec2{right - left, high - low}};
            quad.source.source = {all.min + all.size * Vec2{from, 1 - top}, all.size * Vec2{to - from, top - bottom}};
            painter.batch->Add(Owner().ToClip, quad);
        });
    });
}

// Returns the colour of fire: white for a temperature of 1, then yellow and red, and black for 0.
static Color FireColor(float temperature, float opacity) {
    const float t = std::clamp(temperature, 0.0f, 1.0f);
    return {std::min(1.0f, 2 * t), std::pow(t, 1.4f), std::pow(t, 5.0f), opacity};
}

void FireEffect::Enabled() {
    LCGRandom& random = SlotGame::Of(*this).Random;
    _speeds.clear();
    for (const auto& fire : Renderers) {
        _speeds.push_back(Between(random, ScrollSpeedMin, ScrollSpeedMax));
        if (!fire) continue;
        fire->_tiling = {TilingX, TilingY};
        fire->_offset = Vec2{0.5f - TilingX * 0.5f, 0.5f - TilingY * 0.5f};
        (ScrollAxis == Axis::X ? fire->_offset.x : fire->_offset.y) = random.Float();
    }
}

void FireEffect::Update() {
    for (size_t i = 0; i < std::min(_speeds.size(), Renderers.size()); ++i) {
        if (!Renderers[i]) continue;
        ScrolledPicture& fire = *Renderers[i];
        float& offset = ScrollAxis == Axis::X ? fire._offset.x : fire._offset.y;
        offset += GetWorld().FrameSeconds() * _speeds[i];
        offset -= std::floor(offset);
        fire._bottom = FireColor(0.85f * TemperatureCoarse, Opacity);
        fire._color = FireColor(0.4f * TemperatureDetail, 0);
    }
}

} // namespace ZodaDerira2
