#pragma once
// Strategies that show an effect over a stopped reel, depending on the symbols that have landed on it.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelHighlightStrategies": "Glow", …}},
//     "Glow": {"Type": "SlotReelHighlightStrategy", "MetaData": {"SymbolNames": ["SEVEN"], "HighlightBundleName": "fruit",
//              "HighlightPathName": "Prefabs/Glow", "HighlightSoundName": "Sevens"}}
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// Shows its effect on every reel whose visible symbols are all in SymbolNames, or on all reels if the first name is
// "All".
class SlotReelHighlightStrategy : public ASlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// Shows its effect on reels that have played a special stop sound.
class SlotReelTriggeredHighlightStrategy final : public SlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelTriggeredHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// Shows its effect on reels where each entry of SymbolNames is part of a visible symbol's name. The strategy never
// removes the effect, so the effect has to end by itself.
class LandingEffectStrategy final : public AReelLandingStrategy {
public:
    static void Describe(DescriptionOf<LandingEffectStrategy>& type);
    void OnLand(SlotReelStrategy& reel) override;
    void Reset() override {}

private:
    Routine ShowEffect(Handle<SlotReelStrategy> reel);

    std::string BundleName = "_games/commonzanbara", EffectPathName, SoundEffect;
};

} // namespace ZodaDerira2::Strategies
