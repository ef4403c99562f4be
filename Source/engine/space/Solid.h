#pragma once
// Components for the parts of a scene that aren't flat. A CameraView shows them. They move with their objects.
//
//     {"type": "Solid", "_mesh": "Trophy/Cup", "_material": {"_Color": "#ffc62e", "_Metal": 1}}   // Data/meshes/Trophy/…
//     {"type": "Light", "_kind": "Point", "_color": "#ff9d5c", "_intensity": 2, "_range": 4}
//
// A scene without lights has one from the upper left, as a photographer's studio does.
#include "engine/scene/SceneObject.h"
#include "engine/space/Mesh.h"

namespace Qz::Engine {

struct Material {
    static void Describe(DescriptionOf<Material>& type);
    Color _Color;
    std::string _MainTex;         // a picture, which is repeated beyond its borders
    Vec4 _MainTex_ST{1, 1, 0, 0}; // repetitions along x and y, then the offset along each, as a fraction of the picture
    Color _TintColor;             // mixed into its colours
    float _TintAmount = 0;        // 1: nothing but the tint is seen
    float _SelfIllum = 0;         // 1: as bright as its colour, whatever light there is
    float _Metal = 0;             // 1: it mirrors its surroundings
    float _Gloss = 0.5f;          // 0: its highlights are large and dull; 1: small and bright
    float _Dissolve = 0;          // how much of it has dissolved; 1: all
    Color _DissolveGlowColor;     // the colour of the edges where it dissolves
};

class Solid : public Component {
public:
    static void Describe(DescriptionOf<Solid>& type);
    std::string _mesh;
    Material _material;

    Ref<Mesh> GetMesh() const; // null if there is none, or outside a world
};

enum class LightKind : int32_t { Directional, Point }; // along its object's z axis, or to all sides
void Describe(DescriptionOf<LightKind>& type);

class Light : public Component {
public:
    static void Describe(DescriptionOf<Light>& type);
    LightKind _kind = LightKind::Directional;
    Color _color;
    float _intensity = 1;
    float _range = 10; // for point lights
};

// Returns the box around all solids of the object and below it, even inactive ones. It is in the object's own space, or
// in the one to which `toOther` leads.
Bounds BoundsOf(const SceneObject& object, const Matrix& toOther = {});

} // namespace Qz::Engine
