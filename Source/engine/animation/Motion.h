#pragma once
// The content of clips and timelines: fields that are animated by keys, and method calls at certain times.
//
//     "fields": [{"target": "Ring:Image", "field": "_color", "keys": [[0, "#ffffff00"], [0.2, "#ffffff", "SineOut"]]},
//                {"target": "Ring", "field": "place.position.y", "keys": [[0, 40], [0.3, 0, "BounceOut"]]},
//                {"target": "Ring", "field": "active", "keys": [[0, true], [0.6, false]]}],
//     "calls": [[0.3, "Signal_Daub_Placed"], [0.5, "SetActive", [false], "Ring"]]
//
// A target is a path from the animated object. Without a target, the field or method belongs to the animated object
// itself. A key has a time, a value, and the easing towards this value (linear by default). Numbers and records of
// numbers are interpolated. All other values change at their keys.
#include "engine/frame/Tweens.h"
#include "engine/templates/FieldReader.h"

namespace Qz::Engine {

struct MotionKey {
    float time = 0;
    Value value;
    Ease ease = Ease::Linear;
};

struct MotionField {
    std::string object;              // path from the animated object; empty for the object itself
    const Type* component = nullptr; // null if the field belongs to the object itself
    const Field* field = nullptr;
    uint32_t offset = 0; // offset of the animated part within the field
    const Storage* storage = nullptr;
    bool isSmooth = false;
    std::vector<MotionKey> keys;

    EngineObject* FindTarget(SceneObject& root) const; // null if there is no such object or component
    Value Read(const EngineObject& target) const;
    // Sets the field to its value at `time`. If `from` is given, numbers are blended with it: a `share` of 0 shows
    // `from`, 1 shows the motion.
    void Show(EngineObject& target, float time, const Value* from = nullptr, float share = 1) const;
};

struct MotionCall {
    float time = 0;
    std::string method;
    std::vector<Value> arguments;
    std::string object;
};

struct Motion {
    std::vector<MotionField> fields;
    std::vector<MotionCall> calls;

    float Length() const;
    // Reads the "fields" and "calls" of `node`.
    static Motion Read(const JsonValue& node, FieldReader& reader);
};

// Plays a motion on one object. The Motion must outlive the PlayingMotion.
class PlayingMotion {
public:
    PlayingMotion(const Motion& motion, SceneObject& root);

    void Show(float time, float share = 1) const; // a `share` of 0 shows the stored start values, 1 the motion
    void StoreStartValues();
    // Makes the calls between `after` (exclusive, unless `includesAfter` is true) and `until` (inclusive). Checks
    // `shouldContinue` before each call, because the previous call may have stopped the animation.
    void MakeCalls(float after, float until, bool includesAfter, const std::function<bool()>& shouldContinue) const;

private:
    const Motion* _motion;
    Handle<SceneObject> _root;
    std::vector<Handle<EngineObject>> _targets; // one for each field
    std::vector<Value> _start;                  // one for each field; empty until StoreStartValues is called
};

} // namespace Qz::Engine
