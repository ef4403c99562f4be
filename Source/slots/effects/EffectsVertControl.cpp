#include "slots/effects/EffectsVertControl.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/Screen.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(EffectsVertControl::VertDensity, OneByOne, TwoByTwo, ThreeByThree, FourByFour, FiveByFive, SixBySix,
               SevenBySeven, EightByEight, NineByNine, TenByTen)
QZ_ENUMERATION(EffectsVertControl::ChosenTextureShader, Additive, Alpha, Sprite)
QZ_COMPONENT_IGNORING(EffectsVertControl, Graphic,
                      (Texture, vertexDensity, textureShader, startColor, sortingLayer, orderInLayer, editMode),
                      "Material")

Vec2 EffectsVertControl::Size() const {
    Screen* screen = Screen::Find(Owner());
    const Ref<Picture> picture = screen && !Texture.empty() ? screen->Files.TryPicture(Texture) : nullptr;
    return picture ? picture->Size() : Vec2{1, 1};
}

void EffectsVertControl::FieldsChanged() {
    Graphic::FieldsChanged();
    if (_mesh) createPlane();
}

void EffectsVertControl::createPlane() {
    _order = OrderIn(sortingLayer, orderInLayer);
    const auto vertices = static_cast<size_t>((CellsAcross() + 1) * (CellsAcross() + 1));
    const Vec2 size = Size();
    _mesh = Owner().Find("Mesh");
    if (_mesh && _mesh->Children().size() == vertices && _builtFor.value_or(size) == size) return;
    if (_mesh) GetWorld().DestroyNow(*_mesh);
    _builtFor = size;
    const auto mesh = New<SceneObject>();
    mesh->Name = "Mesh";
    mesh->Place.size = {};
    for (int32_t row = 0; row <= CellsAcross(); ++row)
        for (int32_t column = 0; column <= CellsAcross(); ++column) {
            const auto vertex = New<SceneObject>();
            vertex->Name = "Vert" + std::to_string(mesh->Children().size());
            vertex->Place.size = {};
            const Vec2 share =
                Vec2{static_cast<float>(column), static_cast<float>(row)} * (1.0f / static_cast<float>(CellsAcross()));
            vertex->Place.position = Vec2{share.x - 0.5f, 0.5f - share.y} * size;
            vertex->SetParent(mesh.Get());
        }
    mesh->SetParent(&Owner());
    _mesh = mesh.Get();
}

// Returns the affine transform that maps the triangle `from` to the triangle `to`.
static Matrix TriangleTransform(const Vec2 (&from)[3], const Vec3 (&to)[3]) {
    const Vec2 a = from[1] - from[0], b = from[2] - from[0];
    const float area = a.x * b.y - a.y * b.x;
    const Vec3 p = to[1] - to[0], q = to[2] - to[0];
    const Vec3 x = (p * b.y - q * a.y) * (1 / area), y = (q * a.x - p * b.x) * (1 / area);
    const Vec3 origin = to[0] - x * from[0].x - y * from[0].y;
    return {{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {0, 0, 0, 0}, {origin.x, origin.y, origin.z, 1}};
}

void EffectsVertControl::Draw(Painter& painter) {
    if (!_mesh) return;
    const Ref<Picture> picture = Texture.empty() ? nullptr : painter.screen.Files.TryPicture(Texture);
    const Vec2 size = picture ? picture->Size() : Vec2{1, 1};
    Quad quad{.area = {size * -0.5f, size},
              .top = Shade(startColor),
              .bottom = Shade(startColor),
              .alpha = painter.alpha,
              .glow = textureShader == ChosenTextureShader::Additive ? 1.0f : 0.0f};
    const Matrix& toClip = _mesh->ToClip;
    if (picture) {
        quad.kind = Quad::Picture;
        quad.source = picture->PlaceOn(painter.batch->GetAtlas(), PixelsPerUnit(toClip, painter.screen.Size));
    }
    const auto& vertices = _mesh->Children();
    const auto cells = static_cast<size_t>(CellsAcross()), perRow = cells + 1;
    if (vertices.size() != perRow * perRow) return;
    const auto originalPosition = [&](size_t vertex) {
        const Vec2 share = Vec2{static_cast<float>(vertex % perRow), static_cast<float>(vertex / perRow)} *
                           (1 / static_cast<float>(cells));
        return Vec2{share.x - 0.5f, 0.5f - share.y} * size;
    };
    for (size_t i = 0; i < cells * perRow; ++i) {
        if (i % perRow == cells) continue; // the last vertex of a row has no cell on its right
        for (const auto& [a, b, c] : {std::tuple(i, i + 1, i + perRow), {i + perRow, i + 1, i + perRow + 1}}) {
            const Vec2 corners[] = {originalPosition(a), originalPosition(b), originalPosition(c)};
            const Vec3 wanted[] = {LocalPosition(*vertices[a]), LocalPosition(*vertices[b]),
                                   LocalPosition(*vertices[c])};
            painter.batch->Add(toClip * TriangleTransform(corners, wanted), quad, corners);
        }
    }
    if (!editMode) return;
    for (const auto& vertex : vertices)
        painter.batch->Add(toClip * Matrix::Moved(LocalPosition(*vertex)),
                           {.area = {{-6, -6}, {12, 12}}, .top = {1, 0, 0, 1}, .bottom = {1, 0, 0, 1}});
}

} // namespace ZodaDerira2
