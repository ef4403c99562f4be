#include "engine/scene/SceneObject.h"

#include <cmath>

namespace Qz::Engine {

QZ_RECORD(Placement, anchorMin, anchorMax, pivot, position, size, scale, turn, depth, depthScale)

Vec2 Placement::AnchorIn(const Rect& parent) const {
    return parent.min + (anchorMin + (anchorMax - anchorMin) * pivot) * parent.size;
}

Matrix Placement::ToParent(const Rect& parent) const {
    const Vec2 at = AnchorIn(parent) + position;
    Matrix matrix = Matrix::Moved({at.x, at.y, depth});
    if (turn.x != 0 || turn.y != 0 || turn.z != 0) matrix = matrix * Matrix::Turned(turn);
    matrix.x = matrix.x * scale.x;
    matrix.y = matrix.y * scale.y;
    matrix.z = matrix.z * depthScale;
    return matrix;
}

Matrix SceneObject::ToWorld() const { return _parent ? _parent->ToWorld() * Place.ToParent(_parent->Area) : Matrix(); }

Vec3 SceneObject::WorldPosition() const {
    const Vec4 origin = ToWorld().o;
    return {origin.x, origin.y, origin.z};
}

void SceneObject::SetWorldPosition(Vec3 position) {
    const std::optional<Matrix> toParent = _parent ? _parent->ToWorld().Inverse() : Matrix();
    if (!toParent) return; // a parent with a scale of 0 hides the object anyway
    const Vec4 at = *toParent * Vec4{position.x, position.y, position.z, 1};
    Place.position = Vec2{at.x, at.y} - (_parent ? Place.AnchorIn(_parent->Area) : Vec2());
    Place.depth = at.z;
}

// Changes the placement so that the object has the transform `toWorld` below `parent`. The object's rectangle keeps its
// size, even if the anchors span a different area in the new parent.
void SceneObject::SetWorldTransform(const Matrix& toWorld, SceneObject* parent) {
    const std::optional<Matrix> toParent = parent ? parent->ToWorld().Inverse() : Matrix();
    if (!toParent) return;
    const Matrix local = *toParent * toWorld;
    const auto length = [](Vec4 v) { return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z); };
    const float width = length(local.x), height = length(local.y);
    Place.scale = {width, height};
    Place.depthScale = length(local.z);
    if (width > 0 && height > 0) Place.turn = local.Angles();
    const auto spanIn = [&](const SceneObject* object) {
        return object ? (Place.anchorMax - Place.anchorMin) * object->Area.size : Vec2();
    };
    Place.size = Place.size + spanIn(_parent) - spanIn(parent);
    Place.position = Vec2{local.o.x, local.o.y} - (parent ? Place.AnchorIn(parent->Area) : Vec2());
    Place.depth = local.o.z;
}

} // namespace Qz::Engine
