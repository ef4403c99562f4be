#pragma once
// Data for the dialog that shows rewards that the player has just received. When the player collects them, they fly to
// the HUD, and prize boxes among them are opened.
//
//     ShowRewards(services, loot, UILayerId::GlobalPopupLayer);
//
// The dialog's button triggers "simple_rewards_finish". After the last reward has taken off, "simple_rewards_close" is
// triggered.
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

    Own<ArrayModel> LootItems;                  // GeneratedLootItemData objects
    Own<IntModel> PrizeBoxCount, PrizeBoxTotal; // 2 and 3 for the second of three boxes; -1 if there is no box
    Own<IntModel> MilestoneIndex;

protected:
    std::string _econSource;

private:
    void OnFinish();
    Task<> Finish();

    bool _isFinishing = false;
    ActionSubscriber _actions;
};

// Opens the dialog unless `loot` is empty. `prepare` is called before the panel becomes visible.
void ShowRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot, UILayerId layer,
                 std::function<void(BrackwenStackedPanel&)> prepare = nullptr);

} // namespace Brackwen::Client
