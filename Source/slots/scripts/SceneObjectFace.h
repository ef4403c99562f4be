#pragma once
// Scene objects as scripts know them: `coin.Position`, `coin:SetActive(true)`, `coin:RollUpText("{0}", 0, 500, 2)`. An
// object is its own Transform.
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

class SlotGame;

struct SceneObjectFace {
    static void Describe(DescriptionOf<SceneObjectFace>& type);
    static void DescribePlace(DescriptionOf<SceneObjectFace>& type);   // TransformFace.cpp
    static void DescribeMotions(DescriptionOf<SceneObjectFace>& type); // MotionFace.cpp
};

// The global `SceneObject`: `SceneObject("Coin", reel, Vector3(0, 40, 0))` makes one.
class SceneObjectMaker final : public Object {
public:
    static void Describe(DescriptionOf<SceneObjectMaker>& type);
    explicit SceneObjectMaker(SlotGame& game) : _game(game) {}

private:
    Ref<SceneObject> Make(const std::string& name, const Ref<SceneObject>& parent, const Vec3& position, bool stays);
    SlotGame& _game;
};

SceneObject& ObjectOf(EngineObject& part); // the object itself, or the one that a component is on
// Throws for the object with the GameApi, which belongs to the program around the machine.
void RequireOwn(EngineObject& part);
void Destroy(const Ref<EngineObject>& part); // at the end of the frame; throws if RequireOwn does

int32_t InstanceIdOf(const Object& object); // no two living objects have the same

void SetWorldTurn(SceneObject& object, Vec3 degrees);

// Sets the text that the object shows; logs an error if nothing there shows text.
void SetText(const SceneObject& object, const std::string& text);

// A rotation as four numbers, for scripts that calculate with them.
struct Quaternion {
    static void Describe(DescriptionOf<Quaternion>& type);
    static Quaternion Of(Vec3 degrees);
    Vec3 Angles() const;
    float x = 0, y = 0, z = 0, w = 1;
};

} // namespace ZodaDerira2
