#include "slots/animation/AnimationControllerStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AnimationControllerStrategy, AViewStrategy,
            (AnimationObject, AnimationObjectList, AnimationCompleteEventName, CuePointEventName, CuePointTriggerNames),
            (Init, ForceInit, Play, PlayGroup, CrossFade, CrossFadeGroup, Stop, SetBool, UseBool, UseInt, UseFloat,
             UseTrigger))
QZ_STRATEGY(AAnimationCuePointCondition, AViewStrategy, (), ())

void AnimationControllerStrategy::FindAnimatorOf(const SceneObject* object) {
    if (!object) return;
    _animator = object->GetBelow<Animator>();
    _events = object->GetBelow<AnimationEvents>();
}

Routine AnimationControllerStrategy::Init() {
    ForceInit();
    co_return;
}

bool AnimationControllerStrategy::PrepareState(const Words& words) {
    _state = Word(words, 0, _state);
    if (!CanPlay(_animator.Get(), _state)) return false;
    if (_events) {
        _events->StringEventListener.Remove(_onText); // may have been added by an earlier call
        _events->StringEventListener.Add(_onText);
    }
    return true;
}

Routine AnimationControllerStrategy::Play(Words words) {
    if (!PrepareState(words) || _animator->State() == _state) co_return;
    _animator->Play(_state);
    co_await WaitForAnimationComplete();
}

Routine AnimationControllerStrategy::CrossFade(Words words) {
    const float share = Word(words, 1, 0.0f);
    if (!PrepareState(words)) co_return;
    if (std::exchange(_lastCrossFade, _state) == _state)
        _animator->Play(_state);
    else
        _animator->CrossFade(_state, share);
    co_await WaitForAnimationComplete();
}

Routine AnimationControllerStrategy::WaitForAnimationComplete() {
    if (!_events) co_return;
    _isComplete = false;
    const std::string state = _state;
    ClipWatch clip(_animator.Get(), state);
    do co_await NextFrame();
    while (!_isComplete && !clip.HasEnded());
    if (!_isComplete)
        QzLogger::LogWarning("Slots", "{0}: the state {1} has ended without sending \"{1}{2}\".", Owner().Name, state,
                             AnimationCompleteEventName);
}

void AnimationControllerStrategy::HandleStringEventListener(std::string text) {
    if (text == _state + AnimationCompleteEventName) {
        _isComplete = true;
        if (_events) _events->StringEventListener.Remove(_onText);
    }
    if (std::ranges::find(CuePointTriggerNames, text) != CuePointTriggerNames.end()) HandleCuePointStrategies(text);
}

std::vector<Handle<SceneObject>> AnimationControllerStrategy::ObjectsInRange(const Words& words, size_t at) const {
    std::vector<Handle<SceneObject>> objects;
    const auto count = static_cast<int32_t>(AnimationObjectList.size());
    for (int32_t i = std::max(Word(words, at, 0), 0); i <= std::min(Word(words, at + 1, count - 1), count - 1); ++i)
        if (const auto& object = AnimationObjectList[static_cast<size_t>(i)]) objects.push_back(object);
    return objects;
}

Routine AnimationControllerStrategy::PlayGroup(Words words) {
    for (const auto& object : ObjectsInRange(words, 1)) { // objects may be destroyed while others are playing
        if (!object || !object->IsActive()) continue;
        FindAnimatorOf(object.Get());
        co_await Play(words);
    }
    co_await NextFrame();
}

Routine AnimationControllerStrategy::CrossFadeGroup(Words words) {
    _state = Word(words, 0, _state);
    for (const auto& object : ObjectsInRange(words, 2))
        if (auto* animator = object->Get<Animator>(); CanPlay(animator, _state))
            animator->CrossFade(_state, Word(words, 1, 0.0f));
    co_await NextFrame();
}

Routine AnimationControllerStrategy::Stop() {
    if (_animator) _animator->SetEnabled(false);
    co_await NextFrame();
}

void AnimationControllerStrategy::SetBool(const Words& words) {
    const auto value = words.size() > 1 ? TryParse<bool>(words[1]) : std::nullopt;
    if (_animator && value) _animator->SetBool(words[0], *value);
}
void AnimationControllerStrategy::UseBool(const Words& words) {
    if (_animator && words.size() > 1) _animator->SetBool(words[0], Parse<bool>(words[1]));
}
void AnimationControllerStrategy::UseInt(const Words& words) {
    if (_animator && words.size() > 1) _animator->SetInteger(words[0], static_cast<int32_t>(Parse<double>(words[1])));
}
void AnimationControllerStrategy::UseFloat(const Words& words) {
    if (_animator && words.size() > 1) _animator->SetFloat(words[0], Parse<float>(words[1]));
}

void AnimationControllerStrategy::UseTrigger(const Words& words) {
    if (words.empty()) return;
    if (AnimationObject && _animator) return _animator->SetTrigger(words[0]);
    for (const auto& object : AnimationObjectList)
        if (auto* animator = object && object->IsActive() ? object->Get<Animator>() : nullptr)
            animator->SetTrigger(words[0]);
}

} // namespace ZodaDerira2::Strategies
