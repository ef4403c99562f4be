#pragma once
// Lets the animation clips of a slot machine's art send events to the machine and report when they have ended.
//
//     {"type": "AnimationSendsEvent", "_onAnimationEvents": ["DoorOpen"], "_eventData": ["wide"]}
//     "calls": [[0.5, "TriggerCodeAnimationEvent", [0]], [1.2, "AnimationComplete"]]        in the clip's track
//     "calls": [[0.8, "DispatchEvent", [true, "Creak", "loud"]]]         any other event; the flag is ignored
//
//     "Door": {"Type": "DA2AnimationSendsEventStrategy", "Tags": {"AnimationSceneObject": "Door"},
//              "MetaData": {"ActionCallbackClassName": "…", "ActionCallbackMethodName": "…"}}
//     "wait Door DispatchArtEvent OpenDoor"                // waits for AnimationComplete only if there is a callback
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2 {

class AnimationSendsEvent final : public Component {
public:
    static void Describe(DescriptionOf<AnimationSendsEvent>& type);

    // The following methods are called by clips.
    void AnimationComplete();
    void TriggerCodeAnimationEvents(); // sends all events in _onAnimationEvents
    void TriggerCodeAnimationEvent(int32_t index);
    void DispatchEvent(bool isGlobal, const std::string& name, const std::string& data) const;

    std::vector<std::function<void()>> OnAnimationComplete; // removed when called, unless _storeCompleteAction is set

private:
    std::string DataAt(size_t index) const { return index < _eventData.size() ? _eventData[index] : std::string(); }

    std::vector<std::string> _onAnimationEvents, _eventData;
    bool _storeCompleteAction = false; // whether AnimationComplete keeps the callbacks
};

namespace Strategies {

class DA2AnimationSendsEventStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<DA2AnimationSendsEventStrategy>& type);
    void FinalizeStrategy() override;

    Routine DispatchArtEvent(Words words);
    Routine WaitForAnimationComplete();
    // Expects the name of a class in ZodaDerira2, and the name of a static method without parameters in that class.
    void AssignAnimationCompleteCallback(const Words& words);
    void UnassignAnimationCompleteCallback();

private:
    Handle<SceneObject> AnimationSceneObject;
    std::string ActionCallbackClassName, ActionCallbackMethodName;
    Handle<ZodaDerira2::AnimationSendsEvent> AnimationSendsEvent;
    std::vector<std::function<void()>> _callbacks;
};

// The following two strategies only store their configuration.
class DA2AnimationSendsEventSymbolStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<DA2AnimationSendsEventSymbolStrategy>& type);

private:
    Handle<DA2AnimationSendsEventStrategy> AnimationSendsEventStrategy;
    std::string SymbolActivateAnimationName, SymbolActiveAnimationName, SymbolInactiveAnimationName,
        SymbolLandAnimationName, SymbolLandedAnimationName;
};
class DA2AnimationSendsEventSymbolSubStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<DA2AnimationSendsEventSymbolSubStrategy>& type);

private:
    Handle<DA2AnimationSendsEventStrategy> AnimationSendsEventStrategy;
};

} // namespace Strategies
} // namespace ZodaDerira2
