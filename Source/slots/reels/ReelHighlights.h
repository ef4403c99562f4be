#pragma once
// Effects over a whole reel that has stopped, depending on the symbols that have landed on it.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelHighlightStrategies": "Glow", …}},
//     "Glow": {"Type": "SlotReelHighlightStrategy", "MetaData": {"SymbolNames": ["SEVEN"], "HighlightBundleName": "fruit",
//              "HighlightPathName": "Prefabs/Glow", "HighlightSoundName": "Sevens"}}
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// Shows its effect on reels on which all visible symbols are in SymbolNames, or on every reel if the first name there
// is "All".
class SlotReelHighlightStrategy : public ASlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// Shows its effect on reels whose stop had a sound of its own.
class SlotReelTriggeredHighlightStrategy final : public SlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelTriggeredHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// Shows its effect on reels that have a symbol for each of the SymbolNames, which may be parts of names. The effect
// ends by itself.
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
