#pragma once
// Makes its object grow and shrink back.
//
//     {"type": "PulseScale", "targetPulseScale": 1.3, "pulseSpeed": 2}        // a pulse takes 2 / pulseSpeed seconds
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
    float _progress = 0; // below 1, the object grows; above 1, it shrinks
};

} // namespace ZodaDerira2
