#pragma once
// Settings for the motion of reels. Usually, all reels of a machine share one configuration.
//
//     "Spin": {"Type": "ReelSpinConfiguration",
//              "MetaData": {"MiddleSpinTime": 0.05, "BeginningSpinTime": 0.3, "EndingSpinTime": 0.4}}
#include "slots/config/Counts.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AReelSpinSubStrategy;

// Determines how many symbols reels have above and below the window: if `isConstant` is set, as many as configured,
// otherwise as many as the reply contains. All reels of a machine share this setting.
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

    int32_t PaddingBefore() const { return ClampCount(SpinResultPaddingBeforeCount); } // symbols above the window
    int32_t PaddingAfter() const { return ClampCount(SpinResultPaddingAfterCount); }   // symbols below the window

    int32_t SpinResultPaddingBeforeCount = 1, SpinResultPaddingAfterCount = 1;
    // If true, the symbols outside the window are taken from the reply. If false, they are taken from the strip, except
    // for the missing pieces of tall symbols.
    bool UseBackEndPadding = true;

    float BeginningSpinTime = 0; // duration of the wind-up in seconds
    float MiddleSpinTime = 0;    // seconds per symbol at full speed; must be greater than 0
    float EndingSpinTime = 0;    // in seconds; the reel overshoots for 40 to 70 % of this time
    float EndingDelayTime = 0;   // seconds from the last step until the reel counts as stopped
    // How far the reel backs up at the beginning, and how far it overshoots at the end.
    float BeginningEasingAdjustment = 1.70158f, EndingEasingAdjustment = 1.70158f;
    float SymbolPositionDelta = 0; // distance between adjacent symbols; 0: measured from their positions
    float IntroTime = 0.4f;
    std::string TallSymbolDigitSeparator = "_";

    float NudgeTime = 0.4f;
    bool InvertNudging = false;
    std::string NudgeDownSoundName = "Nudge", NudgeUpSoundName = "Nudge";
    float NudgeSoundVolume = 0.5f;

    std::vector<Handle<AReelSpinSubStrategy>> CommonSubStrategies; // shared by all reels and called after their own
};

} // namespace ZodaDerira2::Strategies
