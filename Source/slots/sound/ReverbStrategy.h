#pragma once
// Adds reverb, such as that of a hall or a cave, to sound effects that are panned or have ProvideSource set.
//
//     "Echo": {"Type": "ReverbStrategy"}
//     "call Echo AddReverb", "call Echo ChangeAudioReverbPreset 9"   // 9: a cave, 0: none (see engine/audio/Reverb.h)
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class ReverbStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReverbStrategy>& type);
    void Destroyed() override;

private:
    void AddReverb();
    void ChangeAudioReverbPreset(const Words& words); // no effect before AddReverb

    bool _hasReverb = false;
};

} // namespace ZodaDerira2::Strategies
