#pragma once
// Base classes of strategies that a reel set calls when its reels stop, in the order of the configuration.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy;
class ReelSetStrategy;

// Decides whether anticipation is allowed on a reel.
class AValidateReelAnticipationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AValidateReelAnticipationStrategy>& type);
    virtual bool Activate(int32_t reelIndex) = 0;
};

// Once enough of certain symbols have landed, delays the stop of the next reel and shows an effect on it.
class AReelSetAnticipationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelSetAnticipationStrategy>& type);

    // Returns the delay between the reel at this index of StopSpinReelOrder and the next one. Any result other than
    // `baseDelay` starts the anticipation.
    virtual float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) = 0;
    virtual void ShowAnticipationEffect(SlotReelStrategy& reel, ReelSetStrategy& reelSet,
                                        int32_t stopSpinReelOrderIndex) = 0;
    virtual void StopAnticipationEffect() = 0;
    virtual void SetValidIndices(const Words& words) = 0;
    virtual void SetMinimumAnticipationSymbolCount(const Words& words) = 0;

    std::string SymbolName;    // the symbol that triggers anticipation
    Words CombinedSymbolsList; // symbols that are counted together if SymbolName is empty
    float MinimumAnticipationSymbolCount = 0, MinimumTriggeringSymbolCount = 0;
    std::vector<int32_t> ValidIndices; // indexes into the reel set's StopSpinReelOrder
    float AnticipationDelay = 0, AnticipationDestroyDelay = 0;
    Vec3 OffSet;
    std::string AnticipationBundleName;
    Words AnticipationWinPathNames, AnticipationLosePathNames;
    std::string AnticipationSoundName;
    float AnticipationEffectY = 0, AnticipationEffectZ = 0;
    int32_t AnticipationThreshold = 0;
    Handle<AValidateReelAnticipationStrategy> ValidateAnticipationStrategy;
};

// Selects the sound that a reel makes when it stops.
class AReelStopSoundStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelStopSoundStrategy>& type);
    virtual std::string FindReelStopSoundName(SlotReelStrategy& reel) = 0; // empty if the reel has no special sound
    virtual void Reset() = 0;                                              // called when a spin begins
};

// Highlights a reel, depending on the symbols that have landed on it.
class ASlotReelHighlightStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ASlotReelHighlightStrategy>& type);
    virtual void HighlightReel(SlotReelStrategy& reel) = 0;

    Words SymbolNames;
    std::string HighlightBundleName = "main", HighlightPathName, HighlightSoundName;
    float HighlightDisplayDelay = 1; // seconds for which the effect is shown

protected:
    Routine ShowEffect(Handle<SlotReelStrategy> reel);
};

// Changes the symbols that have landed on a reel, until the next spin.
class AReelLandingStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelLandingStrategy>& type);
    virtual void OnLand(SlotReelStrategy& reel) = 0;
    virtual void Reset() = 0;

    Words SymbolNames;
};

// Base class of strategies that react to every stop of a reel.
class AReelStopStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelStopStrategy>& type);
    void Created() override { On(CoreEvents::REEL_STOPPED, &AReelStopStrategy::Handle_REEL_STOPPED); }

protected:
    virtual void Handle_REEL_STOPPED(const Value& reel) = 0;
};

// When a reel stops, sends SYMBOL_LANDED_TRIGGERED with reel and row for each symbol in the window.
class ReelStopStrategy final : public AReelStopStrategy {
public:
    static void Describe(DescriptionOf<ReelStopStrategy>& type);

protected:
    void Handle_REEL_STOPPED(const Value& reel) override;
};

} // namespace ZodaDerira2::Strategies
