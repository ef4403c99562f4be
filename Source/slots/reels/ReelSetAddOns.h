#pragma once
// Base classes of strategies that take part when the reels of a set stop. A reel set calls them in the order of its
// configuration.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy;
class ReelSetStrategy;

// Decides whether a reel may build up anticipation.
class AValidateReelAnticipationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AValidateReelAnticipationStrategy>& type);
    virtual bool Activate(int32_t reelIndex) = 0;
};

// Makes the player wait for the next reel when much depends on it.
class AReelSetAnticipationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelSetAnticipationStrategy>& type);

    // Returns the delay after the reel at that index of StopSpinReelOrder. Any result other than `baseDelay` starts the
    // anticipation.
    virtual float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) = 0;
    virtual void ShowAnticipationEffect(SlotReelStrategy& reel, ReelSetStrategy& reelSet,
                                        int32_t stopSpinReelOrderIndex) = 0;
    virtual void StopAnticipationEffect() = 0;
    virtual void SetValidIndices(const Words& words) = 0;
    virtual void SetMinimumAnticipationSymbolCount(const Words& words) = 0;

    std::string SymbolName;    // the symbol that the player hopes for
    Words CombinedSymbolsList; // if SymbolName is empty: these symbols are counted together
    float MinimumAnticipationSymbolCount = 0, MinimumTriggeringSymbolCount = 0;
    std::vector<int32_t> ValidIndices; // indexes in the reel set's StopSpinReelOrder
    float AnticipationDelay = 0, AnticipationDestroyDelay = 0;
    Vec3 OffSet;
    std::string AnticipationBundleName;
    Words AnticipationWinPathNames, AnticipationLosePathNames;
    std::string AnticipationSoundName;
    float AnticipationEffectY = 0, AnticipationEffectZ = 0;
    int32_t AnticipationThreshold = 0;
    Handle<AValidateReelAnticipationStrategy> ValidateAnticipationStrategy;
};

// Chooses what is heard when a reel stops.
class AReelStopSoundStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelStopSoundStrategy>& type);
    virtual std::string FindReelStopSoundName(SlotReelStrategy& reel) = 0; // empty: no sound of its own
    virtual void Reset() = 0;                                              // called when a spin begins
};

// Shows what has landed on a reel.
class ASlotReelHighlightStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ASlotReelHighlightStrategy>& type);
    virtual void HighlightReel(SlotReelStrategy& reel) = 0;

    Words SymbolNames;
    std::string HighlightBundleName = "main", HighlightPathName, HighlightSoundName;
    float HighlightDisplayDelay = 1; // how many seconds it is shown

protected:
    Routine ShowEffect(Handle<SlotReelStrategy> reel);
};

// Changes what has landed on a reel, until it starts again.
class AReelLandingStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelLandingStrategy>& type);
    virtual void OnLand(SlotReelStrategy& reel) = 0;
    virtual void Reset() = 0;

    Words SymbolNames;
};

// Is called for each reel that has stopped.
class AReelStopStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelStopStrategy>& type);
    void Created() override { On(CoreEvents::REEL_STOPPED, &AReelStopStrategy::Handle_REEL_STOPPED); }

protected:
    virtual void Handle_REEL_STOPPED(const Value& reel) = 0;
};

// Sends SYMBOL_LANDED_TRIGGERED with reel and row for each symbol in the reel's window.
class ReelStopStrategy final : public AReelStopStrategy {
public:
    static void Describe(DescriptionOf<ReelStopStrategy>& type);

protected:
    void Handle_REEL_STOPPED(const Value& reel) override;
};

} // namespace ZodaDerira2::Strategies
