#pragma once
// Effects over a whole reel that has stopped, depending on the symbols that have landed on it.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelHighlightStrategies": "Glow", …}},
//     "Glow": {"Type": "SlotReelHighlightStrategy", "MetaData": {"SymbolNames": ["SEVEN"], "HighlightBundleName": "fruit",
//              "HighlightPathName": "Prefabs/Glow", "HighlightSoundName": "Sevens"}}
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// On reels that show nothing but certain symbols; "All" for every reel.
class SlotReelHighlightStrategy : public ASlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// On reels whose stop had a sound of its own.
class SlotReelTriggeredHighlightStrategy final : public SlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<SlotReelTriggeredHighlightStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;
};

// On reels that show all of certain symbols, each recognised by a part of its name. The effect ends by itself.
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
