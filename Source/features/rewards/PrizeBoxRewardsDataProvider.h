#pragma once
// The contents of an opened box: the main reward, which comes last, and separately the bonus rewards.
//
//     ShowPrizeBoxRewards(services, loot, "offers");
//     ShowPrizeBoxRewards(services, loot, "offers", box);          // in the panel that the box names, with its picture
//
// Up to ten bonus rewards are shown in two rows; more are scrolled. The button and the actions are those of
// SimpleRewardsDataProvider. A timeline triggers "prize_box_opens", which plays the sound that the content has for the
// box.
#include "features/rewards/SimpleRewardsDataProvider.h"

namespace Brackwen::Client {

class PrizeBoxRewardsDataProvider final : public SimpleRewardsDataProvider {
public:
    static constexpr int32_t MAX_BONUS_LOOT_ITEM_DISPLAY_IN_GRID = 10, MAX_BONUS_LOOT_ITEM_IN_ROW = 5;

    static void Describe(DescriptionOf<PrizeBoxRewardsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PrizeBoxRewardsIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> LootRewardItems, BonusLootRewardItems; // GeneratedLootItemDatas
    Own<ArrayModel> BonusLootRewardRow1, BonusLootRewardRow2;
    Own<BoolModel> HasBonusLootReward, ActiveBonusLoodRewardScrollView, ActiveRow2;
    Own<StringModel> BonusPrizeText, NoBonusPrizeText; // one of them is empty
    Own<SpriteModel> BoxSpriteModel;

private:
    Ref<GeneratedLootItemData> Add(const GeneratedLoot& loot, ArrayModel& list);

    Ref<Sim::Proto::ProtoPrizeBox> _box; // may be null
    ActionSubscriber _boxActions;
};

// Returns false if there is nothing to show. `prepare` is called before the panel is visible.
bool ShowPrizeBoxRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot,
                         const std::string& econSource, const Ref<Sim::Proto::ProtoPrizeBox>& box = {},
                         int32_t milestoneIndex = -1, std::function<void(BrackwenStackedPanel&)> prepare = nullptr);

} // namespace Brackwen::Client
