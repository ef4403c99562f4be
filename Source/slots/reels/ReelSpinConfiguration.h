#pragma once
// Settings for how reels turn. Usually one serves all reels of a machine.
//
//     "Spin": {"Type": "ReelSpinConfiguration",
//              "MetaData": {"MiddleSpinTime": 0.05, "BeginningSpinTime": 0.3, "EndingSpinTime": 0.4}}
#include "slots/config/Counts.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AReelSpinSubStrategy;

// If `isConstant` is set, reels have as many symbols above and below the window as their configuration says, otherwise
// as many as the reply. All reels of a machine share this setting.
struct ReelPadding final : Object {
    explicit ReelPadding(SlotGame&) {}
    bool isConstant = true;
};

class ReelSpinConfiguration final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelSpinConfiguration>& type);
    void Destroyed() override { SetUsePaddingConstants(true); }

    bool UsePaddingConstants() const { return Game().Service<ReelPadding>().isConstant; }
    void SetUsePaddingConstants(bool use) { Game().Service<ReelPadding>().isConstant = use; }

    int32_t PaddingBefore() const { return CountOf(SpinResultPaddingBeforeCount); } // symbols above the window
    int32_t PaddingAfter() const { return CountOf(SpinResultPaddingAfterCount); }   // symbols below the window

    int32_t SpinResultPaddingBeforeCount = 1, SpinResultPaddingAfterCount = 1;
    // Takes the symbols around the window from the reply. If false, they come from the strip, except for the missing
    // pieces of tall symbols.
    bool UseBackEndPadding = true;

    float BeginningSpinTime = 0; // seconds of the wind-up
    float MiddleSpinTime = 0;    // seconds of a step by one symbol; must be above 0
    float EndingSpinTime = 0;    // the reel overshoots for 40 to 70 % of these seconds
    float EndingDelayTime = 0;   // seconds from the last step until the reel counts as stopped
    // How far the reel backs up at the beginning, and how far it overshoots at the end.
    float BeginningEasingAdjustment = 1.70158f, EndingEasingAdjustment = 1.70158f;
    float SymbolPositionDelta = 0; // 0: from the symbols' positions
    float IntroTime = 0.4f;
    std::string TallSymbolDigitSeparator = "_";

    float NudgeTime = 0.4f;
    bool InvertNudging = false;
    std::string NudgeDownSoundName = "Nudge", NudgeUpSoundName = "Nudge";
    float NudgeSoundVolume = 0.5f;

    std::vector<Handle<AReelSpinSubStrategy>> CommonSubStrategies; // of all reels, called after their own
};

} // namespace ZodaDerira2::Strategies
