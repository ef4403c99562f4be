#pragma once
// Data for the dialog that opens the player's chests one after another. Prize boxes found in the chests are opened at
// the end.
//
//     const auto chests = New<LootContainerIntent>();
//     chests->LootContainers = player->PendingLootContainers;
//     panels->Open<LootContainerDataProvider>(chests, StackInsertPosition::NextInLine);
//
// The dialog triggers "loot_container_next_chest" at the start, "loot_container_chest_doobers" when a chest has opened,
// and "claim_colectible_prize_box" when the player leaves.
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

    Own<BoolModel> IsShowing;   // whether this is the current chest
    Own<BoolModel> ShowDoobers; // whether the chest's rewards are flying out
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
    Own<ArrayModel> LootContainerItems; // AwardItemModels for the rewards in the open chest
    Own<BoolModel> ShowLootContainerItems;

private:
    void NextChest();
    void ShowChestDoobers();
    Task<> ShowItems(bool isLast);
    Ref<AwardItemModel> CreateAwardItemModel(const GeneratedLoot& loot);
    void OnClaimReward();

    int32_t _current = -1; // index of the current chest
    PrizeBoxes _boxes;     // the prize boxes found so far
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
