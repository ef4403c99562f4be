#pragma once
// What scripts have told an object to remember: functions to call, and settings that nothing here shows. It ends with
// the object, and with it all that it calls.
//
//     ScriptMemory& memory = ScriptMemory::Of(coin);
//     memory.SetCallback("UpdateCallback", function, {Value(5)});     // each frame; the first one of a name stays
//     memory.Settings["LightmapIndex"] = 3;
#include "core/weak/WeakToken.h"
#include "engine/render/Collider.h"
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

class ScriptMemory final : public Component {
public:
    static void Describe(DescriptionOf<ScriptMemory>& type);
    static ScriptMemory& Of(SceneObject& object);

    // UpdateCallback, LateUpdateCallback, FixedUpdateCallback, OnDestroyCallback; and for what the object's collider
    // meets, with that first: OnContactEnterCallback, OnOverlapStay2DCallback …
    void SetCallback(const std::string& name, const Ref<LuaValue>& function, const std::vector<Value>& arguments);
    void RemoveCallback(const std::string& name) { _callbacks.erase(name); }

    std::map<std::string, Value> Settings;
    std::map<std::string, KeptMemory, std::less<>> Texts; // the long ones that each of its members was given last
    std::map<std::string, Ref<WeakToken>> Handlers;       // of the object's own events; a token takes its one back
    std::vector<std::pair<Ref<LuaValue>, std::string>> Functions; // with the event that each has been added to
    TweenId Moving;

    void Update() override;
    void LateUpdate() override { Call("LateUpdateCallback"); }
    void Destroyed() override;

private:
    struct Callback {
        Ref<LuaValue> function;
        std::vector<Value> arguments;
    };
    void Call(const std::string& name, const Value& first = {});
    void CallForContacts(const char* step, const std::vector<Handle<Collider>>& others);
    void WatchContacts();

    std::map<std::string, Callback> _callbacks;
    std::vector<Handle<Collider>> _met; // in the last frame
    float _unsteppedSeconds = 0;
};

} // namespace ZodaDerira2
