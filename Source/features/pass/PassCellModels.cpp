#include "features/pass/PassCellModels.h"

#include "game/MetaSimulation.h"
#include "game/loot/LootPreview.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ZidorPassMileStoneRewardModel, NamedModelCollection, Claimed, ReadyToClaim, NotReady, RewardIcon,
               RewardCount, ActiveCell, HasPreview, LootVomitModel)
QZ_SCREEN_DATA(ZidorPassMainProgressCellModel, NamedModelCollection, MileStoneIndex, PassPoints, NormalReward,
               GoldReward, MilestoneCompleted, MileStoneProgress, IsCurrentTier, BringIntoView, UnlockedGoldPass,
               ActiveReachMileStoneVFX, ActiveUnlockVFX)
QZ_SCREEN_DATA(BonusBankRewardItemModel, NamedModelCollection, RewardIcon, RewardCount)
QZ_SCREEN_DATA(ZidorPassBonusBankModel, NamedModelCollection, MilestonePassPointBonusBankProgressValue,
               MilestonePassPointBonusBankProgressBar, IsReachedBonusBank, HasRewardClaimable, IsOpening,
               GroupRewardTimelineName, BonusBankRewardList, BonusBankLootVomitModel, BringIntoView)

ZidorPassMileStoneRewardModel::ZidorPassMileStoneRewardModel(int32_t mileStone, const ProtoZidorPassMileStone& proto,
                                                             bool isGolden)
    : MileStone(mileStone), IsGolden(isGolden), Proto((isGolden ? proto.GoldReward : proto.NormalReward).Proto()),
      RewardIcon(Proto ? Proto->Icon : ""), RewardCount(Proto && Proto->Desc ? TextOf(Proto->Desc) : ""),
      ActiveCell(Proto != nullptr) {}

void ZidorPassMileStoneRewardModel::SetRewardStatus(PassRewardStatus status) {
    Claimed->Set(status == PassRewardStatus::Claimed);
    ReadyToClaim->Set(status == PassRewardStatus::Claimable);
    NotReady->Set(status == PassRewardStatus::UnClaimable);
}

ZidorPassMainProgressCellModel::ZidorPassMainProgressCellModel(const ProtoZidorPass& pass, int32_t index)
    : MileStoneIndex(index + 1), PassPoints(pass.PointsTo(index)),
      NormalReward(New<ZidorPassMileStoneRewardModel>(index, *pass.MileStones.at(static_cast<size_t>(index)), false)),
      GoldReward(New<ZidorPassMileStoneRewardModel>(index, *pass.MileStones.at(static_cast<size_t>(index)), true)) {}

void ZidorPassBonusBankModel::Update(const ZidorPassManager& pass, const Ref<MetaSimulation>& player) {
    const ZidorPassManager::Goal tier = pass.CurrentBonusTier();
    MilestonePassPointBonusBankProgressValue->Set(tier.ToString());
    MilestonePassPointBonusBankProgressBar->Set(tier.Ratio());
    IsReachedBonusBank->Set(pass.IsReachBonusBank());
    HasRewardClaimable->Set(pass.CanClaimBonusBankReward());

    BonusBankRewardList->Clear();
    const auto season = pass.Pass();
    const auto reward = season ? season->BonusBank->Tier1Reward.Proto() : nullptr;
    if (!reward) return;
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*reward->Loot, New<LootMetaSimContext>(player))) {
        if (loot.lootType != LootType::Resource) continue; // the bank only pays out resources
        const auto amount = season->BonusBank->RewardForTier(FixedPointNumber(loot.LowerRange), tier.Index);
        // The first two rewards have their own images in the content.
        const int32_t index = BonusBankRewardList->Count();
        const std::string& picture = index == 0 ? reward->Icon : index == 1 ? reward->Icon2 : loot.ImageResourceId;
        BonusBankRewardList->Add(
            New<BonusBankRewardItemModel>(picture, Format(DeviceCulture(), "{0:N0}", amount.ToInt())));
    }
}

} // namespace Brackwen::Client
