#include "client/ui/scene/LineRendererPath.h"

#include "engine/frame/Sequence.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(LineRendererPath, Graphic, points, width, FillAmount, FillBorderOpacity)
QZ_COMPONENT(LineFillReveal, Component, lineRenderer)
QZ_COMPONENT(LineTweener, Component)

static float Distance(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }

float LineRendererPath::TotalLength() const {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

void LineRendererPath::SetPoint(int32_t index, Vec2 position) {
    if (index >= 0 && index < std::ssize(points)) points[static_cast<size_t>(index)] = position;
}

void LineRendererPath::AddPoint(int32_t afterIndex) {
    if (points.size() < 2) return points.push_back(points.empty() ? Vec2() : points[0] + Vec2{3, 0});
    const auto after = static_cast<size_t>(std::clamp(afterIndex, 0, static_cast<int32_t>(points.size()) - 1));
    const bool isLast = after + 1 == points.size();
    const Vec2 half = (isLast ? points[after] - points[after - 1] : points[after + 1] - points[after]) * 0.5f;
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

void LineRendererPath::Draw(Painter& painter) {
    const Color color = Shade(_color);
    Quad quad{.radius = width / 2, .top = color, .bottom = color, .alpha = painter.alpha};
    float left = TotalLength() * std::clamp(FillAmount, 0.0f, 1.0f);
    Vec2 end;
    for (size_t i = 1; i < points.size() && left > 0; ++i) {
        const Vec2 way = points[i] - points[i - 1];
        const float length = Distance(points[i], points[i - 1]), shown = std::min(left, length);
        if (length <= 0) continue;
        left -= shown;
        end = points[i - 1] + way * (shown / length);
        const float degrees = std::atan2(way.y, way.x) * 57.2957795f;
        const Matrix along = Matrix::Moved({points[i - 1].x, points[i - 1].y, 0}) * Matrix::Turned({0, 0, degrees});
        quad.area = {{-width / 2, -width / 2}, {shown + width, width}};
        painter.batch->Add(Owner().ToClip * along, quad);
    }
    if (FillBorderOpacity <= 0 || FillAmount <= 0) return;
    quad.area = {end - Vec2{width, width}, Vec2{width, width} * 2};
    quad.radius = quad.softness = width;
    quad.top = quad.bottom = {1, 1, 1, FillBorderOpacity};
    quad.glow = 1;
    painter.batch->Add(Owner().ToClip, quad);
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

} // namespace Brackwen::Client
