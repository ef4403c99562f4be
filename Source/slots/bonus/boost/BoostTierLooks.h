#pragma once
// Small effects that depend on the tier of the bet or of the boost.
//
//     "Emblems": {"Type": "BoostTierToObjectToggleStrategy", "Tags": {"SceneObjects": ["Gold", "Diamond"]}}
//     "call Emblems ActivateBoostTierSceneObject"      shows the one for "CurrentBoostTier", where 2 is the first
//
//     "Door": {"Type": "BoostTierToTriggerAnimStrategy", "Tags": {"AnimatorSceneObject": "Door"},
//              "MetaData": {"TierOrderedAnimNamesList": ["Open1", "Open2"]}}
//     "call Door PlayAnimBasedOnCurrentTier"           in the same way
//
//     "Steps": {"Type": "BetTierAnimationStrategy", "MetaData": {"AnimationNameList": ["Low", "Low", "High"]}}
//                                                      sends the event at the index of each new bet
//
//     "Rate": {"Type": "BoostedFreeSpinsBetTierMessage", "Strategies": {"FreeSpinsMessage": "RateTexts",
//              "BaseGameBetTierWritableModel": "Tier", "FreeSpinsBetTierWritableModel": "WonTier"}}
//     "wait Rate Enable"                               shows for a while that free spins have another tier than the bet
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class BoostTierToObjectToggleStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostTierToObjectToggleStrategy>& type);

private:
    void ActivateBoostTierSceneObject();
    void Hide() { ShowOnly(-1); }
    void ShowOnly(int32_t place);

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
    Words AnimationNameList; // an empty name sends nothing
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
