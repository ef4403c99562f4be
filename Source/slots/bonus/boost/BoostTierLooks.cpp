#include "slots/bonus/boost/BoostTierLooks.h"

#include "slots/model/WagerController.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BoostTierToObjectToggleStrategy, AViewStrategy, (SceneObjects, TierToSceneObjectListDifference),
            (ActivateBoostTierSceneObject, Hide))
QZ_STRATEGY(BoostTierToTriggerAnimStrategy, AViewStrategy,
            (AnimatorSceneObject, TierOrderedAnimNamesList, TierToAnimIndexDifference), (PlayAnimBasedOnCurrentTier))
QZ_STRATEGY(BetTierAnimationStrategy, AViewStrategy, (AnimationNameList), ())
QZ_STRATEGY(BoostedFreeSpinsBetTierMessage, AViewStrategy,
            (BaseGameBetTierWritableModel, FreeSpinsBetTierWritableModel, FreeSpinsMessage, ShowTime),
            (Enable, Disable))

static constexpr const char* cBoostTier = "CurrentBoostTier";

void BoostTierToObjectToggleStrategy::ActivateBoostTierSceneObject() {
    const int64_t tier = Values().Find(cBoostTier) ? Values().GetAsLong(cBoostTier) : -1;
    const auto index = static_cast<int32_t>(tier) - TierToSceneObjectListDifference;
    if (index >= 0) ShowOnly(index);
}

void BoostTierToObjectToggleStrategy::ShowOnly(int32_t index) {
    for (int32_t i = 0; i < std::ssize(SceneObjects); ++i)
        if (SceneObject* object = SceneObjects[static_cast<size_t>(i)].Get()) object->SetActive(i == index);
}

void BoostTierToTriggerAnimStrategy::PlayAnimBasedOnCurrentTier() {
    const int64_t tier = Values().GetAsLong(cBoostTier), index = tier - TierToAnimIndexDifference;
    if (tier < 1 || !AnimatorSceneObject || index < 0 || index >= std::ssize(TierOrderedAnimNamesList)) return;
    PlayAnimation(AnimatorSceneObject->Get<Animator>(), TierOrderedAnimNamesList[static_cast<size_t>(index)]);
}

void BetTierAnimationStrategy::FinalizeStrategy() {
    On(CoreEvents::CHANGE_WAGER_COMPLETE, &BetTierAnimationStrategy::Handle_CHANGE_WAGER_COMPLETE);
}
void BetTierAnimationStrategy::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    const int32_t bet = data.Is<BetResponse>() ? data.As<BetResponse>()._betIndex : 0;
    const std::string name = bet >= 0 ? Word(AnimationNameList, static_cast<size_t>(bet)) : std::string();
    if (!name.empty()) DispatchEvent(name);
}

Routine BoostedFreeSpinsBetTierMessage::Enable() {
    const auto &bet = BaseGameBetTierWritableModel, &won = FreeSpinsBetTierWritableModel;
    if (FreeSpinsMessage && bet && won && bet->GetBetTierId() != won->GetBetTierId()) {
        co_await FreeSpinsMessage->SetActive({"true"});
        co_await TimeSpan::FromSeconds(ShowTime);
    }
    co_await Disable();
}
Routine BoostedFreeSpinsBetTierMessage::Disable() {
    if (FreeSpinsMessage) co_await FreeSpinsMessage->SetActive({"false"});
}

} // namespace ZodaDerira2::Strategies
