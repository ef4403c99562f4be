#pragma once
// What scripts do with their machine. Each member is a function of the scripts' table `Actions`, and most are global
// functions, too (Globals.cpp):
//
//     function Bonus()
//       RegisterForEvent("Lamp", function(number) Wait(0.2) DispatchEvent("Lit", number + 1, "long") end)
//       Yield(Reels, "StartSpin")                               -- a method of a strategy, until it is done
//       Actions.RunJsonSequence("Entry", "Shine")               -- lines of the configuration
//       local coin = Actions.AttachObject("fruit", "Prefabs/Coin", "Coin", nil, Vector3(0, 80, 0))
//       YieldIEnum(Actions.Lerp(0, 10, 1, function(width) coin:SetLocalScale(Vector3(width, 1, 1)) end))
//     end
//
// A function that gives a LuaWait lets its caller wait. Those that give a PendingRoutine begin nothing: YieldIEnum,
// DontYieldIEnum and StartRoutine do.
#include "slots/scripts/LuaScript.h"
#include "slots/scripts/Userdata.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

class LuaActions final : public Object {
public:
    static void Describe(DescriptionOf<LuaActions>& type);
    explicit LuaActions(SlotGame& game) : _game(game) {}

    void StopAllRoutines(); // that scripts have started without waiting for them

private:
    using Pending = Ref<PendingRoutine>;
    using Waiting = Ref<LuaWait>;
    using Function = Ref<LuaValue>;

    // Waiting, and routines: LuaActions.cpp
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
    Pending ExecuteRoutine(const Value& script, const Pending& action, const Function& onComplete);
    Waiting DoAction(const Value& scriptRoutine, const Pending& action, const Function& onComplete);
    Waiting RunJsonSequence(const std::string& stage, const std::string& sequence);
    Ref<LuaActions> GetRoutineRunner() { return RefTo(this); }

    // Events, and the machine's values: ModelActions.cpp
    static void DescribeModel(DescriptionOf<LuaActions>& type);
    void RegisterForEvent(const std::string& event, const Function& callback, bool asRoutine);
    void UnregisterFromEvent(const std::string& event, const Function& callback);
    void DispatchEvent(const std::string& event, const Value& data, const std::string& type);
    void SetWritableModelValue(const std::string& key, const Value& value, const std::string& type);
    Value GetWritableModelElement(const std::string& key);
    void ClearWritableModelValue(const std::string& key) { _game.Values.Unset(key); }
    bool EvaluateTrigger(const std::string& key) { return _game.Models.IsTriggered(key); }
    Ref<AModelStrategy> GetDA2Model(const std::string& name);
    std::string SerializeModel(const Value& value);
    void ClaimChips(double amount, bool doober);
    Waiting SendGenericNetworkRequest(const std::string& endpoint, const std::string& data, const std::string& request,
                                      const std::string& type);
    void LogAnalyticEvent(const Rest&) {} // the host counts what happens itself
    void GetVIPInfo() {}                  // no machine knows any

    Ref<LuaScript> Caller() const; // the script that runs now

    SlotGame& _game;
    std::vector<RoutineId> _started;
};

} // namespace ZodaDerira2
