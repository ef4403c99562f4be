#pragma once
// Pans sounds to the position of the reel that is stopping: left for the first reel, right for the last one.
//
//     "Pan": {"Type": "ReelIndexSoundPanStrategy", "Strategies": {"ReelSetStrategy": "Reels"}}
//     "call Pan Init", "call Pan TurnPanningOn"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelIndexSoundPanStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelIndexSoundPanStrategy>& type);

private:
    void Init() { On(CoreEvents::REEL_STOPPING, &ReelIndexSoundPanStrategy::Handle_REEL_STOPPING); }
    void TurnPanningOn() { _isOn = true; }
    void TurnPanningOff() { _isOn = false; }
    void Handle_REEL_STOPPING(const Value& stopping);
    void Pan(float value) const; // from -1 (left) to 1 (right)
    Routine ReturnToCentre();

    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    int32_t FinalReelIndex = 4; // after this reel has stopped, sounds return to the centre
    float DelayAfterFinalReelStop = 0.5f;
    bool _isOn = false;
};

} // namespace ZodaDerira2::Strategies
