#pragma once
// Lets sequences play the states of an animator, and go on when its clip says that it is done.
//
//     "Door": {"Type": "AnimationControllerStrategy", "Tags": {"AnimationObject": "Door"}}
//     "wait Door Init", "wait Door Play Open"              until an AnimationEvents there says "Open_AnimationCompleted"
//     "wait Door CrossFade Close 0.2"
//     "wait Lamps PlayGroup Shine 1 3"                     one after the other, of its AnimationObjectList
//     "call Door UseBool IsLocked true"                    parameters of the animator; UseTrigger also sets those of the list
//
// A clip that ends without saying so, or a state that isn't there, ends the wait, too: the log tells of it.
#include "slots/animation/AnimationEvents.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AnimationControllerStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AnimationControllerStrategy>& type);

    virtual Routine Init(); // finds what belongs to the object
    void ForceInit() { Take(AnimationObject.Get()); }
    virtual Routine Play(Words words);
    Routine PlayGroup(Words words);
    Routine CrossFade(Words words);
    Routine CrossFadeGroup(Words words);
    Routine Stop();
    void SetBool(const Words& words); // nothing for a word that is no flag, which UseBool takes for a fault
    void UseBool(const Words& words);
    void UseInt(const Words& words);
    void UseFloat(const Words& words);
    void UseTrigger(const Words& words);

    Handle<SceneObject> AnimationObject;
    std::vector<Handle<SceneObject>> AnimationObjectList;
    std::string AnimationCompleteEventName = "_AnimationCompleted", CuePointEventName = "_CuePoint"; // after the state
    Words CuePointTriggerNames; // texts of clips for HandleCuePointStrategies

protected:
    virtual void HandleCuePointStrategies(const std::string&) {}

private:
    void Take(const SceneObject* object);
    bool Prepare(const Words& words); // false if there is nothing to play
    Routine WaitForAnimationComplete();
    void HandleStringEventListener(std::string text);
    std::vector<SceneObject*> Range(const Words& words, size_t at) const; // by two places in the list

    Handle<Animator> _animator;
    Handle<AnimationEvents> _events;
    std::string _state, _lastCrossFade;
    bool _isComplete = true;
};

// Says which cue points of a clip count.
class AAnimationCuePointCondition : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AAnimationCuePointCondition>& type);
    virtual bool ShouldHandleCuePoint(const std::string&) { return true; }
};

} // namespace ZodaDerira2::Strategies
