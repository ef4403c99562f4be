#include "engine/animation/Animator.h"

#include "core/logging/QzLogger.h"
#include "engine/frame/World.h"

#include <cmath>

namespace Qz::Engine {

void Animator::Describe(DescriptionOf<Animator>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_controller", &Animator::_controller);
    type.Field("Speed", &Animator::Speed);
    type.Field("KeepsStateWhenDisabled", &Animator::KeepsStateWhenDisabled);
    type.Method("SetTrigger", &Animator::SetTrigger, {"name"});
    type.Method("ResetTrigger", &Animator::ResetTrigger, {"name"});
    type.Method("SetBool", &Animator::SetBool, {"name", "value"});
}

void Animator::Set(std::string_view name, AnimatorParameterType type, double value) {
    if (!_controller) return;
    const std::optional<size_t> parameter = _controller->FindParameter(name);
    if (!parameter || _controller->Parameters[*parameter].type != type)
        return Core::QzLogger::LogWarning("Animator", "{0} has no parameter {1} of this type", Owner().Name,
                                          std::string(name));
    _values.resize(_controller->Parameters.size());
    _values[*parameter] = value;
}

double Animator::Get(std::string_view name) const {
    const std::optional<size_t> parameter = _controller ? _controller->FindParameter(name) : std::nullopt;
    return parameter && *parameter < _values.size() ? _values[*parameter] : 0;
}

void Animator::SetController(Ref<AnimatorController> controller) {
    _controller = std::move(controller);
    Restart();
}

void Animator::Enabled() {
    if (!_state || !KeepsStateWhenDisabled) Restart();
}

// Keeps the parameters, because callers may set them before the animator becomes active.
void Animator::Restart() {
    _state = nullptr;
    _playing.reset();
    if (!_controller) return;
    _values.resize(_controller->Parameters.size());
    if (IsActive()) Enter(_controller->States.front());
}

void Animator::Play(std::string_view name) {
    const AnimatorController::State* state = _controller ? _controller->FindState(name) : nullptr;
    if (!state) throw KeyNotFoundException(Owner().Name + " has no animator state " + std::string(name) + ".");
    Enter(*state);
}

void Animator::CrossFade(std::string_view state, float share) {
    Play(state);
    if (!_playing || State() != state) return; // a StateEntered handler changed the state
    _playing->StoreStartValues();
    _fadeSeconds = share * _state->clip->Length;
}

float Animator::Progress() const {
    const bool hasLength = _state && _state->clip && _state->clip->Length > 0;
    return hasLength ? _time / _state->clip->Length : 1;
}

void Animator::Enter(const AnimatorController::State& state) {
    _state = &state;
    _time = _fadeSeconds = 0;
    _isAtStart = true;
    ++_entered;
    _playing = state.clip ? std::make_shared<PlayingMotion>(state.clip->Content, Owner()) : nullptr;
    StateEntered.Invoke(RefTo(this));
}

void Animator::Animate() {
    if (!_state) return;
    TakeTransition();
    if (!_state) return; // a StateEntered handler removed the controller
    Advance(GetWorld().FrameSeconds() * Speed * _state->speed);
}

void Animator::TakeTransition() {
    for (const auto& transition : _controller->Transitions) {
        if (!transition.from.empty() && transition.from != _state->name) continue;
        bool hasTrigger = false;
        const bool holds = std::ranges::all_of(transition.when, [&](const AnimatorController::Condition& condition) {
            hasTrigger |= _controller->Parameters[condition.parameter].type == AnimatorParameterType::Trigger;
            return condition.Holds(static_cast<float>(_values[condition.parameter]));
        });
        // Without a trigger, a transition to the current state would restart the state in every frame.
        if (!holds || (transition.to == _state->name && !hasTrigger)) continue;
        for (const auto& condition : transition.when)
            if (_controller->Parameters[condition.parameter].type == AnimatorParameterType::Trigger)
                _values[condition.parameter] = 0;
        return Enter(*_controller->FindState(transition.to));
    }
}

void Animator::Advance(float seconds) {
    const Ref<AnimatorController> controller = _controller; // keeps the controller alive if a call replaces it
    const AnimatorController::State& state = *_state;
    const float length = state.clip ? state.clip->Length : 0;
    const float before = _time, after = before + seconds;
    const uint64_t entered = _entered;
    const auto shouldContinue = [&] { return entered == _entered && IsActive(); };
    const bool isLooping = state.clip && state.clip->IsLooping && length > 0;
    _time = isLooping ? std::fmod(after, length) : std::min(after, length);
    if (const std::shared_ptr<PlayingMotion> playing = _playing) {
        if (after >= _fadeSeconds) _fadeSeconds = 0; // ends the cross-fade, so that a looping clip doesn't repeat it
        playing->Show(_time, _fadeSeconds > 0 ? after / _fadeSeconds : 1);
        playing->MakeCalls(before, std::min(after, length), std::exchange(_isAtStart, false), shouldContinue);
        if (isLooping && after >= length) playing->MakeCalls(0, _time, true, shouldContinue);
    }
    if (!isLooping && after >= length - cTimeTolerance && shouldContinue() && !state.next.empty())
        Enter(*controller->FindState(state.next));
}

} // namespace Qz::Engine
