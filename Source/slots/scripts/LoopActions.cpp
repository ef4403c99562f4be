// The functions of LuaActions that repeat motions and interpolate numbers over time.
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/SceneObjectFace.h"

namespace ZodaDerira2 {

void LuaActions::DescribeLoops(DescriptionOf<LuaActions>& type) {
    using Self = LuaActions;
    type.Method("StartNLoopsFromSceneObject", &Self::StartNLoops, {"target", "method", "arguments", "count"});
    type.Method("StartInfiniteLoopFromSceneObject", &Self::StartInfiniteLoop, {"target", "method", "arguments"});
    type.Method("StopLoopFromSceneObject",
                static_cast<void (Self::*)(const Ref<SceneObject>&, const std::string&)>(&Self::StopLoop),
                {"target", "method"});
    type.Method("LoopFunc", &Self::LoopFunc, {"key", "target", "method", "count", "arguments"})
        .Defaults({-1, std::vector<Value>()});
    type.Method("Lerp", &Self::LerpNumbers, {"a", "b", "duration", "callback", "ease", "extra"})
        .Defaults({EaseType::Linear, nullptr});
    type.Method("Lerp", &Self::LerpCurve, {"curve", "duration", "callback", "usesCurveTime"}).Defaults({false});
    type.Method("LerpValue", &Self::LerpValue, {"a", "b", "t", "duration", "ease"}).Defaults({EaseType::Linear});
}

// Returns the key of a loop. An object has only one loop per method: a new loop with the same key replaces the old one.
static std::string KeyOf(const Ref<SceneObject>& target, const std::string& method) {
    return std::to_string(InstanceIdOf(*target)) + ":" + method;
}

Ref<PendingRoutine> LuaActions::StartNLoops(const Ref<SceneObject>& target, const std::string& method,
                                            const Ref<LuaValue>& table, int32_t count) {
    std::vector<Value> arguments;
    if (table) arguments = table->As(StorageOf<std::vector<Value>>::cStorage).As<std::vector<Value>>();
    const auto run = [](Ref<LuaActions> self, std::string key, Routine driver) -> Routine {
        self->StopLoop(key);
        const RoutineId id = self->_game.StartRoutine(std::move(driver));
        if (!self->_game.GetWorld().Routines.IsRunning(id)) co_return;
        self->_loops[key] = id;
        co_await self->_game.WhenEnded(id);
    };
    const std::string key = KeyOf(target, method);
    return New<PendingRoutine>(run(RefTo(this), key, Repeat(key, target, method, count, std::move(arguments))));
}

Ref<PendingRoutine> LuaActions::LoopFunc(const std::string& key, const Ref<Object>& target, const std::string& method,
                                         int32_t count, const std::vector<Value>& arguments) {
    return New<PendingRoutine>(Repeat(key, target, method, count, arguments));
}

// Repeats a motion `count` times, or forever if `count` is negative. Ends when the object is destroyed. A motion
// without a duration takes one frame, because the game would hang otherwise.
Routine LuaActions::Repeat(std::string key, Ref<Object> object, std::string method, int32_t count,
                           std::vector<Value> arguments) {
    const auto self = RefTo(this);
    const WeakRef<Object> target = std::exchange(object, nullptr);
    const auto isThere = [&] {
        const auto part = target.Lock().As<EngineObject>();
        return target.IsAlive() && !(part && part->IsDestroyed());
    };
    for (int32_t done = 0; (count < 0 || done < count) && isThere(); ++done) {
        const Value motion = CallMember(Lua(), target.Lock(), method, arguments);
        if (!motion.Is<PendingRoutine>()) throw InvalidOperationException(method + " isn't a motion.");
        const TimeSpan begun = _game.GetWorld().GameTime.Elapsed();
        co_await motion.As<Ref<PendingRoutine>>()->Take();
        if (_game.GetWorld().GameTime.Elapsed() == begun) co_await NextFrame();
    }
    _loops.erase(key);
}

void LuaActions::StopLoop(const Ref<SceneObject>& target, const std::string& method) {
    StopLoop(KeyOf(target, method));
}
void LuaActions::StopLoop(const std::string& key) {
    if (const auto loop = _loops.find(key); loop != _loops.end()) {
        _game.GetWorld().Routines.Stop(loop->second);
        _loops.erase(loop);
    }
}

Ref<PendingRoutine> LuaActions::LerpNumbers(double a, double b, float duration, const Ref<LuaValue>& callback,
                                            EaseType ease, const Value& extra) {
    const auto run = [](World& world, double from, double to, float seconds, Ref<LuaValue> onValue, EaseType easing,
                        Value extraValue) -> Routine {
        for (float passed = 0; passed < seconds; passed += world.FrameSeconds()) {
            const double t = std::clamp(Evaluate(easing, passed, seconds), 0.0f, 1.0f);
            onValue->CallUnlessTooSlow({from + (to - from) * t, extraValue});
            co_await NextFrame();
        }
        onValue->Call({to, extraValue});
    };
    return New<PendingRoutine>(run(_game.GetWorld(), a, b, duration, callback, ease, extra));
}

Ref<PendingRoutine> LuaActions::LerpCurve(const Curve& curve, float duration, const Ref<LuaValue>& callback,
                                          bool usesCurveTime) {
    const auto run = [](World& world, Curve values, float seconds, float length, Ref<LuaValue> onValue) -> Routine {
        for (float passed = 0; passed < seconds; passed += world.FrameSeconds()) {
            onValue->CallUnlessTooSlow({values.At(passed / seconds * length)});
            co_await NextFrame();
        }
        onValue->Call({values.At(length)});
    };
    const float seconds = usesCurveTime ? curve.Length() : duration;
    return New<PendingRoutine>(run(_game.GetWorld(), curve, seconds, usesCurveTime ? seconds : 1, callback));
}

} // namespace ZodaDerira2
