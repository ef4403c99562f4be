#include "slots/animation/MoveAssetStrategies.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ScaleAssetStrategy, AViewStrategy, (ScaleAssets), (Set, Do))
QZ_STRATEGY(FadeSpriteRendererStrategy, AViewStrategy, (FadeObject), (FadeEvent))
QZ_STRATEGY(ActivateAssetStrategy, AViewStrategy, (ActivateAssets), (Activate, Deactivate))

void MoveAssetStrategy::Describe(DescriptionOf<MoveAssetStrategy>& type) {
    using Self = MoveAssetStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, MoveAssets, MoveToLocations)
    QZ_EACH(QZ_STRATEGY_METHOD, Set, Do)
    type.Method("MoveToTargetLocation", &Self::MoveToTargetLocation, {"location", "seconds", "easeType"});
}

const SceneObject* MoveAssetStrategy::Location(int32_t index) const {
    return index >= 0 && index < std::ssize(MoveToLocations) ? MoveToLocations[static_cast<size_t>(index)].Get()
                                                             : nullptr;
}

Routine MoveAssetStrategy::Set(Words words) {
    if (const SceneObject* location = Location(Word(words, 0, 1)))
        for (const auto& object : MoveAssets)
            if (object) object->SetWorldPosition(location->WorldPosition());
    co_await NextFrame();
}

Routine MoveAssetStrategy::Do(Words words) {
    const float seconds = Word(words, 0, 0.f);
    const int32_t to = Word(words, 1, 1), from = Word(words, 2, -1);
    const SlotEaseType ease = ParseEase(Word(words, 3, "BackOut"));
    co_await TimeSpan::FromSeconds(Word(words, 4, 0.f));
    std::vector<RoutineId> moving;
    for (const auto& object : MoveAssets) {
        if (!object) continue;
        if (const SceneObject* start = Location(from)) object->SetWorldPosition(start->WorldPosition());
        if (const SceneObject* end = Location(to))
            moving.push_back(StartRoutine(TweenWorldPosition(*object, seconds, end->WorldPosition(), ease)));
    }
    co_await TimeSpan::FromSeconds(seconds);
    for (const RoutineId each : moving) co_await Game().WhenEnded(each); // unfinished tweens would undo the next step
}

Ref<PendingRoutine> MoveAssetStrategy::MoveToTargetLocation(int32_t location, float seconds,
                                                            const std::string& easeType) {
    return New<PendingRoutine>(MoveFirstObject(RefTo(this), location, seconds, ParseEase(easeType)));
}

Routine MoveAssetStrategy::MoveFirstObject(Ref<MoveAssetStrategy> self, int32_t location, float seconds,
                                           SlotEaseType ease) {
    const SceneObject* end = Location(location);
    if (MoveAssets.empty() || !MoveAssets[0] || !end)
        co_await NextFrame();
    else
        co_await TweenWorldPosition(*MoveAssets[0], seconds, end->WorldPosition(), ease);
}

Routine ScaleAssetStrategy::Set(Words words) {
    const float scale = Word(words, 0, 1.f);
    for (const auto& object : ScaleAssets)
        if (object) SetLocalScale(*object, {scale, scale, 1});
    co_await NextFrame();
}

Routine ScaleAssetStrategy::Do(Words words) {
    const float seconds = Word(words, 0, 0.f), to = Word(words, 1, 1.f), from = Word(words, 2, -1.f);
    const SlotEaseType ease = ParseEase(Word(words, 3, "BackOut"));
    co_await TimeSpan::FromSeconds(Word(words, 4, 0.f));
    std::vector<RoutineId> moving;
    for (const auto& object : ScaleAssets) {
        if (!object) continue;
        const Vec3 start = from >= 0 ? Vec3{from, from, 1} : LocalScale(*object);
        moving.push_back(StartRoutine(TweenWholeScale(*object, seconds, start, {to, to, to}, ease)));
    }
    co_await TimeSpan::FromSeconds(seconds);
    for (const RoutineId each : moving) co_await Game().WhenEnded(each); // unfinished tweens would undo the next step
}

Routine FadeSpriteRendererStrategy::FadeEvent(Words words) {
    const float from = Word(words, 0, 0.f), to = Word(words, 1, 1.f), seconds = Word(words, 2, 0.f);
    if (!FadeObject) co_return;
    SetOwnAlpha(*FadeObject, from);
    co_await NextFrame();
    if (FadeObject) co_await FadeOwn(*FadeObject, seconds, from, to);
}

Routine ActivateAssetStrategy::SetAll(bool isActive) {
    for (const auto& object : std::vector(ActivateAssets)) // a copy, because activating an object may change the list
        if (object) object->SetActive(isActive);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
