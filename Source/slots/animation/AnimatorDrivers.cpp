#include "slots/animation/AnimatorDrivers.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/animation/EventSenders.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundManager.h"

#include <numeric>

namespace ZodaDerira2 {

void ButtonTriggersAnimator::Describe(DescriptionOf<ButtonTriggersAnimator>& type) {
    using Self = ButtonTriggersAnimator;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _animator, _animatorTrigger, _button)
    type.Method("Activate", &Self::Enabled);
    type.Method("Deactivate", &Self::Disabled);
    type.Method("OnPressed", &Self::OnPressed);
}

void ButtonTriggersAnimator::Enabled() {
    Disabled(); // avoids a second handler, because scripts may call Activate repeatedly
    if (!_button) _button = Owner().Get<BaseButton>();
    if (_button) _button->ButtonPressedEvent.Add(_onPressed);
}
void ButtonTriggersAnimator::Disabled() {
    if (_button) _button->ButtonPressedEvent.Remove(_onPressed);
}
void ButtonTriggersAnimator::OnPressed(Ref<BaseButton>) {
    if (_animator && !_animatorTrigger.empty()) _animator->SetTrigger(_animatorTrigger);
}

void EventTriggersAnimation::Describe(DescriptionOf<EventTriggersAnimation>& type) {
    using Self = EventTriggersAnimation;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _eventName, _animationTrigger)
    type.Method("OnEvent", &Self::OnEvent, {"data"}).Defaults({nullptr});
    type.Mark(IgnoredKeys{{"_globalEvent", "_animator"}});
}

void EventTriggersAnimation::Start() {
    EventSystem* events = FindEventSystemOf(*this);
    if (!events || _eventName.empty()) return;
    _events = EventsGroup(RefTo(events));
    _events.RegisterEvent(_eventName, HandlerOf(this, &EventTriggersAnimation::OnEvent));
}
void EventTriggersAnimation::OnEvent(const Value&) {
    auto* animator = Owner().Get<Animator>();
    if (animator && !_animationTrigger.empty()) animator->SetTrigger(_animationTrigger);
}

QZ_COMPONENT_IGNORING(AnimatorSetter, Component, (Target, Name), "_nameHash", "_animator", "_lastValue")
QZ_COMPONENT(AnimatorSetBool, AnimatorSetter, Value)
QZ_COMPONENT(AnimatorSetFloat, AnimatorSetter, Value)
QZ_COMPONENT(AnimatorSetInteger, AnimatorSetter, Value)
QZ_COMPONENT(AnimatorSetTrigger, AnimatorSetter, Value)
QZ_COMPONENT_IGNORING(BonusFXSpeedCtl, Component, (animObj, countDown, accelation), "maxCount", "landingObj",
                      "totalTime")
QZ_RECORD(AnimationCurveUtil::Entry, Key, Curve)
QZ_COMPONENT(AnimationCurveUtil, Component, _entriesForDictionary)
QZ_COMPONENT(EffectsAnimationController, Component, nameOfAnim, startDelay, delayBetweenAnims, sfxBundle,
             sfxToPlayEffect, sfxToPlayIdle)

void RandomAnimationInt::Describe(DescriptionOf<RandomAnimationInt>& type) {
    using Self = RandomAnimationInt;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _minimumValue, _maximumValue, _animationParameter, _animator)
    type.Method("NewRandomNumber", &Self::NewRandomNumber);
    type.Mark(IgnoredKeys{{"_randomValue"}});
}

void RandomAnimationInt::NewRandomNumber() {
    Animator* animator = _animator ? _animator.Get() : Owner().Get<Animator>();
    if (!animator || _animationParameter.empty()) return;
    animator->SetInteger(_animationParameter, SlotGame::Of(*this).Random.Range(_minimumValue, _maximumValue));
}

void RandomAnimationSelector::Describe(DescriptionOf<RandomAnimationSelector>& type) {
    using Self = RandomAnimationSelector;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _randomIdleWeight, _animationTriggers, _animationTriggerWeights)
    type.Method("TriggerRandomAnimation", &Self::TriggerRandomAnimation);
    type.Mark(IgnoredKeys{{"_totalWeightedTriggers", "_animator"}});
}

void RandomAnimationSelector::TriggerRandomAnimation() {
    auto* animator = Owner().Get<Animator>();
    LCGRandom& random = SlotGame::Of(*this).Random;
    if (!animator || random.Range(0, 99) >= _randomIdleWeight) return;
    std::vector<int32_t> weights = _animationTriggerWeights;
    weights.resize(_animationTriggers.size(), weights.empty() ? 1 : 0); // triggers without a weight are never chosen
    const int32_t total = std::accumulate(weights.begin(), weights.end(), 0);
    if (total < 1) return;
    int32_t remaining = random.Range(0, total - 1);
    for (size_t i = 0; i < weights.size(); ++i) {
        if (remaining < weights[i]) return animator->SetTrigger(_animationTriggers[i]);
        remaining -= weights[i];
    }
}

void AnimationTriggersAnimator::Describe(DescriptionOf<AnimationTriggersAnimator>& type) {
    using Self = AnimationTriggersAnimator;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _animatorToTrigger, _trigger, _SetTriggerOnStart)
    type.Method("TriggerAnimator", &Self::TriggerAnimator);
}

void AnimationTriggersAnimator::TriggerAnimator() {
    if (_animatorToTrigger && !_trigger.empty()) _animatorToTrigger->SetTrigger(_trigger);
}

// Disables the component if the animator or the parameter doesn't exist, to avoid a warning in every frame.
void AnimatorSetter::Start() {
    const auto* animator = Target ? Target->Get<Animator>() : nullptr;
    if (animator && animator->Controller() && animator->Controller()->FindParameter(Name)) return;
    QzLogger::LogWarning("Slots", "{0}: there is no animator with a parameter {1}.", Owner().Name, Name);
    SetEnabled(false);
}
void AnimatorSetter::Update() {
    if (auto* animator = Target ? Target->Get<Animator>() : nullptr) Write(*animator);
}

void AnimatorSetTrigger::Start() {
    AnimatorSetter::Start();
    _lastValue = Value;
}
void AnimatorSetTrigger::Write(Animator& animator) {
    if (Value && !_lastValue) animator.SetTrigger(Name);
    _lastValue = Value;
}

void BonusFXSpeedCtl::Update() {
    countDown -= accelation * GetWorld().RealFrameSeconds();
    if (animObj) animObj->SetFloat("Blend", countDown);
}

void AnimationCurveUtil::Created() {
    for (const Entry& entry : _entriesForDictionary) Curves.Add(entry.Key, entry.Curve);
}

void EffectsAnimationController::PlayRandomSound(const std::vector<std::string>& paths) const {
    if (sfxBundle.empty() || paths.empty()) return;
    SlotGame& game = SlotGame::Of(*this);
    const auto chosen = static_cast<size_t>(game.Random.Range(0, static_cast<int32_t>(paths.size()) - 1));
    game.Service<SoundManager>().PlaySoundEffect(sfxBundle, paths[chosen], {.Volume = 0.5f});
}

Routine EffectsAnimationController::Run() {
    co_await NextFrame(); // the animator may not have started yet
    const Handle<Animator> animator = Owner().Get<Animator>();
    if (!animator) co_return;
    if (startDelay > 0) {
        animator->SetEnabled(false);
        co_await TimeSpan::FromSeconds(startDelay);
    }
    if (animator) animator->SetEnabled(true);
    for (;;) {
        PlayRandomSound(sfxToPlayEffect);
        PlayAnimation(animator.Get(), nameOfAnim);
        co_await TimeSpan::FromSeconds(delayBetweenAnims);
        PlayRandomSound(sfxToPlayIdle);
        PlayAnimation(animator.Get(), "IdleState");
        co_await TimeSpan::FromSeconds(1);
    }
}

} // namespace ZodaDerira2
