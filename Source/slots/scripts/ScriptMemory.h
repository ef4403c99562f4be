#pragma once
// A component that stores what scripts add to a scene object: callbacks, and settings that have no effect here. Once
// the object has been destroyed, callbacks are no longer called.
//
//     ScriptMemory& memory = ScriptMemory::Of(coin);
//     memory.SetCallback(label, "UpdateCallback", function, {Value(5)});  // called every frame; ignored if already set
//     memory.Settings["LightmapIndex"] = 3;
#include "core/weak/WeakToken.h"
#include "engine/render/Collider.h"
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

// Tracks the memory of long strings that scripts assign to an object's members. Only the latest string of each member
// counts. A copy of the object has its own count.
class LongTexts {
public:
    static void Describe(DescriptionOf<LongTexts>&) {}
    LongTexts() = default;
    LongTexts(const LongTexts& other) { *this = other; }
    LongTexts& operator=(const LongTexts& other) {
        _sizes = other._sizes;
        Count();
        return *this;
    }
    void Set(const std::string& member, size_t bytes) {
        _sizes[member] = bytes;
        Count();
    }

private:
    void Count() {
        size_t all = 0;
        for (const auto& [member, bytes] : _sizes) all += bytes;
        _memory.Set(all);
    }
    std::map<std::string, size_t> _sizes;
    KeptMemory _memory;
};

class ScriptMemory final : public Component {
public:
    static void Describe(DescriptionOf<ScriptMemory>& type);
    static ScriptMemory& Of(SceneObject& object);

    // `name` is UpdateCallback, LateUpdateCallback, FixedUpdateCallback, OnDestroyCallback or the name of a collision
    // callback, such as OnContactEnterCallback or OnOverlapStay2DCallback. The first argument of a collision callback
    // is the other collider.
    void SetCallback(EngineObject& part, std::string_view name, const Ref<LuaValue>& function,
                     const std::vector<Value>& arguments);
    void RemoveCallback(EngineObject& part, std::string_view name);
    // Called when a script destroys `part`. Calls its OnDestroyCallback, and removes all of its callbacks.
    void EndCallbacksOf(EngineObject& part);

    std::map<std::string, Value> Settings;
    LongTexts Texts;
    std::map<std::string, Ref<WeakToken>> Handlers; // for the object's events; invoking a token removes its handler
    std::vector<std::pair<Ref<LuaValue>, std::string>> SliderFunctions; // functions and the names of their events
    TweenId SliderTween;                                                // the tween that moves the slider

    void Update() override;
    void LateUpdate() override { Call("LateUpdateCallback"); }
    void Destroyed() override;

private:
    struct Callback {
        Handle<EngineObject> part; // the object or component that has the callback
        std::string name;
        Ref<LuaValue> function;
        std::vector<Value> arguments;
    };
    void Call(const std::string& name, const Value& first = {});
    void CallForContacts(const char* step, const std::vector<Handle<Collider>>& others);
    void NotifyContacts();

    std::vector<Callback> _callbacks;
    std::vector<Handle<Collider>> _touched; // the colliders touched in the previous frame
    float _unsteppedSeconds = 0;
};

} // namespace ZodaDerira2
