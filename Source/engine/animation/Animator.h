#pragma once
// A state machine that plays an animation clip for its current state. The states are defined by an AnimatorController.
//
//     {"type": "Animator", "_controller": "Space/Highlight"}
//
//     animator.SetTrigger("Highlight_On");      // takes effect in the next Animate
//     animator.SetBool("IsOn", true);
//
// Setting a parameter that the controller doesn't have only logs a warning.
#include "core/weak/WeakEvent.h"
#include "engine/animation/AnimatorController.h"

namespace Qz::Engine {

class Animator : public Component {
public:
    static void Describe(DescriptionOf<Animator>& type);

    void SetTrigger(const std::string& name) { Set(name, AnimatorParameterType::Trigger, 1); }
    void ResetTrigger(const std::string& name) { Set(name, AnimatorParameterType::Trigger, 0); }
    void SetBool(const std::string& name, bool value) { Set(name, AnimatorParameterType::Bool, value); }
    void SetInteger(std::string_view name, int32_t value) { Set(name, AnimatorParameterType::Int, value); }
    void SetFloat(std::string_view name, float value) { Set(name, AnimatorParameterType::Float, value); }
    bool GetBool(std::string_view name) const { return Get(name) != 0; }
    int32_t GetInteger(std::string_view name) const { return static_cast<int32_t>(Get(name)); }
    float GetFloat(std::string_view name) const { return static_cast<float>(Get(name)); }

    const Ref<AnimatorController>& Controller() const noexcept { return _controller; } // may be null
    void SetController(Ref<AnimatorController> controller);
    std::string_view State() const noexcept { return _state ? std::string_view(_state->name) : std::string_view(); }
    bool HasState(std::string_view name) const { return _controller && _controller->FindState(name); }
    void Play(std::string_view state); // plays the state from its beginning; throws if there is no such state
    // Plays the state with a cross-fade: during the first `share` of the new clip, numbers are blended with their
    // current values.
    void CrossFade(std::string_view state, float share);
    float Progress() const; // progress of the current clip, from 0 to 1; 1 if there is no clip

    float Speed = 1;
    bool KeepsStateWhenDisabled = false; // if false, the animator restarts each time it becomes active

    Core::WeakEvent<Ref<Animator>> StateEntered;

    void Enabled() override;
    void Animate() override;

private:
    void Set(std::string_view name, AnimatorParameterType type, double value);
    double Get(std::string_view name) const;
    void Restart();
    void Enter(const AnimatorController::State& state);
    void TakeTransition();
    void Advance(float seconds);

    Ref<AnimatorController> _controller;
    std::vector<double> _values; // values of the parameters, in the controller's order
    const AnimatorController::State* _state = nullptr;
    std::shared_ptr<PlayingMotion> _playing;
    float _time = 0;
    float _fadeSeconds = 0;  // duration of the current cross-fade; 0 if there is none
    bool _isAtStart = false; // whether the clip's calls at time 0 are still due
    uint64_t _entered = 0;   // number of states entered so far, for detecting state changes during calls
};

} // namespace Qz::Engine
