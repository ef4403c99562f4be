#pragma once
// The cells on the track of the season pass: the milestones, followed by the bonus bank. Each milestone has a gift for
// all players, and another gift for players with the golden pass.
//
//     const auto cell = New<ZidorPassMainProgressCellModel>(*pass, 2);      // the third milestone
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
    const Ref<ProtoZidorPassReward> Proto; // may be null

    Own<BoolModel> Claimed, ReadyToClaim, NotReady;
    Own<SpriteModel> RewardIcon;
    Own<StringModel> RewardCount;
    Own<BoolModel> ActiveCell; // true if there is a reward
    Own<BoolModel> HasPreview; // true if a tap shows details: several gifts, or the possible contents of a prize box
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

    Own<IntModel> MileStoneIndex; // starts at 1
    Own<IntModel> PassPoints;     // points needed from the previous milestone to this one
    Ref<ZidorPassMileStoneRewardModel> NormalReward, GoldReward;
    Own<BoolModel> MilestoneCompleted;
    Own<BoundedNumberModel> MileStoneProgress{0.0f, 1.0f, 0.0f}; // from 0 at the previous milestone to 1 at this one
    Own<BoolModel> IsCurrentTier;                                // true for the next milestone to reach
    Own<BoolModel> BringIntoView;
    Own<BoolModel> UnlockedGoldPass;
    // Effects for reaching the milestone, and for unlocking its golden gift.
    Own<BoolModel> ActiveReachMileStoneVFX, ActiveUnlockVFX;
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
    Own<FloatModel> MilestonePassPointBonusBankProgressBar;    // the points as a ratio; 1 or more if the tier is full
    Own<BoolModel> IsReachedBonusBank, HasRewardClaimable;
    Own<BoolModel> IsOpening; // true while the bank's reward flies out
    // The kind of rewards that the bank pays out when it opens: "Chips", "Diamonds", "ChipsAndDiamonds" or
    // "OtherResources".
    Own<StringModel> GroupRewardTimelineName;
    Own<ArrayModel> BonusBankRewardList; // the current tier's rewards: BonusBankRewardItemModels
    Own<LootVomitModel> BonusBankLootVomitModel;
    Own<BoolModel> BringIntoView;
};

} // namespace Brackwen::Client
