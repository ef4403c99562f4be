#pragma once
// The dialog that opens the chests that the player has won, one after another. Prize boxes that come out of them are
// opened at the end.
//
//     const auto chests = New<LootContainerIntent>();
//     chests->LootContainers = player->PendingLootContainers;
//     panels->Open<LootContainerDataProvider>(chests, StackInsertPosition::NextInLine);
//
// The dialog triggers "loot_container_next_chest" at the start, "loot_container_chest_doobers" when a lid is open, and
// "claim_colectible_prize_box" when the player leaves.
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class LootContainerModel final : public NamedModelCollection {
public:
    explicit LootContainerModel(std::vector<GeneratedLoot> loot);
    static void Describe(DescriptionOf<LootContainerModel>& type);

    const std::vector<GeneratedLoot> ContainerLoot;

    Own<BoolModel> IsShowing;   // it is this chest's turn
    Own<BoolModel> ShowDoobers; // its rewards fly out
    Own<ArrayModel> LootVomit;  // LootVomitModels
};

class LootContainerDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"LootContainerDialog", UILayerId::LocalPopupLayer3};
    static void Describe(DescriptionOf<LootContainerDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a LootContainerIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<BoolModel> ShowContinueButton;
    Own<ArrayModel> LootContainers;     // LootContainerModels
    Own<ArrayModel> LootContainerItems; // AwardItemModels: the rewards from the open chest
    Own<BoolModel> ShowLootContainerItems;

private:
    void NextChest();
    void ShowChestDoobers();
    Task<> ShowItems(bool isLast);
    Ref<AwardItemModel> CreateAwardItemModel(const GeneratedLoot& loot);
    void OnClaimReward();

    int32_t _current = -1; // the index of the open chest
    PrizeBoxes _boxes;     // the prize boxes found so far
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
