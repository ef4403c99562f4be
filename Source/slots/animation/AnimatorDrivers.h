#pragma once
// Components that let templates control an Animator without code.
//
//     {"type": "ButtonTriggersAnimator", "_animator": "Lever:Animator", "_animatorTrigger": "Pull"}    when tapped
//     {"type": "EventTriggersAnimation", "_eventName": "BigWin", "_animationTrigger": "Cheer"}    on this event
//     {"type": "AnimationTriggersAnimator", "_animatorToTrigger": "Lamp:Animator", "_trigger": "On"}
//     "calls": [[0.5, "TriggerAnimator"], [2, "TriggerRandomAnimation"], [3, "NewRandomNumber"]]             in clips
//
//     {"type": "AnimatorSetFloat", "Target": "Flame", "Name": "Heat"}        for clips that animate Value
#include "engine/animation/Animator.h"
#include "engine/math/Curve.h"
#include "slots/controls/BaseButton.h"
#include "slots/events/EventSystem.h"

namespace ZodaDerira2 {

// Sets an animator parameter to a random number when the object is shown, and whenever a clip calls NewRandomNumber.
class RandomAnimationInt final : public Component {
public:
    static void Describe(DescriptionOf<RandomAnimationInt>& type);
    void Enabled() override { NewRandomNumber(); }

private:
    void NewRandomNumber();

    int32_t _minimumValue = 0, _maximumValue = 1; // inclusive
    std::string _animationParameter;
    Handle<Animator> _animator; // null: the Animator on this component's object
};

// Fires a randomly chosen trigger, or none, when a clip calls TriggerRandomAnimation.
class RandomAnimationSelector final : public Component {
public:
    static void Describe(DescriptionOf<RandomAnimationSelector>& type);

private:
    void TriggerRandomAnimation();

    int32_t _randomIdleWeight = 0; // probability that a trigger is fired, in percent
    std::vector<std::string> _animationTriggers;
    std::vector<int32_t> _animationTriggerWeights; // empty: all triggers are equally likely
};

class AnimationTriggersAnimator final : public Component {
public:
    static void Describe(DescriptionOf<AnimationTriggersAnimator>& type);
    void Start() override {
        if (_SetTriggerOnStart) TriggerAnimator();
    }

private:
    void TriggerAnimator();

    Handle<Animator> _animatorToTrigger;
    std::string _trigger;
    bool _SetTriggerOnStart = false;
};

class ButtonTriggersAnimator final : public Component {
public:
    static void Describe(DescriptionOf<ButtonTriggersAnimator>& type);
    void Enabled() override;
    void Disabled() override;

private:
    void OnPressed(Ref<BaseButton>);
    const WeakAction<Ref<BaseButton>> _onPressed{this, &ButtonTriggersAnimator::OnPressed};

    Handle<Animator> _animator;
    std::string _animatorTrigger;
    Handle<BaseButton> _button; // null: the BaseButton on this component's object
};

class EventTriggersAnimation final : public Component {
public:
    static void Describe(DescriptionOf<EventTriggersAnimation>& type);
    void Start() override;
    void Destroyed() override { _events.UnRegisterAll(); }

private:
    void OnEvent(const Value&);

    std::string _eventName, _animationTrigger;
    EventsGroup _events;
};

// Base class of components that write a value to a parameter of the target's animator in every frame.
class AnimatorSetter : public Component {
public:
    static void Describe(DescriptionOf<AnimatorSetter>& type);
    void Start() override;
    void Update() override;

protected:
    virtual void Write(Animator& animator) = 0;

    std::string Name;

private:
    Handle<SceneObject> Target;
};
class AnimatorSetBool final : public AnimatorSetter {
public:
    static void Describe(DescriptionOf<AnimatorSetBool>& type);
    void Write(Animator& animator) override { animator.SetBool(Name, Value); }
    bool Value = false;
};
class AnimatorSetFloat final : public AnimatorSetter {
public:
    static void Describe(DescriptionOf<AnimatorSetFloat>& type);
    void Write(Animator& animator) override { animator.SetFloat(Name, Value); }
    float Value = 0;
};
class AnimatorSetInteger final : public AnimatorSetter {
public:
    static void Describe(DescriptionOf<AnimatorSetInteger>& type);
    void Write(Animator& animator) override { animator.SetInteger(Name, Value); }
    int32_t Value = 0;
};
// Fires the trigger when Value becomes true.
class AnimatorSetTrigger final : public AnimatorSetter {
public:
    static void Describe(DescriptionOf<AnimatorSetTrigger>& type);
    void Start() override;
    void Write(Animator& animator) override;
    bool Value = false;

private:
    bool _lastValue = false;
};

// Decreases the animator parameter "Blend" steadily, even while the game is paused.
class BonusFXSpeedCtl final : public Component {
public:
    static void Describe(DescriptionOf<BonusFXSpeedCtl>& type);
    void Update() override;

private:
    Handle<Animator> animObj;
    float countDown = 0, accelation = 0; // initial value, and decrease per second
};

// A dictionary of animation curves that other code looks up by name.
class AnimationCurveUtil final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Key;
        Engine::Curve Curve;
    };
    static void Describe(DescriptionOf<AnimationCurveUtil>& type);
    void Created() override; // throws ArgumentException if two entries have the same key

    Dictionary<std::string, Engine::Curve> Curves;

private:
    std::vector<Entry> _entriesForDictionary;
};

// Alternates between a state and one second of IdleState, and plays a random sound with each.
class EffectsAnimationController final : public Component {
public:
    static void Describe(DescriptionOf<EffectsAnimationController>& type);
    void Enabled() override { StartRoutine(Run()); }

private:
    Routine Run();
    void PlayRandomSound(const std::vector<std::string>& paths) const;

    std::string nameOfAnim;
    float startDelay = 0, delayBetweenAnims = 0; // seconds
    std::string sfxBundle;
    std::vector<std::string> sfxToPlayEffect, sfxToPlayIdle;
};

} // namespace ZodaDerira2
