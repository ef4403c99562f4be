#include "slots/scripts/Globals.h"

#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/scene/SlotEaseType.h"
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

// Functions of `Actions` that scripts also call by themselves, and the names that those have.
static constexpr std::pair<const char*, const char*> cFunctions[] = {
    {"BroadCastEvent", "BroadCastEvent"},
    {"ClearWritableModelValue", "ClearWritableModelValue"},
    {"CreateViewStrategy", "CreateViewStrategy"},
    {"DestroyViewStrategy", "DestroyViewStrategy"},
    {"DestroyViewStrategyByName", "DestroyViewStrategyByName"},
    {"DispatchEvent", "DispatchEvent"},
    {"DontYield", "DontYield"},
    {"DontYieldIEnum", "DontYieldIEnum"},
    {"EvaluateTrigger", "EvaluateTrigger"},
    {"GetDA2Model", "GetDA2Model"},
    {"GetEnumerator", "GetEnumerator"},
    {"GetPlayerPrefsManager", "GetPlayerPrefsManager"},
    {"GetObjectByTagInParent", "GetObjectByTagInParent"},
    {"GetObjectWithTag", "GetObjectWithTag"},
    {"GetViewStrategy", "GetViewStrategy"},
    {"GetWritableModelElement", "GetWritableModelElement"},
    {"LogAnalyticEvent", "LogAnalyticEvent"},
    {"LoadAssetFromBundle", "LoadAssetFromBundle"},
    {"RegisterForEvent", "RegisterForEvent"},
    {"RoutineProxy", "GetRoutineRunner"},
    {"SendGenericNetworkRequest", "SendGenericNetworkRequest"},
    {"SerializeModel", "SerializeModel"},
    {"SetWritableModelValue", "SetWritableModelValue"},
    {"StartInfiniteLoopFromSceneObject", "StartInfiniteLoopFromSceneObject"},
    {"StartNLoopsFromSceneObject", "StartNLoopsFromSceneObject"},
    {"StopLoop", "StopLoopFromSceneObject"},
    {"RegisterTypeByString", "RegisterTypeByString"},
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
    for (const char* name : {"AnimatorActions", "SetTextAction"})
        script.SetGuest(name, RefTo(&game.Service<TagActions>()));
    script.SetGuest("SceneObject", RefTo(&game.Service<SceneObjectMaker>()));
    script.SetGuest("Time", RefTo(&game.Service<LuaTime>()));
    script.SetGuest("ClaimUtil", RefTo(&game.Service<CurrencyClaimer>()));
    script.SetGuest("NTierProgressiveController", RefTo(&game.Service<NTierProgressiveController>()));
    script.SetGuest("WagerController", RefTo(&game.Service<WagerController>()));
    script.SetGuest("CelebrationProxy", RefTo(&game.Service<WinCelebrationProxy>()));
    for (const char* name : {"GetModel", "ResetModel"}) script.SetGuest(name, scripts, name);
    static constexpr std::pair<const char*, const Type*> cTypes[] = {
        {"Vector2", &TypeOf<Vec2>()},
        {"Vector3", &TypeOf<Vec3>()},
        {"Color", &TypeOf<Color>()},
        {"Rect", &TypeOf<Rect>()},
        {"Guid", &TypeOf<GuidFace>()},
        {"Object", &TypeOf<ObjectFace>()},
        {"LuaList", &TypeOf<LuaList>()},
        {"Sprite", &TypeOf<SpriteMaker>()},
        {"Texture2D", &TypeOf<TextureMaker>()},
        {"CurrencyType", &TypeOf<CurrencyType>()},
        {"SlotEaseType", &TypeOf<SlotEaseType>()},
        {"EaseType", &TypeOf<EaseType>()},
        {"NumberFormatter", &TypeOf<LuaNumberFormatter>()}};
    for (const auto& [name, type] : cTypes) script.SetGlobal(name, TypeHandle{type});
}

void AddModelGlobals(SlotGame& game, LuaScript& script) {
    const auto actions = RefTo(&game.Service<LuaActions>());
    for (const char* name : {"SetWritableModelValue", "DispatchEvent"}) script.SetGuest(name, actions, name);
    const Ref<LuaValue> function = script.Function("DeserializeResponse");
    if (!function) return;
    const auto hear = [script = WeakTo(&script), function](const Value& data) {
        const auto& reply = data.As<std::vector<Value>>();
        std::string endpoint = ToLower(reply[0].As<std::string>());
        std::ranges::replace_if(
            endpoint, [](char c) { return c == '/' || c == '.'; }, '_');
        if (const auto alive = script.Lock()) alive->Start(function, {endpoint, reply[1]});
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
