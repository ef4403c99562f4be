#pragma once
// What was in a box: its main reward, which comes last, and apart from it those that came on top.
//
//     ShowPrizeBoxRewards(services, loot, "offers");
//     ShowPrizeBoxRewards(services, loot, "offers", box);          // in the panel that the box names, with its picture
//
// Up to ten rewards on top stand in two rows; more are scrolled. Button and actions are those of the simple rewards.
// "prize_box_opens", which a timeline triggers, lets the box be heard as its content says.
#include "features/rewards/SimpleRewardsDataProvider.h"

namespace Brackwen::Client {

class PrizeBoxRewardsDataProvider final : public SimpleRewardsDataProvider {
public:
    static constexpr int32_t MAX_BONUS_LOOT_ITEM_DISPLAY_IN_GRID = 10, MAX_BONUS_LOOT_ITEM_IN_ROW = 5;

    static void Describe(DescriptionOf<PrizeBoxRewardsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PrizeBoxRewardsIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> LootRewardItems, BonusLootRewardItems; // of GeneratedLootItemDatas
    Own<ArrayModel> BonusLootRewardRow1, BonusLootRewardRow2;
    Own<BoolModel> HasBonusLootReward, ActiveBonusLoodRewardScrollView, ActiveRow2;
    Own<StringModel> BonusPrizeText, NoBonusPrizeText; // one of them is empty
    Own<SpriteModel> BoxSpriteModel;

private:
    Ref<GeneratedLootItemData> Add(const GeneratedLoot& loot, ArrayModel& list);

    Ref<Sim::Proto::ProtoPrizeBox> _box; // may be none
    ActionSubscriber _boxActions;
};

// Gives false if there is nothing to show.
bool ShowPrizeBoxRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot,
                         const std::string& econSource, const Ref<Sim::Proto::ProtoPrizeBox>& box = {},
                         int32_t milestoneIndex = -1);

} // namespace Brackwen::Client
