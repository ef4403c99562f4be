#include "slots/scripts/Globals.h"

#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "slots/scene/SlotEaseType.h"
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/scripts/LuaList.h"

namespace ZodaDerira2 {

// Functions of `Actions` that scripts also call by themselves, and the names that those have.
static constexpr std::pair<const char*, const char*> cFunctions[] = {
    {"BroadCastEvent", "BroadCastEvent"},
    {"ClearWritableModelValue", "ClearWritableModelValue"},
    {"DispatchEvent", "DispatchEvent"},
    {"DontYield", "DontYield"},
    {"DontYieldIEnum", "DontYieldIEnum"},
    {"EvaluateTrigger", "EvaluateTrigger"},
    {"GetDA2Model", "GetDA2Model"},
    {"GetEnumerator", "GetEnumerator"},
    {"GetWritableModelElement", "GetWritableModelElement"},
    {"LogAnalyticEvent", "LogAnalyticEvent"},
    {"RegisterForEvent", "RegisterForEvent"},
    {"RoutineProxy", "GetRoutineRunner"},
    {"SendGenericNetworkRequest", "SendGenericNetworkRequest"},
    {"SerializeModel", "SerializeModel"},
    {"SetWritableModelValue", "SetWritableModelValue"},
    {"UnregisterFromEvent", "UnregisterFromEvent"},
    {"VIPBonusInfo", "GetVIPInfo"},
    {"Wait", "Wait"},
    {"WaitEndOfFrame", "WaitEndOfFrame"},
    {"Yield", "Yield"},
    {"YieldFunc", "YieldFunc"},
    {"YieldIEnum", "YieldIEnum"},
};

void AddGameGlobals(SlotGame& game, LuaScript& script) {
    const auto actions = RefTo(&game.Service<LuaActions>());
    const auto scripts = RefTo(&game.Service<LuaGameScriptsManager>());
    script.SetGuest("Actions", actions);
    for (const auto& [name, method] : cFunctions) script.SetGuest(name, actions, method);
    for (const char* name : {"GetModel", "ResetModel"}) script.SetGuest(name, scripts, name);
    for (const auto& [name, type] : {std::pair("Vector2", &TypeOf<Vec2>()),
                                     {"Vector3", &TypeOf<Vec3>()},
                                     {"Color", &TypeOf<Color>()},
                                     {"SlotEaseType", &TypeOf<SlotEaseType>()},
                                     {"LuaList", &TypeOf<LuaList>()}})
        script.SetGlobal(name, TypeHandle{type});
}

void AddModelGlobals(SlotGame& game, LuaScript& script) {
    const auto actions = RefTo(&game.Service<LuaActions>());
    for (const char* name : {"SetWritableModelValue", "DispatchEvent"}) script.SetGuest(name, actions, name);
    const Ref<LuaValue> function = script.Function("DeserializeResponse");
    if (!function) return;
    const auto hear = [weak = WeakRef<LuaScript>(RefTo(&script)), function](const Value& data) {
        const auto alive = weak.Lock();
        if (!alive) return;
        const auto& reply = data.As<std::vector<Value>>();
        std::string endpoint = ToLower(reply[0].As<std::string>());
        std::ranges::replace_if(
            endpoint, [](char c) { return c == '/' || c == '.'; }, '_');
        alive->Start(function, {endpoint, reply[1]});
    };
    script.RegisterForEvent(std::string(NameOf(CoreEvents::RESPONSE_BEGIN_DESERIALIZE)), function, hear);
}

const Type* FindScriptType(const std::string& name) {
    if (const Type* type = Types::Find(name); type && IsForScripts(*type)) return type;
    for (const Type* type : Types::All())
        if (type->Name() == name && IsForScripts(*type)) return type;
    QzLogger::LogError("LUA", "Failed to find type [{0}]", name);
    return nullptr;
}

} // namespace ZodaDerira2
