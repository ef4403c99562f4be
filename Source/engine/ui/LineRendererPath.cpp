#include "engine/ui/LineRendererPath.h"

#include "engine/frame/Sequence.h"
#include "engine/frame/World.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT_IGNORING(LineRendererPath, Graphic,
                      (points, useWorldSpace, width, FillAmount, FillBorderOpacity, _glow, _softness, _picture,
                       tileTexture, textureTilesPerUnit, flipTextureY),
                      "pointsPerSegment")
QZ_COMPONENT(LineTweener, Component)

void LineFillReveal::Describe(DescriptionOf<LineFillReveal>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("lineRenderer", &LineFillReveal::lineRenderer);
    type.Method("HidePath", &LineFillReveal::HidePath);
    type.Method("RevealPathInstant", &LineFillReveal::RevealPathInstant);
    type.Method("RevealPath", &LineFillReveal::RevealPath, {"seconds"});
    type.Method("FindRendererInChildren", &LineFillReveal::FindRendererInChildren);
}

static float Distance(Vec3 a, Vec3 b) { return std::sqrt(Dot(b - a, b - a)); }

float LineRendererPath::TotalLength() const {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

void LineRendererPath::SetPoint(int32_t index, Vec3 position) {
    if (index >= 0 && index < std::ssize(points)) points[static_cast<size_t>(index)] = position;
}

void LineRendererPath::AddPoint(int32_t afterIndex) {
    if (points.size() < 2) return points.push_back(points.empty() ? Vec3() : points[0] + Vec3{3, 0, 0});
    const auto after = static_cast<size_t>(std::clamp(afterIndex, 0, static_cast<int32_t>(points.size()) - 1));
    const bool isLast = after + 1 == points.size();
    const Vec3 half = (isLast ? points[after] - points[after - 1] : points[after + 1] - points[after]) * 0.5f;
    points.insert(points.begin() + static_cast<ptrdiff_t>(after) + 1, points[after] + half);
}

void LineRendererPath::RemovePoint(int32_t removeIndex) {
    if (!points.empty()) points.erase(points.begin() + std::clamp<ptrdiff_t>(removeIndex, 0, std::ssize(points) - 1));
}

void LineRendererPath::ClearPoints() { points.resize(std::min<size_t>(points.size(), 2)); }

void LineRendererPath::ShiftPoints(int32_t amount) {
    const ptrdiff_t count = std::ssize(points);
    if (count < 2) return;
    const ptrdiff_t back = ((amount % count) + count) % count;
    std::rotate(points.begin(), points.end() - back, points.end());
}

// Each segment is rotated about its own axis, so that it lies as flat in the object's plane as possible.
std::vector<LineRendererPath::Segment> LineRendererPath::FindVisibleSegments() const {
    const SceneObject& object = Owner();
    const std::optional<Matrix> fromWorld = useWorldSpace ? object.ToWorld().Inverse() : Matrix();
    std::vector<Segment> all;
    float start = 0;
    const float end = TotalLength() * std::clamp(FillAmount, 0.0f, 1.0f);
    for (size_t i = 1; i < points.size() && start < end && fromWorld; ++i) {
        const float length = Distance(points[i - 1], points[i]);
        if (length <= 0) continue;
        const Vec3 along = (points[i] - points[i - 1]) * (1 / length), at = points[i - 1];
        const Vec3 across = Unit(std::abs(along.z) < 0.999f ? Cross({0, 0, 1}, along) : Vec3{0, 1, 0});
        const Matrix placed{
            {along.x, along.y, along.z, 0}, {across.x, across.y, across.z, 0}, {0, 0, 0, 0}, {at.x, at.y, at.z, 1}};
        all.push_back({start, std::min(end, start + length), object.ToClip * *fromWorld * placed});
        start += length;
    }
    return all;
}

void LineRendererPath::Draw(Painter& painter) {
    const std::vector<Segment> segments = FindVisibleSegments();
    if (segments.empty()) return;
    const Color color = Shade(_color);
    Quad quad{.radius = width / 2,
              .softness = _softness,
              .top = color,
              .bottom = color,
              .alpha = painter.alpha,
              .glow = _glow};
    if (!_picture.empty()) {
        DrawPicture(painter, quad, segments);
    } else {
        for (const auto& [from, to, toClip] : segments) {
            quad.area = {{-width / 2, -width / 2}, {to - from + width, width}};
            painter.batch->Add(toClip, quad);
        }
    }
    if (FillBorderOpacity <= 0) return;
    const auto& [from, to, toClip] = segments.back();
    quad.area = {Vec2{to - from - width, -width}, Vec2{width, width} * 2};
    quad.radius = quad.softness = width;
    quad.top = quad.bottom = {1, 1, 1, FillBorderOpacity};
    quad.glow = 1;
    painter.batch->Add(toClip, quad);
}

void LineRendererPath::DrawPicture(Painter& painter, Quad quad, const std::vector<Segment>& segments) const {
    const Ref<Picture> picture = painter.screen.Files.TryPicture(_picture);
    if (!picture) return;
    const float length = TotalLength(),
                tile = tileTexture ? std::max(1 / textureTilesPerUnit, length / cMaxTiles) : length;
    const float grown = std::max(tile / picture->Size().x, width / picture->Size().y);
    quad.kind = Quad::Picture;
    quad.radius = 0;
    quad.source =
        picture->PlaceOn(painter.batch->GetAtlas(), grown * PixelsPerUnit(Owner().ToClip, painter.screen.Size));
    const Rect all = quad.source.source;
    for (const auto& [from, to, toClip] : segments)
        for (float start = from; start < to;) {
            const float first = std::floor(start / tile + 1e-3f) * tile, end = std::min(first + tile, to);
            const float left = std::max(0.0f, start - first) / tile, right = (end - first) / tile;
            quad.area = {{start - from, -width / 2}, {end - start, width}};
            quad.source.source = {{all.min.x + left * all.size.x, all.min.y + (flipTextureY ? all.size.y : 0)},
                                  {(right - left) * all.size.x, flipTextureY ? -all.size.y : all.size.y}};
            painter.batch->Add(toClip, quad);
            start = end;
        }
}

void LineFillReveal::Show(bool isShown) {
    if (!lineRenderer) return;
    GetWorld().Animations.Complete(*lineRenderer);
    lineRenderer->Owner().SetActive(isShown);
    lineRenderer->FillAmount = isShown ? 1 : 0;
    lineRenderer->FillBorderOpacity = 0;
}

Task<> LineFillReveal::RevealPath(float seconds) {
    if (!lineRenderer) co_return;
    GetWorld().Animations.Complete(*lineRenderer);
    lineRenderer->Owner().SetActive(true);
    Tween grow = Toward(*lineRenderer, &LineRendererPath::FillAmount, 1, seconds);
    grow.ease = Ease::QuadraticInOut;
    const auto light = [&](float opacity) {
        return Toward(*lineRenderer, &LineRendererPath::FillBorderOpacity, opacity, 0.25f);
    };
    co_await GetWorld().Animations.Play(Sequence(lineRenderer.Get())
                                            .Insert(0, grow)
                                            .Insert(0, light(1))
                                            .Insert(std::max(0.0f, seconds - 0.25f), light(0)));
}

void LineTweener::Enabled() {
    auto* line = Owner().Get<LineRendererPath>();
    if (!line) return;
    GetWorld().Animations.Stop(_drawing);
    line->FillAmount = 0;
    Tween draw = Toward(*line, &LineRendererPath::FillAmount, 1, line->TotalLength() / DRAW_SPEED);
    draw.delay = 0.5f;
    draw.ease = Ease::Linear;
    _drawing = GetWorld().Animations.Start(std::move(draw));
}

} // namespace Qz::Engine
