#pragma once
// Lets effects sound as in a hall or a cave: those that are panned, or ask for the source of such.
//
//     "Echo": {"Type": "ReverbStrategy"}
//     "call Echo AddReverb", "call Echo ChangeAudioReverbPreset 9"         // a cave: see engine/audio/Reverb.h; 0: none
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class ReverbStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReverbStrategy>& type);
    void Destroyed() override;

private:
    void AddReverb();
    void ChangeAudioReverbPreset(const Words& words); // nothing before that

    bool _hasReverb = false;
};

} // namespace ZodaDerira2::Strategies
