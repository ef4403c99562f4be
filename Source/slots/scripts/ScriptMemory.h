#pragma once
// A ScriptMemory is a component that stores what scripts add to a scene object: functions to call, and settings that
// have no effect here. After the object is destroyed, no more functions are called.
//
//     ScriptMemory& memory = ScriptMemory::Of(coin);
//     memory.SetCallback(label, "UpdateCallback", function, {Value(5)});     // each frame; a second one is ignored
//     memory.Settings["LightmapIndex"] = 3;
#include "core/weak/WeakToken.h"
#include "engine/render/Collider.h"
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

// Counts the memory of long strings that scripts assign to an object's members: the latest one for each member. A copy
// of the object has its own count.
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

    // The name is UpdateCallback, LateUpdateCallback, FixedUpdateCallback or OnDestroyCallback. When the object's
    // collider touches others, OnContactEnterCallback, OnOverlapStay2DCallback and so on are called, with the other
    // collider as their first argument.
    void SetCallback(EngineObject& part, std::string_view name, const Ref<LuaValue>& function,
                     const std::vector<Value>& arguments);
    void RemoveCallback(EngineObject& part, std::string_view name);
    // Called when a script destroys `part`. Calls its OnDestroyCallback, and removes all of its callbacks.
    void End(EngineObject& part);

    std::map<std::string, Value> Settings;
    LongTexts Texts;
    std::map<std::string, Ref<WeakToken>> Handlers; // for the object's own events; a token removes its handler
    std::vector<std::pair<Ref<LuaValue>, std::string>> Functions; // with the event that each has been added to
    TweenId Moving;

    void Update() override;
    void LateUpdate() override { Call("LateUpdateCallback"); }
    void Destroyed() override;

private:
    struct Callback {
        Handle<EngineObject> part; // what it was set on: the object, or a component
        std::string name;
        Ref<LuaValue> function;
        std::vector<Value> arguments;
    };
    void Call(const std::string& name, const Value& first = {});
    void CallForContacts(const char* step, const std::vector<Handle<Collider>>& others);
    void WatchContacts();

    std::vector<Callback> _callbacks;
    std::vector<Handle<Collider>> _met; // the colliders touched in the last frame
    float _unsteppedSeconds = 0;
};

} // namespace ZodaDerira2
