// The members of SceneObjectFace that animate objects over time, and that count up numbers in their texts.
#include "slots/effects/EaseType.h"
#include "slots/scene/NumberTexts.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/LuaScript.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

namespace {

using Self = Ref<SceneObject>;
using Pending = Ref<PendingRoutine>;

// A property of an object that can be animated.
struct AnimatedProperty {
    Vec3 (*get)(const SceneObject&);
    void (*set)(SceneObject&, Vec3);
};
constexpr AnimatedProperty cLocalPosition{&LocalPosition, &SetLocalPosition};
constexpr AnimatedProperty cWorldPosition{[](const SceneObject& o) { return o.WorldPosition(); },
                                          [](SceneObject& o, Vec3 to) { o.SetWorldPosition(to); }};
constexpr AnimatedProperty cLocalTurn{[](const SceneObject& o) { return o.Place.turn; },
                                      [](SceneObject& o, Vec3 to) { o.Place.turn = to; }};
constexpr AnimatedProperty cWorldTurn{[](const SceneObject& o) { return o.ToWorld().Angles(); }, &SetWorldTurn};
constexpr AnimatedProperty cLocalScale{&LocalScale, &SetLocalScale};

// Tweens. The script either continues immediately or waits for the end. If the script ends first, the tween goes on.

Routine RunTween(Handle<SceneObject> object, AnimatedProperty property, Vec3 to, float seconds, SlotEaseType ease) {
    const Vec3 from = property.get(*object);
    World& world = *object->GetWorld();
    for (float passed = 0; object && passed < seconds; passed += world.FrameSeconds()) {
        property.set(*object, Lerp(from, to, Evaluate(ease, passed / seconds)));
        co_await NextFrame();
    }
    if (object) property.set(*object, ease == SlotEaseType::Punch ? from : to);
}

Ref<LuaWait> StartTween(const Self& self, Routine routine, bool waits) {
    SlotGame& game = SlotGame::Of(*self); // throws for an asset that isn't in the machine yet
    const RoutineId tween = game.StartRoutine(std::move(routine));
    return waits ? New<LuaWait>(game.WhenEnded(tween)) : nullptr;
}

template<const AnimatedProperty& cProperty>
Ref<LuaWait> MoveTo(const Self& self, const Vec3& to, float seconds, bool waits, bool isRelative, SlotEaseType ease) {
    const Vec3 target = isRelative ? cProperty.get(*self) + to : to;
    return StartTween(self, RunTween(self.Get(), cProperty, target, seconds, ease), waits);
}
template<const AnimatedProperty& cProperty>
Ref<LuaWait> TurnTo(const Self& self, const Vec3& to, float seconds, bool waits) {
    return StartTween(self, RunTween(self.Get(), cProperty, to, seconds, SlotEaseType::QuadOut), waits);
}
Ref<LuaWait> ScaleTo(const Self& self, float seconds, const Vec3& to, SlotEaseType ease, bool waits) {
    return StartTween(self, RunTween(self.Get(), cLocalScale, to, seconds, ease), waits);
}

// Motions. Each function returns a routine that hasn't started yet. LoopActions.cpp repeats these routines.

Routine RunChange(Handle<SceneObject> object, AnimatedProperty property, Vec3 by, double seconds, EaseType ease) {
    if (!object) co_return;
    const Vec3 from = property.get(*object), to = from + by;
    World& world = SlotGame::Of(*object).GetWorld();
    const auto duration = static_cast<float>(seconds);
    for (float passed = 0; object && passed <= duration; co_await EndOfFrame()) {
        passed += world.FrameSeconds();
        property.set(*object, Lerp(from, to, std::clamp(Evaluate(ease, passed, duration), 0.0f, 1.0f)));
    }
    if (object) property.set(*object, to);
}
template<const AnimatedProperty& cProperty>
Pending ChangeBy(const Self& self, const Vec3& by, double seconds, EaseType ease, const Self& target) {
    return New<PendingRoutine>(RunChange(target ? target.Get() : self.Get(), cProperty, by, seconds, ease));
}

Routine RunTravel(Handle<SceneObject> object, AnimatedProperty property, std::optional<Vec3> direction, double speed,
                  double seconds) {
    if (!object) co_return;
    const Vec3 along = direction ? *direction : Matrix::Turned(object->ToWorld().Angles()).z.Xyz();
    World& world = SlotGame::Of(*object).GetWorld();
    for (double passed = 0; object && passed <= seconds; co_await EndOfFrame()) {
        passed += world.FrameSeconds();
        property.set(*object, property.get(*object) + along * (static_cast<float>(speed) * world.FrameSeconds()));
    }
}
template<const AnimatedProperty& cProperty>
Pending Travel(const Self& self, const Vec3& direction, double speed, double seconds, const Self& target) {
    return New<PendingRoutine>(RunTravel(target ? target.Get() : self.Get(), cProperty, direction, speed, seconds));
}
Pending TravelForward(const Self& self, double speed, double seconds, const Self& target) {
    return New<PendingRoutine>(
        RunTravel(target ? target.Get() : self.Get(), cLocalPosition, std::nullopt, speed, seconds));
}
Pending TravelIntoDepth(const Self& self, double speed, double seconds, const Self& target) {
    return Travel<cWorldPosition>(self, {0, 0, 1}, speed, seconds, target);
}

// Counting.

// Stores the routine of RollUpText on an object. The routine stops when RollUpText is called again, or when the object
// is destroyed.
struct Counting final : Component {
    static void Describe(DescriptionOf<Counting>& type) {
        type.Base<Component>();
        type.Constructor<>();
    }
    RoutineId routine;
};

std::string NumberIn(const std::string& display, int64_t number, int32_t form) {
    static constexpr int32_t cWhole = 1, cAllDigits = -1;
    const std::string text = FormatNumberToCharacters(number, form == cWhole ? cAllDigits : form);
    return FormatOrRaw(display, text);
}

Routine Count(Handle<SceneObject> object, std::string display, int64_t from, int64_t to, float seconds, float delay,
              int32_t form) {
    World& world = *object->GetWorld();
    SetText(*object, FormatOrRaw(display, from ? FormatNumberToCharacters(from, 4) : std::string()));
    co_await TimeSpan::FromSeconds(delay);
    for (float passed = world.FrameSeconds(); object && passed < seconds; passed += world.FrameSeconds()) {
        const double share = static_cast<double>(passed) / seconds;
        SetText(*object, NumberIn(display, from + static_cast<int64_t>(static_cast<double>(to - from) * share), form));
        co_await NextFrame();
    }
    if (object) SetText(*object, NumberIn(display, to, form));
}

Ref<LuaWait> RollUpText(const Self& self, const std::string& display, int64_t from, int64_t to, float seconds,
                        float delay, int32_t form, bool waits) {
    SlotGame& game = SlotGame::Of(*self);
    auto* own = self->Get<Counting>();
    Counting& counting = own ? *own : self->Add<Counting>();
    game.GetWorld().Routines.Stop(counting.routine);
    counting.routine = game.StartRoutine(Count(self.Get(), display, from, to, seconds, delay, form));
    return waits ? New<LuaWait>(game.WhenEnded(counting.routine)) : nullptr;
}

void RollUpTextInstant(const Self& self, const std::string& display, int64_t to, int32_t) {
    if (auto* counting = self->Get<Counting>()) counting->GetWorld().Routines.Stop(counting->routine);
    SetText(*self, NumberIn(display, to, 1));
}

} // namespace

void SceneObjectFace::DescribeMotions(DescriptionOf<SceneObjectFace>& type) {
    const std::vector<std::string> cMove{"self", "to", "duration", "waits", "isRelative", "ease"};
    type.Method("PositionTo", &MoveTo<cWorldPosition>, cMove).Defaults({false, false, SlotEaseType::Linear});
    type.Method("LocalPositionTo", &MoveTo<cLocalPosition>, cMove).Defaults({false, false, SlotEaseType::Linear});
    type.Method("RotationTo", &TurnTo<cWorldTurn>, {"self", "to", "duration", "waits"}).Defaults({false});
    type.Method("LocalRotationTo", &TurnTo<cLocalTurn>, {"self", "to", "duration", "waits"}).Defaults({false});
    type.Method("TweenLocalScaleTo", &ScaleTo, {"self", "duration", "to", "ease", "waits"})
        .Defaults({SlotEaseType::Linear, false});

    const std::vector<std::string> cChangeBy{"self", "by", "duration", "ease", "target"};
    type.Method("LocalRotateToLoop", &ChangeBy<cLocalTurn>, cChangeBy);
    type.Method("WorldSpaceRotateToLoop", &ChangeBy<cWorldTurn>, cChangeBy);
    type.Method("LocalTranslateToLoop", &ChangeBy<cLocalPosition>, cChangeBy);
    type.Method("WorldSpaceTranslateToLoop", &ChangeBy<cWorldPosition>, cChangeBy);
    const std::vector<std::string> cTravel{"self", "direction", "velocity", "duration", "target"};
    type.Method("LocalTranslateTowardsLoop", &Travel<cLocalPosition>, cTravel);
    type.Method("WorldSpaceTranslateTowardsLoop", &Travel<cWorldPosition>, cTravel);
    type.Method("LocalTranslateForwardLoop", &TravelForward, {"self", "velocity", "duration", "target"});
    type.Method("WorldSpaceTranslateForwardLoop", &TravelIntoDepth, {"self", "velocity", "duration", "target"});

    type.Method("RollUpText", &RollUpText,
                {"self", "display", "from", "to", "duration", "delay", "formatting", "waits"})
        .Defaults({0.0f, 1, true});
    type.Method("RollUpTextInstant", &RollUpTextInstant, {"self", "display", "to", "formatting"}).Defaults({1});
}

} // namespace ZodaDerira2
