#pragma once
// Strategies that choose a special sound for reels that stop with symbols that the player hopes for. The sounds form a
// ladder: each such reel climbs to the next rung, and stops with the sound of that rung. Other reels keep the usual
// sound.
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

// A rung of the ladder.
class ReelStopSoundConfiguration final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundConfiguration>& type);

    std::string SoundName;
    std::string FireCustomEvent;       // sent with the number of the reel; empty: none
    std::vector<int32_t> ValidIndices; // the reels that may climb it, by their order of stopping
    float MinimumSymbolCount = 1;      // symbols that the reel must have
};

class ReelStopSoundStrategy : public AReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override { CurrentSoundConfigurationsIndex = 0; }

    std::string SymbolName;    // a reel climbs if it has enough of these symbols
    Words SymbolNames;         // or enough of these, counted together
    Words CombinedSymbolsList; // or of these, but then no event is sent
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

// Counts only SymbolNames: SymbolName and CombinedSymbolsList have no effect.
class MultiSymbolReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSymbolReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

// Begins at the first rung on each playfield. For SymbolName, MinimumSymbolCount is the number of reels of the
// playfield that must already have had a sound.
class MultiSlotsReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    int32_t _landed = 0;
};

// Ignores ValidIndices and SymbolNames, and sends no events.
class BrisvaneReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

} // namespace ZodaDerira2::Strategies
