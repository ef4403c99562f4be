#pragma once
// How reels turn. Usually one serves all reels of a machine.
//
//     "Spin": {"Type": "ReelSpinConfiguration",
//              "MetaData": {"MiddleSpinTime": 0.05, "BeginningSpinTime": 0.3, "EndingSpinTime": 0.4}}
#include "slots/config/Counts.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AReelSpinSubStrategy;

class ReelSpinConfiguration final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelSpinConfiguration>& type);

    int32_t PaddingBefore() const { return CountOf(SpinResultPaddingBeforeCount); } // symbols above the window
    int32_t PaddingAfter() const { return CountOf(SpinResultPaddingAfterCount); }   // and below it

    int32_t SpinResultPaddingBeforeCount = 1, SpinResultPaddingAfterCount = 1;
    bool UsePaddingConstants = true; // else as many as a reply has; the key is "UsePaddingConstantsSetter"
    bool UseBackEndPadding = true;   // the reply's; else only what completes tall symbols

    float BeginningSpinTime = 0; // in seconds: of the wind-up,
    float MiddleSpinTime = 0;    // of a step by one symbol, which must be above 0,
    float EndingSpinTime = 0;    // of the swing at the end,
    float EndingDelayTime = 0;   // and from the last step until the reel counts as stopped
    float BeginningEasingAdjustment = 1.70158f, EndingEasingAdjustment = 1.70158f; // how far it backs up, and swings
    float SymbolPositionDelta = 0;                                                 // 0: from the symbols' positions
    float IntroTime = 0.4f;
    std::string TallSymbolDigitSeparator = "_";

    float NudgeTime = 0.4f;
    bool InvertNudging = false;
    std::string NudgeDownSoundName = "Nudge", NudgeUpSoundName = "Nudge";
    float NudgeSoundVolume = 0.5f;

    std::vector<Handle<AReelSpinSubStrategy>> CommonSubStrategies; // for all reels, after their own
};

} // namespace ZodaDerira2::Strategies
