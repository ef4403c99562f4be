#pragma once
// Strategies that choose a special sound for reels that stop with certain symbols, such as bonus symbols. The sounds
// form a ladder: each such reel climbs to the next rung and stops with the sound of that rung. Other reels stop with
// the usual sound.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"ReelStopSoundStrategies": "Hopes", …}},
//     "Hopes": {"Type": "ReelStopSoundStrategy", "MetaData": {"SymbolName": "BONUS"},
//               "Strategies": {"SoundConfigurations": ["First", "Second"]}},
//     "First": {"Type": "ReelStopSoundConfiguration", "MetaData": {"SoundName": "Bonus1", "ValidIndices": [0, 1, 2]}},
//     "Second": {"Type": "ReelStopSoundConfiguration",
//                "MetaData": {"SoundName": "Bonus2", "ValidIndices": [1, 2, 3], "FireCustomEvent": "HopeRises"}}
//     "call Hopes Disable"                                       no special sounds until "call Hopes Enable"
#include "slots/reels/ReelSetAddOns.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

namespace ZodaDerira2::Strategies {

// A rung of the ladder: its sound, and the conditions for climbing it.
class ReelStopSoundConfiguration final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundConfiguration>& type);

    std::string SoundName;
    std::string FireCustomEvent;       // event to send with the reel's index, or empty
    std::vector<int32_t> ValidIndices; // positions of the reels that may climb this rung; 0 is the first reel to stop
    float MinimumSymbolCount = 1;      // number of matching symbols that the reel must have
};

class ReelStopSoundStrategy : public AReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override { CurrentSoundConfigurationsIndex = 0; }

    // A reel climbs if it has enough symbols named SymbolName, or enough symbols with names in SymbolNames, or enough
    // symbols with names in CombinedSymbolsList. In the last case, no event is sent.
    std::string SymbolName;
    Words SymbolNames;
    Words CombinedSymbolsList;
    std::vector<Handle<ReelStopSoundConfiguration>> SoundConfigurations;
    int32_t CurrentSoundConfigurationsIndex = 0;

protected:
    using Rung = ReelStopSoundConfiguration;
    const Rung* NextRung() const;                               // null after the last rung
    const Rung* NextRungOn(const SlotReelStrategy& reel) const; // also null if `reel` may not climb that rung
    bool HasEnoughNamedSymbols(const SlotReelStrategy& reel, const Rung& rung) const;
    bool HasEnoughCombinedSymbols(const SlotReelStrategy& reel, const Rung& rung) const;
    std::string Climb(SlotReelStrategy& reel, const Rung& rung);
    std::string ClimbAndSendEvent(SlotReelStrategy& reel, const Rung& rung);

private:
    void Enable() { _isDisabled = false; }
    void Disable() { _isDisabled = true; }
    bool _isDisabled = false; // ignored by derived classes that override FindReelStopSoundName
};

// Counts only SymbolNames: SymbolName and CombinedSymbolsList have no effect.
class MultiSymbolReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSymbolReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

// Starts at the first rung on each playfield. For symbols named SymbolName, MinimumSymbolCount is the number of the
// playfield's reels that must already have stopped with such a sound.
class MultiSlotsReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    int32_t _reelsWithSound = 0;
};

// Ignores ValidIndices and SymbolNames, and sends no events.
class BrisvaneReelStopSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneReelStopSoundStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;
};

} // namespace ZodaDerira2::Strategies
