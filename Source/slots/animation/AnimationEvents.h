#pragma once
// A component for objects with an Animator. It forwards the strings in the animator's clips to listeners, and plays the
// sounds that the clips name.
//
//     "calls": [[0.5, "DispatchStringEvent", ["Lamp1_Shine"]], [1.2, "DispatchStringEvent", ["Open_AnimationCompleted"]],
//               [0.2, "PlaySoundFromBundleString", ["fruit-Sounds/Creak"]]]                   bundle and path
//
//     events.StringEventListener.Add({this, &Door::OnText});
#include "engine/animation/Animator.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class AnimationEvents final : public Component {
public:
    static void Describe(DescriptionOf<AnimationEvents>& type);

    WeakEvent<std::string> StringEventListener;
    WeakEvent<Ref<Animator>, std::string> AnimatorStringEventListener; // also passes this object's Animator

private:
    void DispatchStringEvent(const std::string& text) { StringEventListener.Invoke(text); }
    void DispatchAnimatorStringEvent(const std::string& text) {
        AnimatorStringEventListener.Invoke(RefTo(Owner().Get<Animator>()), text);
    }
    void PlaySoundFromBundleString(const std::string& text);
    void SwitchMusicEvent(const std::string& text);
    void StopMusicEvent();

    float SfxDefaultVolume = 0.5f, MusicDefaultVolume = 1;
};

// Detects that an animator has finished a state: the clip has ended or looped, or the animator has changed to another
// state or been disabled. Call HasEnded() once per frame.
class ClipWatch {
public:
    ClipWatch(Animator* animator, std::string state) : _animator(animator), _state(std::move(state)) {}
    bool HasEnded();

private:
    Handle<Animator> _animator;
    std::string _state;
    float _lastProgress = 0;
};

} // namespace ZodaDerira2
