#include "slots/scripts/LuaActions.h"

#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2 {

void LuaActions::Describe(DescriptionOf<LuaActions>& type) {
    using Self = LuaActions;
    type.Method("Wait", &Self::Wait, {"seconds"});
    type.Method("WaitEndOfFrame", &Self::WaitEndOfFrame);
    type.Method("GetEnumerator", &Self::GetEnumerator, {"object", "method", "words"});
    type.Method("Yield", &Self::Yield, {"object", "method", "words"});
    type.Method("YieldIEnum", &Self::YieldIEnum, {"routine"});
    type.Method("YieldFunc", &Self::YieldFunc, {"function"});
    type.Method("DontYield", &Self::DontYield, {"object", "method", "words"});
    type.Method("DontYieldIEnum", &Self::DontYieldIEnum, {"routine"});
    type.Method("CallFunc", &Self::CallFunc, {"function", "arguments"});
    type.Method("StartRoutine", &Self::StartRoutine, {"routine"});
    type.Method("StopRoutine", &Self::StopRoutine, {"id"});
    type.Method("StopRoutine", &Self::StopStarted, {"routine"});
    type.Method("StopAllRoutines", &Self::StopAllRoutines);
    type.Method("ExecuteRoutine", &Self::ExecuteRoutine, {"script", "action", "onComplete"});
    type.Method("DoAction", &Self::DoAction, {"scriptRoutine", "action", "onComplete"});
    type.Method("DoActions", &Self::DoActions, {"scriptRoutine", "actions"});
    type.Method("RunJsonSequence", &Self::RunJsonSequence, {"stage", "sequence"});
    type.Method("GetRoutineRunner", &Self::GetRoutineRunner);
    DescribeModel(type);
    DescribeScene(type);
    DescribeLoops(type);
}

lua_State* LuaActions::Lua() const { return _game.Service<LuaGameScriptsManager>().Lua(); }
Ref<LuaScript> LuaActions::Caller() const { return _game.Service<LuaGameScriptsManager>().CallingScript(); }

static Routine WaitForSeconds(float seconds) { co_await TimeSpan::FromSeconds(seconds); }
static Routine WaitForEndOfFrame() { co_await EndOfFrame(); }
static Routine WaitForFrame() { co_await NextFrame(); }

Ref<LuaWait> LuaActions::Wait(float seconds) { return New<LuaWait>(WaitForSeconds(seconds)); }
Ref<LuaWait> LuaActions::WaitEndOfFrame() { return New<LuaWait>(WaitForEndOfFrame()); }

// Calls a method in the same way as a sequence, and returns its routine without starting it.
Ref<PendingRoutine> LuaActions::GetEnumerator(const Ref<Object>& object, const std::string& name, const Words& words) {
    if (!object) {
        QzLogger::LogError("LUA", "Null strategy calling: {0}", name);
        return {};
    }
    const Method* method = object->GetType().FindMethod(name);
    if (!method || !IsForScripts(object->GetType())) {
        QzLogger::LogError("LUA", "Failed to find: {0}", name);
        return {};
    }
    if (!method->result || method->result->type != &TypeOf<PendingRoutine>()) {
        QzLogger::LogError("LUA", "calling: {0} With Method: {1}, which returns no routine", object->GetType().Name(),
                           name);
        return {};
    }
    std::vector<Value> arguments;
    if (!method->parameters.empty()) arguments.emplace_back(words);
    // Keeps the object alive, because a script may destroy a strategy while its routine runs.
    const auto keep = [](Ref<Object> /*owner*/, Routine routine) -> Routine { co_await std::move(routine); };
    try {
        const auto routine = method->Invoke(*object, arguments).As<Ref<PendingRoutine>>();
        return routine ? New<PendingRoutine>(keep(object, routine->Take())) : routine;
    } catch (const std::exception&) {
        QzLogger::LogError("LUA", "Exception calling: {0} With Method: {1}", object->GetType().Name(), name);
        throw;
    }
}

Ref<LuaWait> LuaActions::Yield(const Ref<Object>& object, const std::string& method, const Words& words) {
    return YieldIEnum(GetEnumerator(object, method, words));
}
Ref<LuaWait> LuaActions::YieldIEnum(const Ref<PendingRoutine>& routine) {
    return New<LuaWait>(routine ? routine->Take() : WaitForFrame()); // waits for one frame if `routine` is null
}

Ref<LuaWait> LuaActions::YieldFunc(const Value& function) {
    const auto run = [](Ref<LuaScript> script, Ref<LuaValue> body, bool isAwaited) -> Routine {
        const Ref<LuaCall> call = script->Start(body, {}, isAwaited);
        while (!script->HasEnded(call)) co_await NextFrame();
    };
    if (function.Is<LuaValue>() && function.As<Ref<LuaValue>>()->IsFunction())
        return New<LuaWait>(run(Caller(), function.As<Ref<LuaValue>>(), Caller()->IsAwaited()));
    QzLogger::LogError("LUA", "The value passed to YieldFunc is not a function");
    return New<LuaWait>(WaitForFrame());
}

void LuaActions::DontYield(const Ref<Object>& object, const std::string& method, const Words& words) {
    if (const auto routine = GetEnumerator(object, method, words)) StartRoutine(routine);
}

void LuaActions::CallFunc(const Ref<LuaValue>& function, const std::vector<Value>& arguments) {
    Caller()->Start(function, arguments);
}

RoutineId LuaActions::StartRoutine(const Ref<PendingRoutine>& routine) {
    if (!routine) return {};
    const RoutineId id = _game.StartRoutine(routine->Take());
    std::erase_if(_started, [&](const Started& known) { return !_game.GetWorld().Routines.IsRunning(known.id); });
    _started.push_back({id, WeakRef<PendingRoutine>(routine)});
    return id;
}

void LuaActions::StopRoutine(RoutineId id) {
    const auto isIt = [&](const Started& known) { return known.id.number == id.number; };
    if (std::erase_if(_started, isIt)) _game.GetWorld().Routines.Stop(id); // scripts can't stop other routines
}

void LuaActions::StopStarted(const Ref<PendingRoutine>& routine) {
    const auto found = std::ranges::find_if(
        _started, [&](const Started& known) { return routine && known.routine.Lock() == routine; });
    if (found != _started.end()) StopRoutine(found->id);
}

void LuaActions::StopAllRoutines() {
    for (const Started& each : std::exchange(_started, {})) _game.GetWorld().Routines.Stop(each.id);
}

static Routine RunThen(Ref<PendingRoutine> action, Ref<LuaValue> onComplete) {
    if (action) co_await SlotGame::CatchAndReport(action->Take());
    if (onComplete) onComplete->Call({action});
}

Ref<PendingRoutine> LuaActions::ExecuteRoutine(const Value&, const Ref<PendingRoutine>& action,
                                               const Ref<LuaValue>& onComplete) {
    return New<PendingRoutine>(RunThen(action, onComplete));
}

Ref<LuaWait> LuaActions::DoAction(const Value&, const Ref<PendingRoutine>& action, const Ref<LuaValue>& onComplete) {
    const Ref<LuaWait> wait = YieldIEnum(action);
    if (onComplete) wait->WhenDone = [script = Caller(), action, onComplete] { script->Start(onComplete, {action}); };
    return wait;
}

Ref<LuaWait> LuaActions::DoActions(const Value&, const std::vector<Ref<PendingRoutine>>& actions) {
    struct Running { // stops the actions if the waiting script ends
        ~Running() {
            for (const RoutineId id : ids) world.Routines.Stop(id);
        }
        World& world;
        const std::vector<RoutineId> ids;
    };
    const auto whenAllEnded = [](SlotGame& game, std::vector<RoutineId> ids) -> Routine {
        const Running running{game.GetWorld(), std::move(ids)};
        for (const RoutineId id : running.ids) co_await game.WhenEnded(id);
    };
    std::vector<RoutineId> running;
    for (const auto& action : actions) running.push_back(StartRoutine(action));
    return New<LuaWait>(whenAllEnded(_game, std::move(running)));
}

Ref<LuaWait> LuaActions::RunJsonSequence(const std::string& stage, const std::string& name) {
    auto* view = _game.Root().GetBelow<GameViewController>();
    const Sequences* sequences = view ? view->SequencesOf(stage) : nullptr;
    if (!sequences) {
        QzLogger::LogError("LUA", "External stage [{0}] not found", stage);
        return {};
    }
    const Ref<Sequence>* sequence = sequences->Find(name);
    if (!sequence) {
        QzLogger::LogError("LUA", "External stage does not contains sequence [{0}] not found", name);
        return {};
    }
    return New<LuaWait>((*sequence)->Run(_game));
}

} // namespace ZodaDerira2
