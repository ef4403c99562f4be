#pragma once
// Builds anticipation: once enough of certain symbols have landed, the next reel spins longer, with a sound and an
// effect.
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
    // Plays the sound and shows the effect.
    virtual Routine Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet, int32_t orderIndex);
    // Counts the symbols on all reels up to and including this index of StopSpinReelOrder.
    int32_t CountSymbols(const ReelSetStrategy& reelSet, int32_t lastOrderIndex) const;

    bool OnlyPlayValidIndicies = false;
    float Volume = 0.5f;

private:
    bool IsValid(int32_t index) const { return std::ranges::find(ValidIndices, index) != ValidIndices.end(); }

    RoutineId _running;
    Handle<SceneObject> _effect;
};

// Allows anticipation only on reels that the host hasn't locked. Before the first reply with PossibleColumnLocks,
// allows it on no reel.
class ValidateReelLockStrategy final : public AValidateReelAnticipationStrategy {
public:
    static void Describe(DescriptionOf<ValidateReelLockStrategy>& type);
    bool Activate(int32_t reelIndex) override;
};

} // namespace ZodaDerira2::Strategies
