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

void ScriptMemory::SetCallback(const std::string& name, const Ref<LuaValue>& function,
                               const std::vector<Value>& arguments) {
    RequireFunction(function);
    const auto known = _callbacks.find(name);
    if (known != _callbacks.end() && !known->second.function->CanRun()) _callbacks.erase(known); // of an earlier stage
    _callbacks.try_emplace(name, function, arguments);
}

void ScriptMemory::Call(const std::string& name, const Value& first) {
    const auto found = _callbacks.find(name);
    if (found == _callbacks.end()) return;
    const Callback callback = found->second; // a copy, because the function may remove it
    std::vector<Value> arguments = callback.arguments;
    if (!first.IsEmpty()) arguments.insert(arguments.begin(), first);
    callback.function->CallEachFrame(arguments);
}

void ScriptMemory::Update() {
    static constexpr float cStep = 0.02f; // seconds between two calls of FixedUpdateCallback
    static constexpr int32_t cMaxSteps = 10;
    Call("UpdateCallback");
    _unsteppedSeconds = std::min(_unsteppedSeconds + GetWorld().FrameSeconds(), cMaxSteps * cStep);
    for (; _unsteppedSeconds >= cStep; _unsteppedSeconds -= cStep) Call("FixedUpdateCallback");
    WatchContacts();
}

void ScriptMemory::Destroyed() {
    Call("OnDestroyCallback");
    _callbacks.clear();
    Texts = {};
}

// Objects don't push each other away here, so contacts and overlaps are the same.
void ScriptMemory::CallForContacts(const char* step, const std::vector<Handle<Collider>>& others) {
    for (const Handle<Collider>& other : others)
        for (const char* kind : {"OnContact", "OnOverlap"})
            for (const char* space : {"", "2D"})
                if (other) Call(std::string(kind) + step + space + "Callback", RefTo(other.Get()));
}

void ScriptMemory::WatchContacts() {
    const bool isWatched = std::ranges::any_of(_callbacks, [](const auto& callback) {
        return callback.first.starts_with("OnContact") || callback.first.starts_with("OnOverlap");
    });
    const auto* own = isWatched ? Owner().Get<Collider>() : nullptr;
    if (!own) return;
    std::vector<Handle<Collider>> met, entered, staying;
    for (Collider* other : Overlapping(*own)) met.emplace_back(other);
    const auto has = [](const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); };
    for (const auto& other : met) (has(_met, other) ? staying : entered).push_back(other);
    std::erase_if(_met, [&](const auto& other) { return has(met, other); });
    const auto left = std::exchange(_met, met);
    CallForContacts("Enter", entered);
    CallForContacts("Stay", staying);
    CallForContacts("Exit", left);
}

} // namespace ZodaDerira2
