#pragma once
// Counts diamonds while the reels stop. Symbols are worth one, two or three of them; the more there are, the more
// excited the messages. The last reel says whether it was enough.
//
//     "Count3": {"Type": "BrisvaneDiamondsReelSubStrategy", "Tags": {"Animator": "Messages"},
//                "MetaData": {"BrisvanePlusOneSymbol": "gem", "SmokingHotLimit": 1, "OnFireLimit": 2, "YouGotItLimit": 2}},
//     "Reel3": {"Strategies": {"SlotReelSubStrategies": "Count3"}}         and so on each reel
//
// All reels share one count, so they must stop one after another. The messages are triggers of the object's animator.
#include "slots/reels/ReelSetAnticipationStrategy.h"
#include "slots/reels/ReelSubStrategies.h"

namespace ZodaDerira2::Strategies {

using DiamondNames = std::array<std::string, 3>; // the symbols that are worth one, two and three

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
    void Handle_BEGIN_SPIN() { _isSlamStopped = false; } // not in OnReelStart: the player may stop reels before that
    void Handle_SLAMSTOP_PRESSED() { _isSlamStopped = true; }
    void ResetCount();
    void CountReel();
    void ShowMessage(const std::string& trigger) const;
    void Fire(const std::string& trigger) const;
    Routine ShowResult(int32_t total);

    DiamondNames _diamonds;
    Handle<SceneObject> Animator;
    int32_t SmokingHotLimit = 5, OnFireLimit = 9, YouGotItLimit = 5;
    std::string SmokingHotEventName = "SmokingHot", OnFireEventName = "OnFire", YouGotItEventName = "YouGotIt";
    int32_t FinalReelSlotIndex = 4;
    float FinalReelSlotDelayLengthWin = 2, FinalReelSlotDelayLengthLose = 0.75f;
    bool _isSlamStopped = false; // the player has stopped the reels early: only the result is shown
};

// Makes the player wait for the next reel once there are enough diamonds. It sends events instead of showing effects:
// the keys that contain paths in the base class contain the names of events.
class BrisvaneDiamondsReelSetAnticipationStrategy final : public ReelSetAnticipationStrategy {
public:
    static void Describe(DescriptionOf<BrisvaneDiamondsReelSetAnticipationStrategy>& type);
    BrisvaneDiamondsReelSetAnticipationStrategy() { AnticipationThreshold = 3; }
    float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) override;

protected:
    Routine Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet, int32_t place) override;

private:
    int32_t CountOn(const SlotReelStrategy& reel) const;

    DiamondNames _diamonds;
};

} // namespace ZodaDerira2::Strategies
