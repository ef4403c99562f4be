#pragma once
// Presents the benefits of a boosted bet: the reels are darkened, a message appears, the tier's emblem flies to the
// reels, and groups of effects appear. Higher tiers have more groups.
//
//     "BoostShow": {"Type": "BoostedSymbolTierFX", "MetaData": {"SymbolName": "WILD", "BoostedSymbolEffectsThresholds": [1, 3],
//                   "BoostedSymbolEffectsDelays": [1, 1.5]}, "Strategies": {"BetTierWritableModel": "Tier",
//                   "BoostedSymbolEffectsGroups": ["Sparks", "Flames"], "ReelsShroudAnimator": "Shroud", …}}
//     "wait BoostShow AnimateBoostedSymbols"           // after a spin's reply
//     "wait BoostShow SetActive false"                 // hides everything
//
// The first spin after the bet has reached a higher tier presents that tier. Later spins count the `SymbolName` symbols
// in the reply, and show each group of effects whose threshold is reached.
#include "core/localization/Translated.h"
#include "engine/ui/Label.h"
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class BoostedSymbolTierFX final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostedSymbolTierFX>& type);
    void FinalizeStrategy() override;

private:
    Routine SetActive(Words words);
    Routine AnimateBoostedSymbols();
    Routine AnimateBoostedSymbolsFirstSpinOrOnBoostedSymbolCount();
    Routine AnimateBoostedSymbolsEverySpin();
    Routine AnimateBoostedSymbolsOnBoostedSymbolCount();
    int32_t GetBoostedSymbolCount() const;

    Routine Announce(std::string message); // takes DelayForTierDoober seconds, while the emblem flies in
    void ShowEffectsGroup(size_t group);
    Routine FadeOutShroudLater(size_t lastGroup); // waits for the delay of `lastGroup` first
    void Play(const Handle<AnimationControllerStrategy>& animator, const std::string& state);

    Handle<BetTierWritableModelHelper> BetTierWritableModel;
    std::vector<Handle<SceneObjectListStrategy>> BoostedSymbolEffectsGroups;
    std::vector<int32_t> BoostedSymbolEffectsThresholds;
    std::vector<float> BoostedSymbolEffectsDelays;
    std::string SymbolName = "ExtraWild";
    Handle<SceneObject> EffectsContainer;
    Handle<AnimationControllerStrategy> ReelsShroudAnimator, ExtraBoostedSymbolMessageAnimator;
    Handle<SceneObjectListStrategy> ReelsShroudContainer, ExtraBoostedSymbolMessageContainer;
    Handle<SceneObject> ExtraBoostedSymbolTextSceneObject;
    std::string ExtraBoostedSymbolAwardText = Translatable("Extra Wilds Coming Up!"),
                AddingBoostedSymbolAwardText = Translatable("Adding Extra Wilds!");
    float DelayForTierDoober = 0.75f;
    std::string BoostedSymbolContainerAnimationName, ShroudAnimationFadeIn = "darkening_shroud_fadein",
                                                     ShroudAnimationFadeOut = "darkening_shroud_fadeout",
                                                     BoostedSymbolTextAnimationIn = "textWilds_comein";
    std::string SFXDooberFlourish = "SFXDooberFlourish", SFXDooberFlyout = "SFXFlyoutLoop";
    bool AnimateOnBetUpIntoTier = true;
    float DooberTargetOffsetFromCenterX = 0, DooberTargetOffsetFromCenterY = 0, DooberTargetOffsetFromCenterZ = 0;

    int32_t _lastTier = 0; // the bet's tier at the last spin
    Handle<Label> _message;
};

} // namespace ZodaDerira2::Strategies
