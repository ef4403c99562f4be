#pragma once
// Plays animator states from sequences. The sequence can wait until the clip reports that it has finished.
//
//     "Door": {"Type": "AnimationControllerStrategy", "Tags": {"AnimationObject": "Door"}}
//     "wait Door Init", "wait Door Play Open"              waits until the clip sends "Open_AnimationCompleted"
//     "wait Door CrossFade Close 0.2"
//     "wait Lamps PlayGroup Shine 1 3"                     plays AnimationObjectList[1] to [3], one after another
//     "call Door UseBool IsLocked true"                    sets a parameter of the animator
//
// If the clip ends without sending this event, or if the state doesn't exist, a warning is logged and the sequence
// continues. Without an AnimationObject, UseTrigger sets the trigger on every active object in AnimationObjectList.
#include "slots/animation/AnimationEvents.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AnimationControllerStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AnimationControllerStrategy>& type);

    virtual Routine Init(); // finds the object's Animator and AnimationEvents
    void ForceInit() { FindAnimatorOf(AnimationObject.Get()); }
    virtual Routine Play(Words words);
    Routine PlayGroup(Words words);
    Routine CrossFade(Words words);
    Routine CrossFadeGroup(Words words);
    Routine Stop();
    void SetBool(const Words& words); // ignores values other than true and false, for which UseBool throws
    void UseBool(const Words& words);
    void UseInt(const Words& words);
    void UseFloat(const Words& words);
    void UseTrigger(const Words& words);

    Handle<SceneObject> AnimationObject;
    std::vector<Handle<SceneObject>> AnimationObjectList;
    // Parts of the event names that clips send.
    std::string AnimationCompleteEventName = "_AnimationCompleted", CuePointEventName = "_CuePoint";
    Words CuePointTriggerNames; // clip events that are passed to HandleCuePointStrategies

protected:
    virtual void HandleCuePointStrategies(const std::string&) {}

private:
    void FindAnimatorOf(const SceneObject* object);
    bool PrepareState(const Words& words); // returns false if the animator can't play the state
    Routine WaitForAnimationComplete();
    void HandleStringEventListener(std::string text);
    const WeakAction<std::string> _onText{this, &AnimationControllerStrategy::HandleStringEventListener};
    // Returns the objects in AnimationObjectList from index `words[at]` through index `words[at + 1]`.
    std::vector<Handle<SceneObject>> ObjectsInRange(const Words& words, size_t at) const;

    Handle<Animator> _animator;
    Handle<AnimationEvents> _events;
    std::string _state, _lastCrossFade;
    bool _isComplete = true;
};

// Decides which cue points of a clip are handled.
class AAnimationCuePointCondition : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AAnimationCuePointCondition>& type);
    virtual bool ShouldHandleCuePoint(const std::string&) { return true; }
};

} // namespace ZodaDerira2::Strategies
