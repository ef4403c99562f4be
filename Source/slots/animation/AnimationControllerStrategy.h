#pragma once
// Lets sequences play the states of an animator, and wait until the clip says that it is done.
//
//     "Door": {"Type": "AnimationControllerStrategy", "Tags": {"AnimationObject": "Door"}}
//     "wait Door Init", "wait Door Play Open"              until an AnimationEvents there says "Open_AnimationCompleted"
//     "wait Door CrossFade Close 0.2"
//     "wait Lamps PlayGroup Shine 1 3"                     objects 1 to 3 of its AnimationObjectList, in turn
//     "call Door UseBool IsLocked true"                    sets a parameter of the animator
//
// The wait also ends, with a warning in the log, if the clip ends without saying so or if there is no such state.
// Without an AnimationObject, UseTrigger sets the trigger of every active object in the AnimationObjectList.
#include "slots/animation/AnimationEvents.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AnimationControllerStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AnimationControllerStrategy>& type);

    virtual Routine Init(); // finds the object's Animator and AnimationEvents
    void ForceInit() { Take(AnimationObject.Get()); }
    virtual Routine Play(Words words);
    Routine PlayGroup(Words words);
    Routine CrossFade(Words words);
    Routine CrossFadeGroup(Words words);
    Routine Stop();
    void SetBool(const Words& words); // ignores values other than true and false; UseBool throws
    void UseBool(const Words& words);
    void UseInt(const Words& words);
    void UseFloat(const Words& words);
    void UseTrigger(const Words& words);

    Handle<SceneObject> AnimationObject;
    std::vector<Handle<SceneObject>> AnimationObjectList;
    std::string AnimationCompleteEventName = "_AnimationCompleted", CuePointEventName = "_CuePoint"; // suffixes
    Words CuePointTriggerNames; // clip texts that are passed to HandleCuePointStrategies

protected:
    virtual void HandleCuePointStrategies(const std::string&) {}

private:
    void Take(const SceneObject* object);
    bool Prepare(const Words& words); // false if there is nothing to play
    Routine WaitForAnimationComplete();
    void HandleStringEventListener(std::string text);
    const WeakAction<std::string> _onText{this, &AnimationControllerStrategy::HandleStringEventListener};
    // Returns the objects of AnimationObjectList from the index in `words[at]` to the index in `words[at + 1]`.
    std::vector<Handle<SceneObject>> Range(const Words& words, size_t at) const;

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
