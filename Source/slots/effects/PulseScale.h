#pragma once
// Lets its object grow and shrink back.
//
//     {"type": "PulseScale", "targetPulseScale": 1.3, "pulseSpeed": 2}        // in a template: a pulse takes 2 / speed
//     object.Get<PulseScale>()->Pulse();
#include "slots/Names.h"

namespace ZodaDerira2 {

class PulseScale : public Component {
public:
    static void Describe(DescriptionOf<PulseScale>& type);
    void Created() override;
    void Update() override;

    void Pulse();
    void SetContinuous(bool isContinuous) { runContinuously = isContinuous; }
    void StopPulse(bool destroy);

private:
    float targetPulseScale = 1.2f, pulseSpeed = 0.5f;
    bool pulseOnAwake = false, runContinuously = false;
    Vec2 _restingScale{1, 1};
    bool _isPulsing = false;
    float _progress = 0; // up to 1 it grows, up to 2 it shrinks
};

} // namespace ZodaDerira2
