#include "slots/bonus/boost/BoostedSymbolTierFX.h"

#include "slots/bonus/boost/BetTierController.h"
#include "slots/model/SpinModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

void BoostedSymbolTierFX::Describe(DescriptionOf<BoostedSymbolTierFX>& type) {
    using Self = BoostedSymbolTierFX;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, BetTierWritableModel, BoostedSymbolEffectsGroups, BoostedSymbolEffectsThresholds,
            BoostedSymbolEffectsDelays, SymbolName, EffectsContainer, ReelsShroudAnimator, ReelsShroudContainer,
            ExtraBoostedSymbolMessageAnimator, ExtraBoostedSymbolMessageContainer, ExtraBoostedSymbolTextSceneObject,
            ExtraBoostedSymbolAwardText, AddingBoostedSymbolAwardText, DelayForTierDoober)
    QZ_EACH(QZ_RECORD_FIELD, BoostedSymbolContainerAnimationName, ShroudAnimationFadeIn, ShroudAnimationFadeOut,
            BoostedSymbolTextAnimationIn, SFXDooberFlourish, SFXDooberFlyout, AnimateOnBetUpIntoTier,
            DooberTargetOffsetFromCenterX, DooberTargetOffsetFromCenterY, DooberTargetOffsetFromCenterZ)
    QZ_EACH(QZ_STRATEGY_METHOD, SetActive, AnimateBoostedSymbols, AnimateBoostedSymbolsFirstSpinOrOnBoostedSymbolCount,
            AnimateBoostedSymbolsEverySpin, AnimateBoostedSymbolsOnBoostedSymbolCount)
}

void BoostedSymbolTierFX::FinalizeStrategy() {
    if (ExtraBoostedSymbolTextSceneObject) _message = ExtraBoostedSymbolTextSceneObject->GetBelow<Label>();
    StartRoutine(SetActive({"false"}));
    for (const auto& animator : {ReelsShroudAnimator, ExtraBoostedSymbolMessageAnimator})
        if (animator) animator->ForceInit();
}

Routine BoostedSymbolTierFX::SetActive(Words words) {
    const bool isShown = Word(words, 0) == "true";
    if (EffectsContainer) EffectsContainer->SetActive(isShown);
    std::vector<Handle<SceneObjectListStrategy>> lists = BoostedSymbolEffectsGroups;
    if (isShown) lists.resize(std::min(lists.size(), BoostedSymbolEffectsThresholds.size()));
    lists.insert(lists.end(), {ReelsShroudContainer, ExtraBoostedSymbolMessageContainer});
    for (const auto& list : lists)
        if (list) StartRoutine(list->SetActive(words));
    co_await NextFrame();
}

Routine BoostedSymbolTierFX::AnimateBoostedSymbols() {
    return AnimateOnBetUpIntoTier ? AnimateBoostedSymbolsFirstSpinOrOnBoostedSymbolCount()
                                  : AnimateBoostedSymbolsOnBoostedSymbolCount();
}

Routine BoostedSymbolTierFX::AnimateBoostedSymbolsFirstSpinOrOnBoostedSymbolCount() {
    const int32_t tier = TierOf(BetTierWritableModel);
    const bool hasClimbed = tier > std::exchange(_lastTier, tier);
    return hasClimbed ? AnimateBoostedSymbolsEverySpin() : AnimateBoostedSymbolsOnBoostedSymbolCount();
}

Routine BoostedSymbolTierFX::AnimateBoostedSymbolsEverySpin() {
    const int32_t tier = TierOf(BetTierWritableModel);
    if (tier < 1) co_return;
    co_await Announce(AddingBoostedSymbolAwardText);
    for (int32_t group = 0; group < std::min(tier, 3); ++group) ShowEffectsGroup(static_cast<size_t>(group));
    Animator* const animator = EffectsContainer ? EffectsContainer->Get<Animator>() : nullptr;
    PlayAnimation(animator, BoostedSymbolContainerAnimationName);
    co_await FadeOutShroudLater(static_cast<size_t>(tier) - 1);
}

Routine BoostedSymbolTierFX::AnimateBoostedSymbolsOnBoostedSymbolCount() {
    const int32_t count = GetBoostedSymbolCount();
    std::vector<size_t> groups;
    for (size_t i = 0; i < BoostedSymbolEffectsThresholds.size(); ++i)
        if (count >= BoostedSymbolEffectsThresholds[i]) groups.push_back(i);
    if (groups.empty()) {
        if (EffectsContainer) EffectsContainer->SetActive(false);
        co_return;
    }
    co_await Announce(ExtraBoostedSymbolAwardText);
    for (const size_t group : groups) ShowEffectsGroup(group);
    co_await FadeOutShroudLater(groups.back());
}

int32_t BoostedSymbolTierFX::GetBoostedSymbolCount() const {
    const auto spin = Model<SpinModelStrategy>();
    const auto names = Model<SpinMetaDataModelStrategy>();
    int32_t count = 0;
    if (spin && names)
        for (const auto& reel : spin->ReelsBySymbolIndex)
            for (const int32_t symbol : reel)
                count += symbol >= 0 && symbol < std::ssize(names->SymbolsAtIndexPosition) &&
                         names->SymbolsAtIndexPosition[static_cast<size_t>(symbol)] == SymbolName;
    return count;
}

Routine BoostedSymbolTierFX::Announce(std::string message) {
    for (const auto& list : {ReelsShroudContainer, ExtraBoostedSymbolMessageContainer})
        if (list) StartRoutine(list->SetActive({"true"}));
    if (_message) _message->_text = Translated(message);
    Play(ReelsShroudAnimator, ShroudAnimationFadeIn);
    Play(ExtraBoostedSymbolMessageAnimator, BoostedSymbolTextAnimationIn);
    const Vec3 offset{DooberTargetOffsetFromCenterX, DooberTargetOffsetFromCenterY, DooberTargetOffsetFromCenterZ};
    DispatchEvent(CoreEvents::BETBOOSTER_CELEBRATETIER,
                  TierAndTargetStruct{TierOf(BetTierWritableModel), Game().View->WorldPosition() + offset});
    PlaySound(SFXDooberFlourish);
    co_await TimeSpan::FromSeconds(DelayForTierDoober);
    PlaySound(SFXDooberFlyout);
    if (EffectsContainer) EffectsContainer->SetActive(true);
}

void BoostedSymbolTierFX::ShowEffectsGroup(size_t group) {
    if (group < BoostedSymbolEffectsGroups.size() && BoostedSymbolEffectsGroups[group])
        StartRoutine(BoostedSymbolEffectsGroups[group]->SetActive({"true"}));
}

Routine BoostedSymbolTierFX::FadeOutShroudLater(size_t lastGroup) {
    const auto& delays = BoostedSymbolEffectsDelays;
    if (!delays.empty()) co_await TimeSpan::FromSeconds(delays[std::min(lastGroup, delays.size() - 1)]);
    Play(ReelsShroudAnimator, ShroudAnimationFadeOut);
}

void BoostedSymbolTierFX::Play(const Handle<AnimationControllerStrategy>& animator, const std::string& state) {
    if (animator) animator->StartRoutine(animator->Play({state}));
}

} // namespace ZodaDerira2::Strategies
