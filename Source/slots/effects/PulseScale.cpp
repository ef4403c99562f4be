#include "slots/effects/PulseScale.h"

#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT_WITH_METHODS(PulseScale, Component, (targetPulseScale, pulseSpeed, pulseOnAwake, runContinuously),
                          (Pulse, SetContinuous, StopPulse))

void PulseScale::Created() {
    _restingScale = Owner().Place.scale;
    if (pulseOnAwake) Pulse();
}

void PulseScale::Pulse() {
    _isPulsing = true;
    _progress = 0;
}

void PulseScale::StopPulse(bool destroy) {
    Owner().Place.scale = _restingScale;
    runContinuously = _isPulsing = false;
    if (destroy) GetWorld().Destroy(*this);
}

void PulseScale::Update() {
    if (!_isPulsing) return;
    if (_progress > 2) {
        Owner().Place.scale = _restingScale;
        _isPulsing = runContinuously;
        _progress = 0;
        return;
    }
    const float grown = 1 - std::abs(1 - _progress);
    Owner().Place.scale = Lerp(_restingScale, Vec2{targetPulseScale, targetPulseScale}, grown);
    _progress += GetWorld().FrameSeconds() * pulseSpeed;
}

} // namespace ZodaDerira2
