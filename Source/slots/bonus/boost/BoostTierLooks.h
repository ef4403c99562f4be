#pragma once
// Strategies for small effects that depend on the tier of the bet or of the boost.
//
//     "Emblems": {"Type": "BoostTierToObjectToggleStrategy", "Tags": {"SceneObjects": ["Gold", "Diamond"]}}
//     "call Emblems ActivateBoostTierSceneObject"      shows "Gold" if "CurrentBoostTier" is 2, "Diamond" for 3
//
//     "Door": {"Type": "BoostTierToTriggerAnimStrategy", "Tags": {"AnimatorSceneObject": "Door"},
//              "MetaData": {"TierOrderedAnimNamesList": ["Open1", "Open2"]}}
//     "call Door PlayAnimBasedOnCurrentTier"           plays "Open1" for tier 2, "Open2" for tier 3
//
//     "Steps": {"Type": "BetTierAnimationStrategy", "MetaData": {"AnimationNameList": ["Low", "Low", "High"]}}
//                                                      after each bet change, sends the event at the bet's index
//
//     "Rate": {"Type": "BoostedFreeSpinsBetTierMessage", "Strategies": {"FreeSpinsMessage": "RateTexts",
//              "BaseGameBetTierWritableModel": "Tier", "FreeSpinsBetTierWritableModel": "WonTier"}}
//     "wait Rate Enable"                               shows RateTexts if free spins and bet have different tiers
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class BoostTierToObjectToggleStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostTierToObjectToggleStrategy>& type);

private:
    void ActivateBoostTierSceneObject();
    void Hide() { ShowOnly(-1); }
    void ShowOnly(int32_t index);

    std::vector<Handle<SceneObject>> SceneObjects;
    int32_t TierToSceneObjectListDifference = 2;
};

class BoostTierToTriggerAnimStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostTierToTriggerAnimStrategy>& type);

private:
    void PlayAnimBasedOnCurrentTier();

    Handle<SceneObject> AnimatorSceneObject;
    Words TierOrderedAnimNamesList;
    int32_t TierToAnimIndexDifference = 2;
};

class BetTierAnimationStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BetTierAnimationStrategy>& type);
    void FinalizeStrategy() override;

private:
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    Words AnimationNameList; // no event is sent for an empty name
};

class BoostedFreeSpinsBetTierMessage final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostedFreeSpinsBetTierMessage>& type);

private:
    Routine Enable();
    Routine Disable();

    Handle<BetTierWritableModelHelper> BaseGameBetTierWritableModel, FreeSpinsBetTierWritableModel;
    Handle<SceneObjectListStrategy> FreeSpinsMessage;
    float ShowTime = 4;
};

} // namespace ZodaDerira2::Strategies
