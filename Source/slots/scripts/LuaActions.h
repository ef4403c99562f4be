#pragma once
// The functions with which scripts control their machine. Scripts call them through the global `Actions`. Most of them
// are also global functions (see Globals.cpp):
//
//     function Bonus()
//       RegisterForEvent("Lamp", function(number) Wait(0.2) DispatchEvent("Lit", number + 1, "long") end)
//       Yield(Reels, "StartSpin")                               -- runs a method of a strategy until it ends
//       Actions.RunJsonSequence("Entry", "Shine")               -- runs a sequence of the stage "Entry"
//       local coin = Actions.AttachObject("fruit", "Prefabs/Coin", "Coin", nil, Vector3(0, 80, 0))
//       YieldIEnum(Actions.Lerp(0, 10, 1, function(width) coin:SetLocalScale(Vector3(width, 1, 1)) end))
//     end
//
// A function that returns a LuaWait makes the calling script wait. A PendingRoutine hasn't started yet: to start it,
// pass it to YieldIEnum, DontYieldIEnum or StartRoutine.
#include "engine/math/Curve.h"
#include "slots/effects/EaseType.h"
#include "slots/scripts/Globals.h"
#include "slots/scripts/Userdata.h"
#include "slots/stages/StageView.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

class LuaActions final : public Object {
public:
    static void Describe(DescriptionOf<LuaActions>& type);
    explicit LuaActions(SlotGame& game) : _game(game) {}

    void StopAllRoutines(); // stops the routines that scripts have started without waiting for them

private:
    using Pending = Ref<PendingRoutine>;
    using Waiting = Ref<LuaWait>;
    using Function = Ref<LuaValue>;

    // Waiting and routines (LuaActions.cpp)
    Waiting Wait(float seconds);
    Waiting WaitEndOfFrame();
    Pending GetEnumerator(const Ref<Object>& object, const std::string& method, const Words& words);
    Waiting Yield(const Ref<Object>& object, const std::string& method, const Words& words);
    Waiting YieldIEnum(const Pending& routine);
    Waiting YieldFunc(const Value& function);
    void DontYield(const Ref<Object>& object, const std::string& method, const Words& words);
    void DontYieldIEnum(const Pending& routine) { StartRoutine(routine); }
    void CallFunc(const Function& function, const std::vector<Value>& arguments);
    RoutineId StartRoutine(const Pending& routine);
    void StopRoutine(RoutineId id);
    void StopStarted(const Pending& routine);
    Pending ExecuteRoutine(const Value& script, const Pending& action, const Function& onComplete);
    Waiting DoAction(const Value& scriptRoutine, const Pending& action, const Function& onComplete);
    Waiting DoActions(const Value& scriptRoutine, const std::vector<Pending>& actions); // waits until all actions end
    Waiting RunJsonSequence(const std::string& stage, const std::string& sequence);
    Ref<LuaActions> GetRoutineRunner() { return RefTo(this); }

    // Events and the machine's values (ModelActions.cpp)
    static void DescribeModel(DescriptionOf<LuaActions>& type);
    void RegisterForEvent(const std::string& event, const Function& callback, bool asRoutine);
    void UnregisterFromEvent(const std::string& event, const Function& callback);
    void DispatchEvent(const std::string& event, const Value& data, const std::string& type);
    void SetWritableModelValue(const std::string& key, const Value& value, const std::string& type);
    Value GetWritableModelElement(const std::string& key);
    void ClearWritableModelValue(const std::string& key) { _game.Values.Unset(key); }
    bool EvaluateTrigger(const std::string& key) { return _game.Models.IsTriggered(key); }
    Ref<AModelStrategy> GetDA2Model(const std::string& name);
    std::string SerializeModel(const VariadicArguments& values);
    void ClaimChips(double amount, bool doober);
    Waiting SendGenericNetworkRequest(const std::string& endpoint, const std::string& data, const std::string& request,
                                      const std::string& type);
    void LogAnalyticEvent(const VariadicArguments&) {} // does nothing: the host records statistics itself
    void GetVIPInfo() {}                               // returns nil: machines don't know the VIP tier
    Ref<Object> GetPlayerPrefsManager();
    void RegisterTypeByString(const std::string& name) { FindScriptType(name); } // only logs an error for unknown types

    // Objects, assets and strategies (SceneActions.cpp)
    static void DescribeScene(DescriptionOf<LuaActions>& type);
    Ref<SceneObject> GetObjectWithTag(const std::string& tag, const std::string& child);
    Ref<SceneObject> GetObjectByTagInParent(const std::string& tag, const Ref<SceneObject>& parent);
    Waiting LoadAssetFromBundle(const std::string& bundle, const std::string& path, const Function& callback);
    Waiting AttachObject(const std::string& bundle, const std::string& path, const std::string& name,
                         const Ref<SceneObject>& parent, Vec3 position, bool useLocal, const Function& callback,
                         std::optional<Vec3> rotation, std::optional<Vec3> scale);
    Ref<SceneObject> CopyTagged(const std::string& tag, const std::string& newTag, const Ref<SceneObject>& parent,
                                std::optional<Vec3> position, std::optional<Vec3> scale);
    Ref<SceneObject> CopyObject(const Ref<SceneObject>& object, const std::string& newTag,
                                const Ref<SceneObject>& parent, Vec3 position);
    Waiting DestroyObject(const Ref<SceneObject>& object, float delay, const Function& callback, bool tearsDownEvents);
    Waiting DestroyEngineObject(const Ref<Object>& object, float delay, const Function& callback);
    void LinkTagsWithExisitingStrategies(const Words& tags);
    Ref<AViewStrategy> CreateViewStrategy(const std::string& name, const std::string& type, bool shouldOverwrite);
    void DestroyViewStrategyByName(const std::string& name);
    void DestroyViewStrategy(const Ref<AViewStrategy>& strategy);
    Ref<AViewStrategy> GetViewStrategy(const std::string& name);
    StageView& View() const;
    SceneObject& ParentOf(const Ref<SceneObject>& wanted) const; // the machine's view if `wanted` is null

    // Repeated motions and interpolated numbers (LoopActions.cpp)
    static void DescribeLoops(DescriptionOf<LuaActions>& type);
    Pending StartNLoops(const Ref<SceneObject>& target, const std::string& method, const Function& arguments,
                        int32_t count);
    Pending StartInfiniteLoop(const Ref<SceneObject>& target, const std::string& method, const Function& arguments) {
        return StartNLoops(target, method, arguments, cForEver);
    }
    void StopLoop(const Ref<SceneObject>& target, const std::string& method);
    Pending LoopFunc(const std::string& key, const Ref<Object>& target, const std::string& method, int32_t count,
                     const std::vector<Value>& arguments);
    Pending LerpNumbers(double a, double b, float duration, const Function& callback, EaseType ease,
                        const Value& extra);
    Pending LerpCurve(const Curve& curve, float duration, const Function& callback, bool usesCurveTime);
    float LerpValue(float a, float b, float t, float duration, EaseType ease) {
        return Lerp(a, b, Evaluate(ease, t, duration));
    }
    static constexpr int32_t cForEver = -1;
    Routine Repeat(std::string key, Ref<Object> target, std::string method, int32_t count,
                   std::vector<Value> arguments);
    void StopLoop(const std::string& key);

    Ref<LuaScript> Caller() const; // the running script
    lua_State* Lua() const;

    SlotGame& _game;
    struct Started {
        RoutineId id;
        WeakRef<PendingRoutine> routine;
    };
    std::vector<Started> _started;
    std::map<std::string, RoutineId> _loops; // running loops, by object and method
};

} // namespace ZodaDerira2
