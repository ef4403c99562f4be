// Handles purchases and restocking in the store.
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "features/hud/HUDResourceSet.h"
#include "features/rewards/PrizeBoxRewardsDataProvider.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "features/store/StoreDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/resources/ResourceInventory.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/TemporaryDataStoreService.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using DeferredClient::ForgetTask;

void StoreDataProvider::ShowMessage(const std::string& title, const std::string& message,
                                    std::vector<GenericMessageBoxOption> options) const {
    _store->Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, true,
                                               StackInsertPosition::Active, std::move(options));
}

// Allows only one purchase at a time, because a second item would replace the first in the dialogs. If the player taps
// two items with two fingers, the first item's dialog closes. Otherwise, it would return later with buttons that do
// nothing.
void StoreDataProvider::OnPurchase(const Item& item) {
    if (IsProcessingPurchase->Value() || !item->Item() || RefuseIfPendingLimitReached(*_store, *item->Item())) return;
    CloseConfirmPurchase({ShopResult::NotPaid});
    StoreData->ShopItemToConfirm->Set(item->Item());
    OpenConfirmation();
}

void StoreDataProvider::OnSeeMore(const Item& item) {
    if (IsProcessingPurchase->Value() || !item->Item()) return;
    CloseConfirmPurchase({ShopResult::NotPaid});
    StoreData->ShopItemToConfirm->Set(item->Item());
    OpenPreview();
}

void StoreDataProvider::OnPurchaseFromSeeMore() {
    const Ref<ShopItem> item = StoreData->ShopItemToConfirm->Item();
    if (IsProcessingPurchase->Value() || !item || RefuseIfPendingLimitReached(*_store, *item)) return;
    CloseConfirmPurchase({ShopResult::NotPaid});
    StoreData->ShopItemToConfirm->Set(item);
    OpenConfirmation();
}

void StoreDataProvider::OpenPreview() {
    _dialogId = _store->Panels().ActivatePanel(StoreData->ShopItemToConfirm->Item()->PreviewPrefab(),
                                               UILayerId::LocalPopupLayer6);
}

// Items with a bonus open a dialog, and are bought once the player confirms there. Free items and items without a bonus
// are bought immediately. Those that cost chips or diamonds also open the dialog. Those for real money don't, because
// the device's own store asks the player.
void StoreDataProvider::OpenConfirmation() {
    const StoreCategoryShopItemModel& item = *StoreData->ShopItemToConfirm;
    _isConfirming = true;
    const bool hasBonus = item.IsMultiItemBonus->Value() || item.IsSomeItemBonus->Value();
    if (!item.IsFree->Value() && (hasBonus || !item.IsIAP->Value())) OpenPreview();
    if (_resourceSet) _store->Actions->TryTriggerAction("deactivate_hud_resources", _resourceSet);
    _resourceSet = New<InventoryBasedHUDResourceSet>(_store->Owner(), item.PotentialResourceIds());
    _store->Actions->TryTriggerAction("activate_hud_resources", _resourceSet);
    if (!hasBonus || !IsDialogOpen()) OnConfirmPurchase();
}

void StoreDataProvider::OnConfirmPurchase() {
    const Ref<ShopItem>& item = StoreData->ShopItemToConfirm->Item();
    QzLogger::LogNormal("StoreDataProvider", "Confirm Purchase: {0}", StoreData->ShopItemToConfirm->Id());
    if (IsProcessingPurchase->Value()) return;
    if (!_isConfirming) return IsDialogOpen() ? OnPurchaseFromSeeMore() : void();
    if (!item) return CloseConfirmPurchase({ShopResult::NotPaid});
    AskIfPending(
        *_store, *item, [self = RefTo(this)] { self->ContinueConfirmPurchase(); },
        [self = RefTo(this)] { self->OnDeclined(); });
}

// Leaves the dialog open, so that the player can decide again. If there is none, ends the purchase.
void StoreDataProvider::OnDeclined() {
    if (!IsDialogOpen()) CloseConfirmPurchase({ShopResult::NotPaid});
}

// Returns false if the player is already at the maximum for all of the item's rewards. They would be lost, or replaced
// with something of little value.
static bool CanHoldMore(const Ref<ShopItem>& item, const MetaSimulation& player) {
    bool hasLoot = false;
    if (const auto& loot = item->Proto()->Loot)
        for (const Ref<Sim::Proto::ProtoLootTableEntry>& entry : loot->Preview(item)) {
            const int32_t id = entry->LootKey.ProtoID();
            const Ref<Resource> stack = entry->LootType == LootType::Resource  ? player.Resources()->Find(id)
                                        : entry->LootType == LootType::Powerup ? player.Powerups()->Find(id)
                                                                               : nullptr;
            if (!stack || !stack->IsAtSoftCap()) return true;
            hasLoot = true;
        }
    return !hasLoot;
}

void StoreDataProvider::ContinueConfirmPurchase() {
    const StoreCategoryShopItemModel& item = *StoreData->ShopItemToConfirm;
    if (!item.MeetsPurchaseRequirements->Value()) {
        ShowMessage(_store->Text(Strings::ShopItemLockedTitle), item.PurchaseRequirementsDescription->Value());
        return CloseConfirmPurchase({ShopResult::NotPaid});
    }
    if (!item.IsFree->Value() && !CanHoldMore(item.Item(), *_store->Player)) {
        ShowMessage(_store->Text(Strings::StorageFull), _store->Text(Strings::ResourcesFull));
        return CloseConfirmPurchase({ShopResult::NotPaid});
    }
    for (const Sim::PotentialLoot& loot : item.Item()->GetPotentialLoot()) {
        if (loot.lootType != LootType::GlobalPowerup) continue;
        const auto powerup = _store->Resolver->GetOrDefaultByID<ProtoGlobalPowerup>(loot.ProtoID);
        if (!powerup || !_store->Player->GlobalPowerups()->IsIncompatibleGlobalPowerupActive(powerup)) continue;
        return ShowMessage(_store->Text(Strings::IncompatiblePowerupPurchaseTitle),
                           _store->Text(Strings::IncompatiblePowerupPurchaseMessage),
                           {{.ButtonText = TextOf(BuiltInLocStrings::YES),
                             .ButtonCallback = [self = RefTo(this)] { ForgetTask(self->CompletePurchase()); }},
                            {.ButtonText = _store->Text(Strings::Cancel),
                             .ButtonCallback = [self = RefTo(this)] { self->OnDeclined(); },
                             .IsDefaultAction = true}});
    }
    ForgetTask(CompletePurchase());
}

Task<> StoreDataProvider::CompletePurchase() {
    if (IsProcessingPurchase->Value() || !_isConfirming) co_return; // the player may have confirmed two message boxes
    const Ref<ShopItem> item = StoreData->ShopItemToConfirm->Item();
    ShopReceipt receipt;
    {
        const ProcessingScope processing(IsProcessingPurchase);
        const Task<ShopReceipt> purchase = BuyShopItem(*_store, {.Item = item, .Source = SourceOfPurchase()});
        // Payments with real money may take minutes. AskIfPending() warns players before they pay again.
        if (item->IAPProductName().empty()) RememberOrder(purchase);
        receipt = co_await purchase;
    }
    co_await WaitForRoundEnd(*_store, RefTo(this));
    if (receipt.Result != ShopResult::Refused) co_return CloseConfirmPurchase(receipt);
    ShowMessage(_store->Text(Strings::ShopCantAffordTitle), _store->Text(Strings::ShopCantAffordMessage));
    OnDeclined();
}

static constexpr const char* cOrder = "store_order"; // the latest order, which may outlive its store

void StoreDataProvider::RememberOrder(const Task<>& order) const {
    _container.Lock()->Resolve<TemporaryDataStoreService>()->SetData(cOrder, order);
}

// Blocks the store while an order from an earlier visit waits for the server. Otherwise, players who have left the
// store and returned could pay for the same order again.
Task<> StoreDataProvider::WaitForEarlierOrder() {
    const auto order = _container.Lock()->Resolve<TemporaryDataStoreService>()->GetData<Task<>>(cOrder);
    if (!order || order.HasEnded()) co_return;
    const ProcessingScope processing(IsProcessingPurchase);
    co_await order.End();
}

// Delivers items that were paid for in an earlier session, or whose payment arrived late.
Task<> StoreDataProvider::DeliverPaidItems() {
    if (_store->Money) co_await _store->Money->ContinueOutstandingPurchases();
    while (IsProcessingPurchase->Value()) co_await Yield(); // wait for the current purchase to end
    for (const Ref<ShopItem>& item : FindPaidItems(*_store)) {
        if (IsProcessingPurchase->Value()) co_return;
        const ProcessingScope processing(IsProcessingPurchase);
        const ShopReceipt receipt = co_await DeliverPaidItem(*_store, {.Item = item});
        co_await WaitForRoundEnd(*_store, RefTo(this));
        if (receipt.Result == ShopResult::Bought) ShowRewards(*_store, receipt.Loot, UILayerId::CelebrationLayer);
    }
}

// Closes the confirmation dialog. The dialog may first show a box that opens. It then triggers "open_prize_box_reward".
void StoreDataProvider::CloseConfirmPurchase(const ShopReceipt& receipt) {
    _isConfirming = false;
    const bool isBought = receipt.Result == ShopResult::Bought;
    const Ref<ShopItem>& item = StoreData->ShopItemToConfirm->Item();
    const ActionParams params{isBought, receipt.Loot, std::string(item ? item->Proto()->EconSource() : "")};
    // The action is only triggered if the dialog is visible. A hidden dialog wouldn't receive it, and would return
    // later with buttons that do nothing. If the dialog is gone, the action would close any dialog opened since then.
    const int32_t dialog = std::exchange(_dialogId, BrackwenStackPanelManager::cNotOpened);
    const BrackwenStackedPanel* panel = _store->Panels().GetPanel(dialog);
    const TransitionManager* transitions = panel ? panel->Transitions() : nullptr;
    const bool isDialogOpen = transitions && transitions->DesiredTransitionState() != TransitionState::stack_hidden;
    if (isDialogOpen)
        _store->Actions->TryTriggerAction("close_confirm_purchase", params);
    else
        _store->Panels().DeactivatePanel(UILayerId::LocalPopupLayer6, dialog);
    if (_resourceSet)
        _store->Actions->TryTriggerAction("deactivate_hud_resources", std::exchange(_resourceSet, nullptr));
    if (isBought && !isDialogOpen) OnOpenReward(params);
}

// Waits for one frame, because the purchase may open another page, and that closes all open dialogs.
static Task<> ShowBought(StoreServices services, std::vector<GeneratedLoot> loot, std::string source, bool isInBox) {
    co_await Yield();
    if (isInBox)
        ShowPrizeBoxRewards(services, loot, source);
    else
        ShowRewards(services, loot, UILayerId::CelebrationLayer);
}

void StoreDataProvider::OnOpenReward(const Value& param) {
    if (!param.Is<ActionParams>()) return;
    const ActionParams& receipt = param.As<ActionParams>();
    const bool isBought = receipt.size() > 1 && receipt[0].Is<bool>() && receipt[0].As<bool>();
    if (!isBought) return;
    if (!receipt[1].Is<std::vector<GeneratedLoot>>()) return;
    const auto& loot = receipt[1].As<std::vector<GeneratedLoot>>();
    UpdateHUDAfterPurchase(*_store, loot);
    // The dialogs for rewards leave out experience, so it doesn't fly to the HUD.
    _store->Actions->TryTriggerAction("increment_HUD_xp", IncrementHUDParam{1.35f});
    const std::string source = receipt.size() > 2 && receipt[2].Is<std::string>() ? receipt[2].As<std::string>() : "";
    ForgetTask(ShowBought(*_store, loot, source, StoreData->ShopItemToConfirm->IsSomeItemBonus->Value()));
}

void StoreDataProvider::OnConfirmRestock(const Ref<StoreCategoryModel>& category) {
    category->RefreshRestockCost();
    StoreData->CostToRestock->Set(category->CostToRestock->Value(), category->CostToRestock->Cost->Value());
    StoreData->CostToRestockString->Set(category->CostToRestockString->Value());
    const std::string price = category->CostToRestockString->Value();
    ShowMessage(Translated("Restock Shop"), Translated("Are you sure you want to pay {0} to restock the shop?", price),
                {{.ButtonText = TextOf(BuiltInLocStrings::YES),
                  .ButtonCallback =
                      [self = RefTo(this), category, price] {
                          category->RefreshRestockCost();
                          if (!category->CanRestock->Value()) return; // the tab was restocked automatically
                          if (category->CostToRestockString->Value() != price) return self->OnConfirmRestock(category);
                          self->_store->Actions->TryTriggerAction("restock_store", category->StorefrontCategory());
                      }},
                 {.ButtonText = TextOf(BuiltInLocStrings::CANCEL), .IsDefaultAction = true}});
}

// Blocks the store until the command has been executed. Otherwise, players could pay for another restock while the
// command waits for the server to respond to an earlier one.
Task<> StoreDataProvider::Restock(ProtoRef<ProtoShopStockProvider> provider) {
    if (IsProcessingPurchase->Value()) co_return;
    const ProcessingScope processing(IsProcessingPurchase);
    const Task<bool> restock = _store->Commands->CheckAndDispatchAsync(New<RestockShopStockCmd>(provider));
    RememberOrder(restock);
    if (co_await restock)
        UpdateHUDAfterPurchase(*_store, {});
    else
        ShowMessage(_store->Text(Strings::ShopCantAffordTitle), _store->Text(Strings::ShopCantAffordMessage));
}

} // namespace Brackwen::Client
