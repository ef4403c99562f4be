#include "engine/space/Solid.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Qz::Engine {

QZ_RECORD(Material, _Color, _MainTex, _MainTex_ST, _TintColor, _TintAmount, _SelfIllum, _Metal, _Gloss, _Dissolve,
          _DissolveGlowColor)
QZ_ENUMERATION(LightKind, Directional, Point)
QZ_COMPONENT(Solid, Component, _mesh, _material)
QZ_COMPONENT(Light, Component, _kind, _color, _intensity, _range)

Ref<Mesh> Solid::GetMesh() const {
    const Screen* screen = _mesh.empty() ? nullptr : Screen::Find(Owner());
    return screen ? screen->Files.TryMesh(_mesh) : Ref<Mesh>();
}

static void AddBoundsBelow(const SceneObject& object, const Matrix& toBounds, Bounds& bounds) {
    if (const auto* solid = object.Get<Solid>())
        if (const Ref<Mesh> mesh = solid->GetMesh()) bounds.Add(mesh->Extent, toBounds);
    for (const Ref<SceneObject>& child : object.Children())
        AddBoundsBelow(*child, toBounds * child->Place.ToParent(object.Area), bounds);
}

Bounds BoundsOf(const SceneObject& object, const Matrix& toOther) {
    Bounds bounds;
    AddBoundsBelow(object, toOther, bounds);
    return bounds;
}

} // namespace Qz::Engine
