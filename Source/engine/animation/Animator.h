#pragma once
// Moves an object between states, each of which has a clip. Its controller defines them: AnimatorController.h.
//
//     {"type": "Animator", "_controller": "Space/Highlight"}
//
//     animator.SetTrigger("Highlight_On");      // takes effect in this frame's Animate
//     animator.SetBool("IsOn", true);
//
// Setting a parameter that the controller doesn't have does nothing but log a warning.
#include "core/weak/WeakEvent.h"
#include "engine/animation/AnimatorController.h"

namespace Qz::Engine {

class Animator : public Component {
public:
    static void Describe(DescriptionOf<Animator>& type);

    void SetTrigger(const std::string& name) { Set(name, AnimatorParameterType::Trigger, 1); }
    void ResetTrigger(const std::string& name) { Set(name, AnimatorParameterType::Trigger, 0); }
    void SetBool(const std::string& name, bool value) { Set(name, AnimatorParameterType::Bool, value); }
    void SetInteger(std::string_view name, int32_t value);
    void SetFloat(std::string_view name, float value) { Set(name, AnimatorParameterType::Float, value); }
    bool GetBool(std::string_view name) const { return Get(name) != 0; }
    int32_t GetInteger(std::string_view name) const { return static_cast<int32_t>(Get(name)); }
    float GetFloat(std::string_view name) const { return Get(name); }

    const Ref<AnimatorController>& Controller() const noexcept { return _controller; } // may be null
    void SetController(Ref<AnimatorController> controller);
    std::string_view State() const noexcept { return _state ? std::string_view(_state->name) : std::string_view(); }
    bool HasState(std::string_view name) const { return _controller && _controller->FindState(name); }
    void Play(std::string_view state); // from its beginning; throws if there is no such state
    // Plays the state, and fades to it: during the first `share` of its clip, values that change smoothly are blended
    // with those that are shown now.
    void CrossFade(std::string_view state, float share);
    float Progress() const; // 0 to 1 in the clip that plays; 1 without a clip

    float Speed = 1;
    bool KeepsStateWhenDisabled = false; // otherwise it restarts each time it becomes active

    Core::WeakEvent<Ref<Animator>> StateEntered;

    void Enabled() override;
    void Animate() override;

private:
    void Set(std::string_view name, AnimatorParameterType type, float value);
    float Get(std::string_view name) const;
    void Restart();
    void Enter(const AnimatorController::State& state);
    void TakeTransition();
    void Advance(float seconds);

    Ref<AnimatorController> _controller;
    std::vector<float> _values; // one for each parameter
    const AnimatorController::State* _state = nullptr;
    std::shared_ptr<PlayingMotion> _playing;
    float _time = 0;
    float _fadeSeconds = 0;  // how long the change from the previous state takes
    bool _isAtStart = false; // the clip's calls at time 0 still have to be made
    uint64_t _entered = 0;   // how often a state was entered
};

} // namespace Qz::Engine
