#pragma once
// Make the stops of a spin sound more and more promising: each reel that brings what the player hopes for climbs a rung
// of a ladder, and stops with the sound of that rung. Other reels keep the usual sound.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"ReelStopSoundStrategies": "Hopes", …}},
//     "Hopes": {"Type": "ReelStopSoundStrategy", "MetaData": {"SymbolName": "BONUS"},
//               "Strategies": {"SoundConfigurations": ["First", "Second"]}},
//     "First": {"Type": "ReelStopSoundConfiguration", "MetaData": {"SoundName": "Bonus1", "ValidIndices": [0, 1, 2]}},
//     "Second": {"Type": "ReelStopSoundConfiguration",
//                "MetaData": {"SoundName": "Bonus2", "ValidIndices": [1, 2, 3], "FireCustomEvent": "HopeRises"}}
//     "call Hopes Disable"                                       until "call Hopes Enable"
#include "slots/reels/ReelSetAddOns.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

namespace ZodaDerira2::Strategies {

// A rung.
class ReelStopSoundConfiguration final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundConfiguration>& type);

    std::string SoundName;
    std::string FireCustomEvent;       // sent with the number of the reel; empty: none
    std::vector<int32_t> ValidIndices; // places in the order of stopping at which it may be climbed
    float MinimumSymbolCount = 1;      // on that reel
};

class ReelStopSoundStrategy : public AReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override { CurrentSoundConfigurationsIndex = 0; }

    std::string SymbolName;    // counts alone
    Words SymbolNames;         // all of these count together
    Words CombinedSymbolsList; // the same, but no event is sent
    std::vector<Handle<ReelStopSoundConfiguration>> SoundConfigurations;
    int32_t CurrentSoundConfigurationsIndex = 0;

protected:
    using Rung = ReelStopSoundConfiguration;
    const Rung* NextRung() const;                               // null beyond the last one
    const Rung* NextRungOn(const SlotReelStrategy& reel) const; // also null if it may not be climbed there
    bool HasNamed(const SlotReelStrategy& reel, const Rung& rung) const;
    bool HasCombined(const SlotReelStrategy& reel, const Rung& rung) const;
    std::string Climb(SlotReelStrategy& reel, const Rung& rung);
    std::string ClimbAndTell(SlotReelStrategy& reel, const Rung& rung);

private:
    void Enable() { _isDisabled = false; }
    void Disable() { _isDisabled = true; }
    bool _isDisabled = false; // derived classes that choose the sound themselves ignore this
};

// Counts SymbolNames alone.
class MultiSymbolReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSymbolReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

// Starts again for each playfield. MinimumSymbolCount is the number of its reels that must have had a sound before.
class MultiSlotsReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    int32_t _landed = 0;
};

// Climbs wherever its symbols land, and sends no events.
class BrisvaneReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

} // namespace ZodaDerira2::Strategies
