#pragma once
// The face (see Members.h) through which scripts use scene objects: `coin.Position`, `coin:SetActive(true)`,
// `coin:RollUpText("{0}", 0, 500, 2)`. An object is its own Transform.
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

class SlotGame;

struct SceneObjectFace {
    static void Describe(DescriptionOf<SceneObjectFace>& type);
    static void DescribePlace(DescriptionOf<SceneObjectFace>& type);   // defined in TransformFace.cpp
    static void DescribeMotions(DescriptionOf<SceneObjectFace>& type); // defined in MotionFace.cpp
};

// The scripts' global `SceneObject`. `SceneObject("Coin", reel, Vector3(0, 40, 0))` creates a scene object.
class SceneObjectMaker final : public Object {
public:
    static void Describe(DescriptionOf<SceneObjectMaker>& type);
    explicit SceneObjectMaker(SlotGame& game) : _game(game) {}

private:
    Ref<SceneObject> Make(const std::string& name, const Ref<SceneObject>& parent, const Vec3& position, bool stays);
    SlotGame& _game;
};

SceneObject& ObjectOf(EngineObject& part); // returns `part` itself, or its owner if it is a component
// Throws if the object has a GameApi, because that object belongs to the program outside of the machine.
void RequireOwnedByMachine(EngineObject& part);
// Destroys an object or component at the end of the frame. Throws immediately if RequireOwnedByMachine() does.
void Destroy(const Ref<EngineObject>& part);

int32_t InstanceIdOf(const Object& object); // unique among existing objects

void SetWorldTurn(SceneObject& object, Vec3 degrees);

// Sets the text that the object displays. Logs an error if the object has no text.
void SetText(const SceneObject& object, const std::string& text);

// A rotation as a quaternion, for scripts.
struct Quaternion {
    static void Describe(DescriptionOf<Quaternion>& type);
    static Quaternion Of(Vec3 degrees);
    Vec3 Angles() const;
    float x = 0, y = 0, z = 0, w = 1;
};

} // namespace ZodaDerira2
