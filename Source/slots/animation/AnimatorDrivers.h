#pragma once
// Components with which templates drive an Animator without any code.
//
//     {"type": "ButtonTriggersAnimator", "_animator": "Lever:Animator", "_animatorTrigger": "Pull"}    a BaseButton's tap
//     {"type": "EventTriggersAnimation", "_eventName": "BigWin", "_animationTrigger": "Cheer"}    an event of the machine
//     {"type": "AnimationTriggersAnimator", "_animatorToTrigger": "Lamp:Animator", "_trigger": "On"}
//     "calls": [[0.5, "TriggerAnimator"], [2, "TriggerRandomAnimation"], [3, "NewRandomNumber"]]             in clips
//
//     {"type": "AnimatorSetFloat", "Target": "Flame", "Name": "Heat"}        a clip moves its Value, and the flame follows
#include "engine/animation/Animator.h"
#include "engine/math/Curve.h"
#include "slots/controls/BaseButton.h"
#include "slots/events/EventSystem.h"

namespace ZodaDerira2 {

// Sets a parameter to a random number when its object appears, and whenever a clip calls NewRandomNumber.
class RandomAnimationInt final : public Component {
public:
    static void Describe(DescriptionOf<RandomAnimationInt>& type);
    void Enabled() override { NewRandomNumber(); }

private:
    void NewRandomNumber();

    int32_t _minimumValue = 0, _maximumValue = 1; // both included
    std::string _animationParameter;
    Handle<Animator> _animator; // null: the one on its object
};

// May fire one of several triggers when a clip calls TriggerRandomAnimation.
class RandomAnimationSelector final : public Component {
public:
    static void Describe(DescriptionOf<RandomAnimationSelector>& type);

private:
    void TriggerRandomAnimation();

    int32_t _randomIdleWeight = 0; // the chance that it fires, in percent
    std::vector<std::string> _animationTriggers;
    std::vector<int32_t> _animationTriggerWeights; // empty: all are equally likely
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
    Handle<BaseButton> _button; // null: the one on its object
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

// The base of components that write a value to a parameter of the target's animator in each frame.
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
// Fires when its value becomes true.
class AnimatorSetTrigger final : public AnimatorSetter {
public:
    static void Describe(DescriptionOf<AnimatorSetTrigger>& type);
    void Start() override;
    void Write(Animator& animator) override;
    bool Value = false;

private:
    bool _lastValue = false;
};

// Counts the parameter "Blend" down, even while the game is paused.
class BonusFXSpeedCtl final : public Component {
public:
    static void Describe(DescriptionOf<BonusFXSpeedCtl>& type);
    void Update() override;

private:
    Handle<Animator> animObj;
    float countDown = 0, accelation = 0; // the start value, and how much it falls per second
};

// Named curves by which other code moves things.
class AnimationCurveUtil final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Key;
        Engine::Curve Curve;
    };
    static void Describe(DescriptionOf<AnimationCurveUtil>& type);
    void Created() override; // throws ArgumentException if two have the same key

    Dictionary<std::string, Engine::Curve> Curves;

private:
    std::vector<Entry> _entriesForDictionary;
};

// Plays a state again and again, and IdleState for a second in between, each with one of several sounds.
class EffectsAnimationController final : public Component {
public:
    static void Describe(DescriptionOf<EffectsAnimationController>& type);
    void Enabled() override { StartRoutine(Run()); }

private:
    Routine Run();
    void PlayOneOf(const std::vector<std::string>& paths) const;

    std::string nameOfAnim;
    float startDelay = 0, delayBetweenAnims = 0; // seconds
    std::string sfxBundle;
    std::vector<std::string> sfxToPlayEffect, sfxToPlayIdle;
};

} // namespace ZodaDerira2
