#pragma once
// Counts diamonds while the reels stop. Certain symbols are worth one, two or three diamonds. A message appears when
// the count reaches a limit, and another one after the last reel if there are enough diamonds.
//
//     "Count3": {"Type": "BrisvaneDiamondsReelSubStrategy", "Tags": {"Animator": "Messages"},
//                "MetaData": {"BrisvanePlusOneSymbol": "gem", "SmokingHotLimit": 1, "OnFireLimit": 2, "YouGotItLimit": 2}},
//     "Reel3": {"Strategies": {"SlotReelSubStrategies": "Count3"}}         likewise for each reel
//
// All reels share one count, so they must stop one after another. The `Animator` object shows messages when its
// triggers are set.
#include "slots/reels/ReelSetAnticipationStrategy.h"
#include "slots/reels/ReelSubStrategies.h"

namespace ZodaDerira2::Strategies {

using DiamondNames = std::array<std::string, 3>; // the symbols that are worth one, two and three diamonds

class BrisvaneDiamondsReelSubStrategy final : public AnimateSymbolsInReelSubStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneDiamondsReelSubStrategy>& type);
    void Created() override {
        using Self = BrisvaneDiamondsReelSubStrategy;
        On(ArtEvent::BEGIN_SPIN, &Self::Handle_BEGIN_SPIN);
        On(ArtEvent::SLAMSTOP_PRESSED, &Self::Handle_SLAMSTOP_PRESSED);
    }

    void Init(SlotReelStrategy& reel) override;
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    // Resets the flag this early because the player may stop the reels before OnReelStart is called.
    void Handle_BEGIN_SPIN() { _isSlamStopped = false; }
    void Handle_SLAMSTOP_PRESSED() { _isSlamStopped = true; }
    void ResetCount();
    void CountDiamonds();
    void ShowMessage(const std::string& trigger) const;
    void SetAnimatorTrigger(const std::string& trigger) const;
    Routine ShowResult(int32_t total);

    DiamondNames _diamonds;
    Handle<SceneObject> Animator;
    int32_t SmokingHotLimit = 5, OnFireLimit = 9, YouGotItLimit = 5;
    std::string SmokingHotEventName = "SmokingHot", OnFireEventName = "OnFire", YouGotItEventName = "YouGotIt";
    int32_t FinalReelSlotIndex = 4;
    float FinalReelSlotDelayLengthWin = 2, FinalReelSlotDelayLengthLose = 0.75f;
    bool _isSlamStopped = false; // whether the player stopped the reels early; if so, only the result is shown
};

// Delays the next reel once there are enough diamonds. This class sends events instead of showing effects, so the keys
// for effect paths in the base class contain the names of events.
class BrisvaneDiamondsReelSetAnticipationStrategy final : public ReelSetAnticipationStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneDiamondsReelSetAnticipationStrategy>& type);
    BrisvaneDiamondsReelSetAnticipationStrategy() { AnticipationThreshold = 3; }
    float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) override;

protected:
    Routine Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet, int32_t place) override;

private:
    int32_t CountDiamondsOn(const SlotReelStrategy& reel) const;

    DiamondNames _diamonds;
};

} // namespace ZodaDerira2::Strategies
