#pragma once
// Components for 3D objects and lights. A CameraView shows them on a canvas.
//
//     {"type": "Solid", "_mesh": "Trophy/Cup", "_material": {"_Color": "#ffc62e", "_Metal": 1}}   // Data/meshes/Trophy/…
//     {"type": "Light", "_kind": "Point", "_color": "#ff9d5c", "_intensity": 2, "_range": 4}
//
// A scene without lights is lit from the upper left.
#include "engine/scene/SceneObject.h"
#include "engine/space/Mesh.h"

namespace Qz::Engine {

struct Material {
    static void Describe(DescriptionOf<Material>& type);
    Color _Color;
    std::string _MainTex;         // name of a picture; repeated beyond its borders
    Vec4 _MainTex_ST{1, 1, 0, 0}; // repetitions in x and y, then offsets in x and y as fractions of the picture
    Color _TintColor;             // mixed into the material's colours
    float _TintAmount = 0;        // 1 shows only the tint
    float _SelfIllum = 0;         // 1 gives the material its full brightness without any light
    float _Metal = 0;             // 1 reflects the surroundings
    float _Gloss = 0.5f;          // 0 for large, dull highlights; 1 for small, bright ones
    float _Dissolve = 0;          // dissolved part of the surface; 1 for all of it
    Color _DissolveGlowColor;     // colour of the edges where the surface dissolves
};

class Solid : public Component {
public:
    static void Describe(DescriptionOf<Solid>& type);
    std::string _mesh;
    Material _material;

    Ref<Mesh> GetMesh() const; // null if there is no mesh, or if the object isn't in a world
};

enum class LightKind : int32_t { Directional, Point }; // Directional lights shine along their object's z axis
void Describe(DescriptionOf<LightKind>& type);

class Light : public Component {
public:
    static void Describe(DescriptionOf<Light>& type);
    LightKind _kind = LightKind::Directional;
    Color _color;
    float _intensity = 1;
    float _range = 10; // only for point lights
};

// Returns the bounds of all solids on the object and below it, including inactive ones. The bounds are in the object's
// local space, or in the space to which `toOther` transforms.
Bounds BoundsOf(const SceneObject& object, const Matrix& toOther = {});

} // namespace Qz::Engine
