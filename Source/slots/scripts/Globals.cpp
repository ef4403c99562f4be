#include "slots/scripts/Globals.h"

#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/WagerController.h"
#include "slots/scene/SlotEaseType.h"
#include "slots/screens/DragSlider.h"
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/scripts/LuaList.h"
#include "slots/scripts/NumberFormatter.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/scripts/ScriptPicture.h"
#include "slots/scripts/ServiceFaces.h"
#include "slots/scripts/TagActions.h"
#include "slots/scripts/ValueFaces.h"
#include "slots/wins/WinCelebrationProxy.h"

namespace ZodaDerira2 {

// Functions of `Actions` that are also global functions.
static constexpr const char* cFunctions[] = {"BroadCastEvent",
                                             "ClearWritableModelValue",
                                             "CreateViewStrategy",
                                             "DestroyViewStrategy",
                                             "DestroyViewStrategyByName",
                                             "DispatchEvent",
                                             "DontYield",
                                             "DontYieldIEnum",
                                             "EvaluateTrigger",
                                             "GetDA2Model",
                                             "GetEnumerator",
                                             "GetObjectByTagInParent",
                                             "GetObjectWithTag",
                                             "GetPlayerPrefsManager",
                                             "GetViewStrategy",
                                             "GetWritableModelElement",
                                             "LoadAssetFromBundle",
                                             "LogAnalyticEvent",
                                             "RegisterForEvent",
                                             "RegisterTypeByString",
                                             "SendGenericNetworkRequest",
                                             "SerializeModel",
                                             "SetWritableModelValue",
                                             "StartInfiniteLoopFromSceneObject",
                                             "StartNLoopsFromSceneObject",
                                             "UnregisterFromEvent",
                                             "Wait",
                                             "WaitEndOfFrame",
                                             "Yield",
                                             "YieldFunc",
                                             "YieldIEnum"};
// Global functions that have a different name in `Actions`: the global name, then the name in `Actions`.
static constexpr std::pair<const char*, const char*> cRenamed[] = {
    {"RoutineProxy", "GetRoutineRunner"}, {"StopLoop", "StopLoopFromSceneObject"}, {"VIPBonusInfo", "GetVIPInfo"}};

// Services of the machine, by the names of their global variables.
template<class T> static Ref<Object> ServiceOf(SlotGame& game) { return RefTo(&game.Service<T>()); }
static constexpr std::pair<const char*, Ref<Object> (*)(SlotGame&)> cServices[] = {
    {"Actions", &ServiceOf<LuaActions>},
    {"AnimatorActions", &ServiceOf<TagActions>},
    {"CelebrationProxy", &ServiceOf<WinCelebrationProxy>},
    {"ClaimUtil", &ServiceOf<CurrencyClaimer>},
    {"NTierProgressiveController", &ServiceOf<NTierProgressiveController>},
    {"SceneObject", &ServiceOf<SceneObjectMaker>},
    {"SetTextAction", &ServiceOf<TagActions>},
    {"Time", &ServiceOf<LuaTime>},
    {"WagerController", &ServiceOf<WagerController>}};

static constexpr std::pair<const char*, const Type*> cTypes[] = {{"Color", &TypeOf<Color>()},
                                                                 {"CurrencyType", &TypeOf<CurrencyType>()},
                                                                 {"EaseType", &TypeOf<EaseType>()},
                                                                 {"Guid", &TypeOf<GuidFace>()},
                                                                 {"LuaList", &TypeOf<LuaList>()},
                                                                 {"NumberFormatter", &TypeOf<LuaNumberFormatter>()},
                                                                 {"Object", &TypeOf<ObjectFace>()},
                                                                 {"Rect", &TypeOf<Rect>()},
                                                                 {"SlotEaseType", &TypeOf<SlotEaseType>()},
                                                                 {"Sprite", &TypeOf<SpriteMaker>()},
                                                                 {"Texture2D", &TypeOf<TextureMaker>()},
                                                                 {"Vector2", &TypeOf<Vec2>()},
                                                                 {"Vector3", &TypeOf<Vec3>()}};

void AddGameGlobals(SlotGame& game, LuaScript& script) {
    const auto actions = ServiceOf<LuaActions>(game), scripts = ServiceOf<LuaGameScriptsManager>(game);
    for (const char* name : cFunctions) script.SetWeakGlobal(name, actions, name);
    for (const auto& [name, method] : cRenamed) script.SetWeakGlobal(name, actions, method);
    for (const char* name : {"GetModel", "ResetModel"}) script.SetWeakGlobal(name, scripts, name);
    for (const auto& [name, service] : cServices) script.SetWeakGlobal(name, service(game));
    for (const auto& [name, type] : cTypes) script.SetGlobal(name, TypeHandle{type});
}

void AddModelGlobals(SlotGame& game, LuaScript& script) {
    for (const char* name : {"SetWritableModelValue", "DispatchEvent"})
        script.SetWeakGlobal(name, ServiceOf<LuaActions>(game), name);
    const Ref<LuaValue> function = script.Function("DeserializeResponse");
    if (!function) return;
    const auto onReply = [script = WeakTo(&script), function](const Value& data) {
        const auto& reply = data.As<std::vector<Value>>();
        std::string endpoint = ToLower(reply[0].As<std::string>());
        std::ranges::replace_if(
            endpoint, [](char c) { return c == '/' || c == '.'; }, '_');
        if (const auto alive = script.Lock()) alive->Start(function, {endpoint, reply[1]});
    };
    script.RegisterForEvent(std::string(NameOf(CoreEvents::RESPONSE_BEGIN_DESERIALIZE)), function, onReply);
}

const Type* TryFindScriptType(const std::string& name) {
    if (name == "Slider") return &TypeOf<DragSlider>(); // not the Slider of the program's own screens
    if (const Type* type = Types::Find(name); type && IsForScripts(*type)) return type;
    for (const Type* type : Types::All())
        if (type->Name() == name && IsForScripts(*type)) return type;
    return nullptr;
}

const Type* FindScriptType(const std::string& name) {
    const Type* type = TryFindScriptType(name);
    if (!type) QzLogger::LogError("LUA", "Failed to find type [{0}]", name);
    return type;
}

} // namespace ZodaDerira2
