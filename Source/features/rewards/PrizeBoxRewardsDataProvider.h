#pragma once
// Data for the dialog that shows the contents of an opened prize box. The last reward is the main reward, and the
// others are bonus rewards.
//
//     ShowPrizeBoxRewards(services, loot, "offers");
//     ShowPrizeBoxRewards(services, loot, "offers", box);          // uses the box's own panel and image
//
// Up to ten bonus rewards are shown in two rows. A larger number is shown in a scroll view. The button and the actions
// work as in SimpleRewardsDataProvider. A timeline triggers "prize_box_opens" to play the sound that the content
// defines for the box.
#include "features/rewards/SimpleRewardsDataProvider.h"

namespace Brackwen::Client {

class PrizeBoxRewardsDataProvider final : public SimpleRewardsDataProvider {
public:
    static constexpr int32_t MAX_BONUS_LOOT_ITEM_DISPLAY_IN_GRID = 10, MAX_BONUS_LOOT_ITEM_IN_ROW = 5;

    static void Describe(DescriptionOf<PrizeBoxRewardsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PrizeBoxRewardsIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> LootRewardItems, BonusLootRewardItems; // GeneratedLootItemData objects
    Own<ArrayModel> BonusLootRewardRow1, BonusLootRewardRow2;
    Own<BoolModel> HasBonusLootReward, ActiveBonusLoodRewardScrollView, ActiveRow2;
    Own<StringModel> BonusPrizeText, NoBonusPrizeText; // one of them is empty
    Own<SpriteModel> BoxSpriteModel;

private:
    Ref<GeneratedLootItemData> Add(const GeneratedLoot& loot, ArrayModel& list);

    Ref<Sim::Proto::ProtoPrizeBox> _box; // may be null
    ActionSubscriber _boxActions;
};

// Returns false if `loot` is empty or the panel can't open. `prepare` is called before the panel becomes visible.
bool ShowPrizeBoxRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot,
                         const std::string& econSource, const Ref<Sim::Proto::ProtoPrizeBox>& box = {},
                         int32_t milestoneIndex = -1, std::function<void(BrackwenStackedPanel&)> prepare = nullptr);

} // namespace Brackwen::Client
