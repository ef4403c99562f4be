#include "engine/ui/Image.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>
#include <numbers>

namespace Qz::Engine {

QZ_ENUMERATION(Fill, All, FromLeft, FromRight, FromBottom, FromTop, Radial, RadialLeft)
QZ_COMPONENT(Image, Graphic, _picture, _bottom, _edge, _radius, _border, _softness, _glow, _gray, _keepsAspect, _fill,
             _fillAmount, _given)

void Image::SetPicture(const Ref<Picture>& picture) {
    _given = picture;
    _picture = picture ? picture->Name() : "";
}

Ref<Picture> Image::GetPicture() {
    if (_picture.empty()) return {};
    if (_given && _given->Name() == _picture) return _given;
    const Screen* screen = Screen::Find(Owner());
    return screen ? screen->Files.TryPicture(_picture) : Ref<Picture>();
}

Vec2 Image::PreferredSize() {
    const Ref<Picture> picture = GetPicture();
    return picture ? picture->Size() : Vec2{};
}

void Image::SetNativeSize() {
    const Ref<Picture> picture = GetPicture();
    if (!picture) return;
    Owner().Place.anchorMax = Owner().Place.anchorMin;
    Owner().Place.size = picture->Size();
}

Rect Image::FindArea(const Picture* picture) const {
    Rect area = Owner().Area;
    if (!picture || !_keepsAspect) return area;
    const Vec2 own = picture->Size(), center = area.Center();
    area.size = own * std::min(area.size.x / own.x, area.size.y / own.y);
    area.min = center - area.size * 0.5f;
    return area;
}

Color Image::TintAndGray(Color color) const {
    const Color shade = Shade(color);
    const float light = 0.299f * shade.r + 0.587f * shade.g + 0.114f * shade.b;
    return Mix(shade, {light, light, light, shade.a}, _gray);
}

// Pictures outside the screen aren't drawn. Otherwise, they would take up space on the atlas that visible pictures
// need.
static bool IsOffScreen(const Matrix& toClip, const Rect& area, float softness) {
    const Vec2 low = area.min - Vec2{softness, softness}, high = area.min + area.size + Vec2{softness, softness};
    int left = 0, right = 0, below = 0, above = 0;
    for (const Vec2 corner : {low, high, Vec2{low.x, high.y}, Vec2{high.x, low.y}}) {
        const Vec4 p = toClip.Place(corner);
        left += p.x < -p.w;
        right += p.x > p.w;
        below += p.y < -p.w;
        above += p.y > p.w;
    }
    return std::max({left, right, below, above}) == 4;
}

void Image::Draw(Painter& painter) {
    const Ref<Picture> picture = GetPicture();
    if (!picture && !_picture.empty()) return; // otherwise, a missing picture would be drawn as a white box
    Quad quad{.area = FindArea(picture.Get()),
              .radius = _radius,
              .border = _border,
              .softness = _softness,
              .top = TintAndGray(_color),
              .bottom = TintAndGray(_bottom.a > 0 ? _bottom : _color),
              .edge = TintAndGray(_edge),
              .alpha = painter.alpha,
              .glow = _glow,
              .gray = _gray,
              .kind = picture ? Quad::Picture : Quad::Box};
    if (!picture) return AddPart(painter, quad, quad.area);
    if (IsOffScreen(Owner().ToClip, quad.area, _softness)) return;
    const float pixels = PixelsPerUnit(Owner().ToClip, painter.screen.Size);
    const bool isRadial = _fill == Fill::Radial || _fill == Fill::RadialLeft;
    if (!picture->Border().IsEmpty() && !isRadial) {
        quad.source = picture->PlaceOn(painter.batch->GetAtlas(), pixels);
        return AddPieces(painter, quad, *picture);
    }
    const float grown = std::max(quad.area.size.x / picture->Size().x, quad.area.size.y / picture->Size().y);
    quad.source = picture->PlaceOn(painter.batch->GetAtlas(), pixels * grown);
    AddPart(painter, quad, quad.area);
}

// Draws the picture in nine pieces. The corners keep their size, unless the area is too small for them.
void Image::AddPieces(Painter& painter, const Quad& quad, const Picture& picture) const {
    const Border& border = picture.Border();
    const Vec2 size = quad.area.size, own = picture.Size();
    const float shrunk = std::min({1.0f, size.x / std::max(1.0f, border.left + border.right),
                                   size.y / std::max(1.0f, border.bottom + border.top)});
    const float xs[] = {0, border.left * shrunk, size.x - border.right * shrunk, size.x};
    const float ys[] = {0, border.bottom * shrunk, size.y - border.top * shrunk, size.y};
    const float us[] = {0, border.left / own.x, 1 - border.right / own.x, 1};
    const float vs[] = {1, 1 - border.bottom / own.y, border.top / own.y, 0}; // texture coordinates start at the top
    for (int i = 0; i < 9; ++i) {
        const int x = i % 3, y = i / 3;
        Quad piece = quad;
        piece.area = {quad.area.min + Vec2{xs[x], ys[y]}, {xs[x + 1] - xs[x], ys[y + 1] - ys[y]}};
        const Rect& all = quad.source.source;
        piece.source.source = {all.min + Vec2{us[x], vs[y + 1]} * all.size,
                               Vec2{us[x + 1] - us[x], vs[y] - vs[y + 1]} * all.size};
        AddPart(painter, piece, quad.area);
    }
}

// Returns the corners of a sector that starts at the top, clipped to a rectangle.
static std::vector<Vec2> Wedge(Vec2 center, Vec2 half, float amount, float side) {
    constexpr float cPi = std::numbers::pi_v<float>;
    const float end = amount * 2 * cPi, corner = std::atan2(half.x, half.y);
    const auto at = [&](float angle) {
        const Vec2 direction{std::sin(angle), std::cos(angle)};
        const float reach =
            std::min(half.x / std::max(std::abs(direction.x), 1e-6f), half.y / std::max(std::abs(direction.y), 1e-6f));
        return center + Vec2{direction.x * side, direction.y} * reach;
    };
    std::vector<Vec2> corners{center, at(0)};
    for (const float angle : {corner, cPi - corner, cPi + corner, 2 * cPi - corner})
        if (angle < end) corners.push_back(at(angle));
    corners.push_back(at(end));
    return corners;
}

void Image::AddPart(Painter& painter, const Quad& quad, Rect whole) const {
    const float amount = std::clamp(_fillAmount, 0.0f, 1.0f);
    const Matrix& toClip = Owner().ToClip;
    if (_fill == Fill::All || amount == 1) return painter.batch->Add(toClip, quad);
    if (amount == 0) return;
    const float soft = quad.kind == Quad::Box ? 1 + quad.softness : 0;
    if (_fill == Fill::Radial || _fill == Fill::RadialLeft)
        return painter.batch->Add(
            toClip, quad,
            Wedge(whole.Center(), whole.size * 0.5f + Vec2{soft, soft}, amount, _fill == Fill::Radial ? 1.0f : -1.0f));
    Vec2 low = whole.min, high = whole.min + whole.size;
    if (_fill == Fill::FromLeft) {
        high.x = low.x + whole.size.x * amount;
        low.x -= soft;
    }
    if (_fill == Fill::FromRight) {
        low.x = high.x - whole.size.x * amount;
        high.x += soft;
    }
    if (_fill == Fill::FromBottom) {
        high.y = low.y + whole.size.y * amount;
        low.y -= soft;
    }
    if (_fill == Fill::FromTop) {
        low.y = high.y - whole.size.y * amount;
        high.y += soft;
    }
    const bool isHorizontal = _fill == Fill::FromLeft || _fill == Fill::FromRight;
    (isHorizontal ? low.y : low.x) -= soft;
    (isHorizontal ? high.y : high.x) += soft;
    // Limits the filled part to `quad`, which may be one of nine pieces.
    const Vec2 end = quad.area.min + quad.area.size;
    low = {std::max(low.x, quad.area.min.x - soft), std::max(low.y, quad.area.min.y - soft)};
    high = {std::min(high.x, end.x + soft), std::min(high.y, end.y + soft)};
    if (low.x < high.x && low.y < high.y)
        painter.batch->Add(toClip, quad, std::array{low, Vec2{high.x, low.y}, high, Vec2{low.x, high.y}});
}

} // namespace Qz::Engine
