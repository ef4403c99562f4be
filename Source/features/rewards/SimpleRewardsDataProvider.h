#pragma once
// The dialog that shows the rewards that the player has just received. When the player collects them, they fly to the
// HUD, and prize boxes among them are opened.
//
//     ShowRewards(services, loot, UILayerId::GlobalPopupLayer);
//
// The dialog's button triggers "simple_rewards_finish"; "simple_rewards_close" follows once all rewards are flying.
#include "features/MetaDataProvider.h"
#include "features/rewards/GeneratedLootItemData.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class SimpleRewardsDataProvider : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<SimpleRewardsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a SimpleRewardsIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> LootItems;                  // GeneratedLootItemDatas
    Own<IntModel> PrizeBoxCount, PrizeBoxTotal; // for instance the second of three boxes; -1: no box
    Own<IntModel> MilestoneIndex;

protected:
    std::string _econSource;

private:
    void OnFinish();
    Task<> Finish();

    bool _isFinishing = false;
    ActionSubscriber _actions;
};

// Opens the dialog for these rewards, if there are any. `prepare` is called before the panel is visible.
void ShowRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot, UILayerId layer,
                 std::function<void(BrackwenStackedPanel&)> prepare = nullptr);

} // namespace Brackwen::Client
