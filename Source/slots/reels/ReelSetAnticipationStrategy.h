#pragma once
// Builds up anticipation: once enough of certain symbols have landed, the next reel takes longer, with a sound and an
// effect on it.
//
//     "Hope": {"Type": "ReelSetAnticipationStrategy",
//              "MetaData": {"SymbolName": "BONUS", "ValidIndices": [1, 2, 3], "AnticipationSoundName": "Hope"}}
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelSetAnticipationStrategy : public AReelSetAnticipationStrategy {
public:
    static void Describe(DescriptionOf<ReelSetAnticipationStrategy>& type);
    ReelSetAnticipationStrategy();

    float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) override;
    void ShowAnticipationEffect(SlotReelStrategy& reel, ReelSetStrategy& reelSet,
                                int32_t stopSpinReelOrderIndex) override;
    void StopAnticipationEffect() override;
    void SetValidIndices(const Words& words) override;
    void SetMinimumAnticipationSymbolCount(const Words& words) override;

protected:
    // Plays the sound, and shows the effect until it ends.
    virtual Routine Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet, int32_t place);
    int32_t CountSymbols(const ReelSetStrategy& reelSet, int32_t lastPlace) const; // on the reels up to `lastPlace`

    bool OnlyPlayValidIndicies = false;
    float Volume = 0.5f;

private:
    bool IsValid(int32_t index) const { return std::ranges::find(ValidIndices, index) != ValidIndices.end(); }

    RoutineId _running;
    Handle<SceneObject> _effect;
};

// Allows anticipation only on reels that the host hasn't locked, and on none before its first reply with
// PossibleColumnLocks.
class ValidateReelLockStrategy final : public AValidateReelAnticipationStrategy {
public:
    static void Describe(DescriptionOf<ValidateReelLockStrategy>& type);
    bool Activate(int32_t reelIndex) override;
};

} // namespace ZodaDerira2::Strategies
