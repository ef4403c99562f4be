#pragma once
// The cells on the track of a season: milestones, with a gift for everybody and one for the golden pass, and after the
// last of them the bonus bank.
//
//     const auto cell = New<ZidorPassMainProgressCellModel>(*pass, 2);      // the third one
//     cell->RewardOf(false)->SetRewardStatus(PassRewardStatus::Claimed);
#include "features/pass/ZidorPassManager.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class ZidorPassMileStoneRewardModel final : public NamedModelCollection {
public:
    ZidorPassMileStoneRewardModel(int32_t mileStone, const ProtoZidorPassMileStone& proto, bool isGolden);
    static void Describe(DescriptionOf<ZidorPassMileStoneRewardModel>& type);
    void SetRewardStatus(PassRewardStatus status);

    const int32_t MileStone;
    const bool IsGolden;
    const Ref<ProtoZidorPassReward> Proto; // may be missing

    Own<BoolModel> Claimed, ReadyToClaim, NotReady;
    Own<SpriteModel> RewardIcon;
    Own<StringModel> RewardCount;
    Own<BoolModel> ActiveCell; // there is a reward
    Own<BoolModel> HasPreview; // there is more to say of it than its picture does
    Own<Client::LootVomitModel> LootVomitModel;
};

class ZidorPassMainProgressCellModel final : public NamedModelCollection {
public:
    ZidorPassMainProgressCellModel(const ProtoZidorPass& pass, int32_t index);
    static void Describe(DescriptionOf<ZidorPassMainProgressCellModel>& type);

    const Ref<ZidorPassMileStoneRewardModel>& RewardOf(bool isGolden) const {
        return isGolden ? GoldReward : NormalReward;
    }
    int32_t Index() const { return MileStoneIndex->Value() - 1; }

    Own<IntModel> MileStoneIndex; // from 1
    Own<IntModel> PassPoints;     // from the milestone before
    Ref<ZidorPassMileStoneRewardModel> NormalReward, GoldReward;
    Own<BoolModel> MilestoneCompleted;
    Own<BoundedNumberModel> MileStoneProgress{0.0f, 1.0f, 0.0f}; // the share of the way from the milestone before
    Own<BoolModel> IsCurrentTier;                                // the player is on the way to it
    Own<BoolModel> BringIntoView;
    Own<BoolModel> UnlockedGoldPass;
    Own<BoolModel> ActiveReachMileStoneVFX, ActiveUnlockVFX; // it was reached, or its golden gift opened, just now
};

class BonusBankRewardItemModel final : public NamedModelCollection {
public:
    BonusBankRewardItemModel(std::string icon, std::string count) : RewardIcon(icon), RewardCount(count) {}
    static void Describe(DescriptionOf<BonusBankRewardItemModel>& type);

    Own<SpriteModel> RewardIcon;
    Own<StringModel> RewardCount;
};

class ZidorPassBonusBankModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ZidorPassBonusBankModel>& type);
    void Update(const ZidorPassManager& pass, const Ref<MetaSimulation>& player);

    Own<StringModel> MilestonePassPointBonusBankProgressValue; // "15/200"
    Own<FloatModel> MilestonePassPointBonusBankProgressBar;    // the same; more than 1 if a full tier waits
    Own<BoolModel> IsReachedBonusBank, HasRewardClaimable;
    Own<BoolModel> IsOpening; // while its reward flies out
    // What comes out when it opens: "Chips", "Diamonds", "ChipsAndDiamonds" or "OtherResources".
    Own<StringModel> GroupRewardTimelineName;
    Own<ArrayModel> BonusBankRewardList; // the next tier's rewards: BonusBankRewardItemModels
    Own<LootVomitModel> BonusBankLootVomitModel;
    Own<BoolModel> BringIntoView;
};

} // namespace Brackwen::Client
