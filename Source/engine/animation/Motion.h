#pragma once
// The motion in clips and timelines: fields that change between keys, and calls at certain times.
//
//     "fields": [{"target": "Ring:Image", "field": "_color", "keys": [[0, "#ffffff00"], [0.2, "#ffffff", "SineOut"]]},
//                {"target": "Ring", "field": "place.position.y", "keys": [[0, 40], [0.3, 0, "BounceOut"]]},
//                {"target": "Ring", "field": "active", "keys": [[0, true], [0.6, false]]}],
//     "calls": [[0.3, "Signal_Daub_Placed"], [0.5, "SetActive", [false], "Ring"]]
//
// Targets are paths from the object that the motion plays on, or that object itself if there is no path. A key has a
// time, a value, and the easing with which the field moves to this value (linear by default). Numbers and records of
// numbers change smoothly, everything else at its key.
#include "engine/frame/Tweens.h"
#include "engine/templates/FieldReader.h"

namespace Qz::Engine {

struct MotionKey {
    float time = 0;
    Value value;
    Ease ease = Ease::Linear;
};

struct MotionField {
    std::string object;              // path
    const Type* component = nullptr; // null: a field of the object itself
    const Field* field = nullptr;
    uint32_t offset = 0; // to the part of the field that moves
    const Storage* storage = nullptr;
    bool isSmooth = false;
    std::vector<MotionKey> keys;

    EngineObject* FindIn(SceneObject& root) const; // null if it isn't there
    Value Read(const EngineObject& target) const;
    // If `from` is given, values that change smoothly are blended with it: a `share` of 0 shows `from`, 1 the motion.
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
    // Takes "fields" and "calls" of a node.
    static Motion Read(const JsonValue& node, FieldReader& reader);
};

// A motion that is playing on one object. The motion must outlive it.
class PlayingMotion {
public:
    PlayingMotion(const Motion& motion, SceneObject& root);

    void Show(float time, float share = 1) const; // a `share` of 0 shows the values at KeepStart, 1 the motion
    void KeepStart();
    // Makes the calls that are due after `after`, up to and including `until`. With `fromTheStart`, calls at exactly
    // `after` are made, too. A call may stop the animation, so `goesOn` is asked before each.
    void Call(float after, float until, bool fromTheStart, const std::function<bool()>& goesOn) const;

private:
    const Motion* _motion;
    Handle<SceneObject> _root;
    std::vector<Handle<EngineObject>> _targets; // one for each field
    std::vector<Value> _start;                  // one for each field; empty before KeepStart
};

} // namespace Qz::Engine
