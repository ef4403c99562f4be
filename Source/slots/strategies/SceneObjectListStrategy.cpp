#include "slots/strategies/SceneObjectListStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SceneObjectListStrategy, AViewStrategy, (SceneObjects, StartingIndex, EndingIndex),
            (SetActive, SetAlpha, Fade, SetLocalScale, TweenLocalScale, SetLocalPosition, TweenLocalPosition,
             TweenFromLocalPosition, Flash, StopFlash, PlayAnimation, PlayAnimationAtIndex))

static bool IsTrue(const Words& words, size_t at, std::string_view byDefault) {
    return Word(words, at, byDefault) == "true";
}

// If the word is a single number, it is used for both width and height.
static Vec3 ParseScale(const Words& words, size_t at, Vec3 byDefault) {
    const Vec3 scale = Word(words, at, byDefault);
    const bool isSingleNumber = at < words.size() && words[at].find(',') == std::string::npos;
    return {scale.x, isSingleNumber ? scale.x : scale.y, scale.z};
}

std::vector<SceneObject*> SceneObjectListStrategy::ObjectsBetween(int32_t from, int32_t to) const {
    std::vector<SceneObject*> objects;
    for (int32_t i = std::max(from, 0); i <= std::min(to, LastIndex()); ++i)
        if (SceneObject* object = SceneObjects[static_cast<size_t>(i)].Get()) objects.push_back(object);
    return objects;
}

std::vector<SceneObject*> SceneObjectListStrategy::SelectObjects(const Words& words, size_t at) {
    StartingIndex = std::min(std::max(Word(words, at, 0), 0), LastIndex());
    EndingIndex = std::min(std::max(Word(words, at + 1, LastIndex()), StartingIndex), LastIndex());
    return ObjectsBetween(StartingIndex, EndingIndex);
}

Routine SceneObjectListStrategy::WaitFor(float seconds, std::vector<RoutineId> changes) {
    co_await TimeSpan::FromSeconds(seconds);
    for (const RoutineId each : changes) co_await Game().WhenEnded(each); // unfinished ones would undo the next step
}

Routine SceneObjectListStrategy::SetActive(Words words) {
    if (SceneObjects.empty()) co_return;
    const std::string path = Word(words, 3);
    for (SceneObject* object : SelectObjects(words, 1))
        if (SceneObject* target = path.empty() ? object : object->Find(path)) target->SetActive(IsTrue(words, 0, ""));
    co_await NextFrame();
}

Routine SceneObjectListStrategy::SetAlpha(Words words) {
    if (SceneObjects.empty()) co_return;
    const float alpha = Word(words, 0, 0.0f);
    for (SceneObject* object : SelectObjects(words, 1))
        if (IsTrue(words, 3, "true"))
            ZodaDerira2::SetAlpha(*object, alpha);
        else
            SetOwnAlpha(*object, alpha);
    co_await NextFrame();
}

Routine SceneObjectListStrategy::Fade(Words words) {
    if (SceneObjects.empty()) co_return;
    const float seconds = Word(words, 0, 0.0f);
    const auto fade = IsTrue(words, 5, "true") ? &ZodaDerira2::Fade : &FadeOwn;
    std::vector<RoutineId> fading;
    for (SceneObject* object : SelectObjects(words, 3))
        fading.push_back(StartRoutine(fade(*object, seconds, Word(words, 1, 0.0f), Word(words, 2, 1.0f))));
    co_await WaitFor(seconds, std::move(fading));
}

Routine SceneObjectListStrategy::SetLocalScale(Words words) {
    if (SceneObjects.empty()) co_return;
    const Vec3 scale = ParseScale(words, 0, {1, 1, 1});
    for (SceneObject* object : SelectObjects(words, 1)) ZodaDerira2::SetLocalScale(*object, scale);
    co_await NextFrame();
}

Routine SceneObjectListStrategy::TweenLocalScale(Words words) {
    if (SceneObjects.empty()) co_return;
    const float seconds = Word(words, 0, 0.0f);
    const Vec3 from = ParseScale(words, 1, {0, 0, 1}), to = ParseScale(words, 2, {1, 1, 1});
    const SlotEaseType ease = ParseEase(Word(words, 3), SlotEaseType::BackOut);
    std::vector<RoutineId> scaling;
    for (SceneObject* object : SelectObjects(words, 4))
        scaling.push_back(StartRoutine(TweenWholeScale(*object, seconds, from, to, ease)));
    co_await WaitFor(seconds, std::move(scaling));
}

Routine SceneObjectListStrategy::SetLocalPosition(Words words) {
    if (SceneObjects.empty()) co_return;
    const Vec3 position = Word(words, 0, Vec3());
    for (SceneObject* object : SelectObjects(words, 1)) ZodaDerira2::SetLocalPosition(*object, position);
    co_await NextFrame();
}

Routine SceneObjectListStrategy::TweenLocalPosition(Words words) {
    if (SceneObjects.empty()) co_return;
    const float seconds = Word(words, 0, 0.0f);
    const Vec3 from = Word(words, 1, Vec3()), to = Word(words, 2, Vec3());
    std::vector<RoutineId> moving;
    for (SceneObject* object : SelectObjects(words, 4))
        moving.push_back(
            StartRoutine(ZodaDerira2::TweenLocalPosition(*object, seconds, from, to, ParseEase(Word(words, 3)))));
    co_await WaitFor(seconds, std::move(moving));
}

Routine SceneObjectListStrategy::TweenFromLocalPosition(Words words) {
    const float seconds = Word(words, 0, 0.0f);
    const Vec3 to = Word(words, 1, Vec3());
    std::vector<RoutineId> moving;
    for (SceneObject* object : SelectObjects(words, 3))
        moving.push_back(StartRoutine(
            ZodaDerira2::TweenLocalPosition(*object, seconds, LocalPosition(*object), to, ParseEase(Word(words, 2)))));
    co_await WaitFor(seconds, std::move(moving));
}

Routine SceneObjectListStrategy::Flash(Words words) {
    StopFlash();
    _flashing = StartRoutine(DoFlash(Word(words, 0, true), Word(words, 1, 0.0f), Word(words, 2, 0.0f),
                                     Word(words, 3, 0.0f), Word(words, 4, std::numeric_limits<uint32_t>::max()),
                                     Word(words, 5, 0), Word(words, 6, LastIndex())));
    co_await NextFrame();
}

Routine SceneObjectListStrategy::DoFlash(bool startOn, float delay, float on, float off, uint32_t count, int32_t from,
                                         int32_t to) {
    const auto setActive = [this, from, to](bool isActive) {
        if (from < 0) return;
        for (SceneObject* object : ObjectsBetween(from, to)) object->SetActive(isActive);
    };
    setActive(startOn);
    co_await TimeSpan::FromSeconds(delay);
    for (uint32_t i = 0; i < count; ++i) {
        setActive(true);
        co_await TimeSpan::FromSeconds(on);
        setActive(false);
        co_await TimeSpan::FromSeconds(off);
    }
}

Routine SceneObjectListStrategy::PlayAnimation(Words words) {
    for (SceneObject* object : ObjectsBetween(0, LastIndex())) {
        const SceneObject* target = words.size() > 1 && !words[1].empty() ? object->Find(words[1]) : object;
        if (target && object->IsActive()) ZodaDerira2::PlayAnimation(target->Get<Animator>(), Word(words, 0));
    }
    co_await NextFrame();
}

void SceneObjectListStrategy::PlayAnimationAtIndex(const Words& words) {
    for (SceneObject* object : SelectObjects(words, 1))
        ZodaDerira2::PlayAnimation(object->Get<Animator>(), Word(words, 0));
}

} // namespace ZodaDerira2::Strategies
