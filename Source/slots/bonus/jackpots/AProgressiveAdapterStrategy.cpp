#include "slots/bonus/jackpots/AProgressiveAdapterStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AProgressiveAdapterStrategy, AViewStrategy, (),
            (Init, LoadAssets, CreateProgressiveContainer, ProcessSpinEnd, WaitForProgressiveComplete, ResetAutoSpins,
             ShowAllSymbolEffects),
            "ProgressiveSymbolLayerName", "BetUpButtonObject", "WinCelebrationRoot", "SFXHideWinCelebration",
            "ProgressiveSpinButtonStatesDictionary", "NonProgressiveSpinButtonStatesDictionary")

void NTierProgressiveAdapterStrategy::Describe(DescriptionOf<NTierProgressiveAdapterStrategy>& type) {
    using Self = NTierProgressiveAdapterStrategy;
    type.Base<AProgressiveAdapterStrategy>();
    type.Constructor<>();
    type.Method("GetProgressiveName", &Self::GetProgressiveName);
    for (const char* name :
         {"LoadVisualAssetsOnly", "ShowContainer", "HideContainer", "InitProgressiveData", "LoadProgressiveData"})
        type.Method(name, &AViewStrategy::CallWithWords<&Self::WaitAFrame>, {"words"});
    for (const char* name : {"ShortInit", "UpdateSpinButtonStatesDictionary", "SetCurrentBetLevel", "UnlockProgressive",
                             "PlaySoundEffect", "StopSoundEffect", "PlayLoopingSoundEffect", "StopLoopingSoundEffect"})
        type.Method(name, &AViewStrategy::CallWithWords<&Self::DoNothing>, {"words"});
    type.Mark(IgnoredKeys{{"ReelSpinConfigurationData", "ProgressiveSymbolZDepth", "ReelSpinProgressiveSymbolOdds",
                           "SpinButtonStrategy", "ProgressiveSpinButtonStates", "BetsicleInstance",
                           "SFXWinCelebrationLoop", "CustomProgressiveFrameBundle", "CustomProgressiveFramePath"}});
}

} // namespace ZodaDerira2::Strategies
