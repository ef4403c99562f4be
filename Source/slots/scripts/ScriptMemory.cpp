#include "slots/scripts/ScriptMemory.h"

namespace ZodaDerira2 {

void ScriptMemory::Describe(DescriptionOf<ScriptMemory>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("Texts", &ScriptMemory::Texts);
}

ScriptMemory& ScriptMemory::Of(SceneObject& object) {
    auto* own = object.Get<ScriptMemory>();
    return own ? *own : object.Add<ScriptMemory>();
}

void ScriptMemory::SetCallback(EngineObject& part, std::string_view name, const Ref<LuaValue>& function,
                               const std::vector<Value>& arguments) {
    RequireFunction(function);
    std::erase_if(_callbacks, [](const Callback& each) { return !each.function->CanRun(); }); // from ended scripts
    const auto isSame = [&](const Callback& each) { return each.part.Get() == &part && each.name == name; };
    if (std::ranges::none_of(_callbacks, isSame)) _callbacks.push_back({&part, std::string(name), function, arguments});
}

void ScriptMemory::RemoveCallback(EngineObject& part, std::string_view name) {
    std::erase_if(_callbacks, [&](const Callback& each) { return each.part.Get() == &part && each.name == name; });
}

void ScriptMemory::EndCallbacksOf(EngineObject& part) {
    const auto isOfPart = [&](const Callback& each) { return each.part.Get() == &part; };
    std::vector<Callback> ended; // copies, because an OnDestroyCallback may add callbacks
    std::ranges::copy_if(_callbacks, std::back_inserter(ended), isOfPart);
    std::erase_if(_callbacks, isOfPart);
    for (const Callback& each : ended)
        if (each.name == "OnDestroyCallback") each.function->CallUnlessTooSlow(each.arguments);
}

void ScriptMemory::Call(const std::string& name, const Value& first) {
    std::vector<Callback> called; // copies, because a function may remove them
    std::ranges::copy_if(_callbacks, std::back_inserter(called), [&](const auto& each) { return each.name == name; });
    for (Callback& each : called) {
        if (!first.IsEmpty()) each.arguments.insert(each.arguments.begin(), first);
        each.function->CallUnlessTooSlow(each.arguments);
    }
}

void ScriptMemory::Update() {
    static constexpr float cStep = 0.02f; // seconds between two calls of FixedUpdateCallback
    static constexpr int32_t cMaxSteps = 10;
    Call("UpdateCallback");
    _unsteppedSeconds = std::min(_unsteppedSeconds + GetWorld().FrameSeconds(), cMaxSteps * cStep);
    for (; _unsteppedSeconds >= cStep; _unsteppedSeconds -= cStep) Call("FixedUpdateCallback");
    NotifyContacts();
}

void ScriptMemory::Destroyed() {
    Call("OnDestroyCallback");
    _callbacks.clear();
    Settings.clear(); // a setting may refer to the object and keep it alive
    Texts = {};
}

// Calls the callbacks for both contacts and overlaps. They are the same here, because colliding objects don't push each
// other away.
void ScriptMemory::CallForContacts(const char* step, const std::vector<Handle<Collider>>& others) {
    for (const Handle<Collider>& other : others)
        for (const char* kind : {"OnContact", "OnOverlap"})
            for (const char* space : {"", "2D"})
                if (other) Call(std::string(kind) + step + space + "Callback", RefTo(other.Get()));
}

void ScriptMemory::NotifyContacts() {
    const bool isWatched = std::ranges::any_of(_callbacks, [](const auto& callback) {
        return callback.name.starts_with("OnContact") || callback.name.starts_with("OnOverlap");
    });
    const auto* own = isWatched ? Owner().Get<Collider>() : nullptr;
    if (!own) return;
    std::vector<Handle<Collider>> touching, entered, staying;
    for (Collider* other : FindOverlapping(*own)) touching.emplace_back(other);
    const auto has = [](const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); };
    for (const auto& other : touching) (has(_touched, other) ? staying : entered).push_back(other);
    std::erase_if(_touched, [&](const auto& other) { return has(touching, other); });
    const auto left = std::exchange(_touched, touching);
    CallForContacts("Enter", entered);
    CallForContacts("Stay", staying);
    CallForContacts("Exit", left);
}

} // namespace ZodaDerira2
