#include "features/offers/TacticalOfferDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ContentFields.h"
#include "features/ModelParam.h"
#include "features/popups/PopupButtons.h"
#include "features/popups/PopupMoments.h"
#include "features/rewards/GenericLootPreview.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/Popups.h"
#include "game/loot/PrizeBoxes.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/Shop.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using DeferredClient::ForgetTask;
using Sim::Proto::ProtoPrizeBox;

// How long an offer that has opened by itself takes no diamonds or chips. It may have appeared under the player's
// finger, and there is no question before the purchase.
static constexpr TimeSpan cUnreadTime = TimeSpan::FromMilliseconds(700);

QZ_SCREEN_DATA(TacticalOfferData, NamedModelCollection, ShopItems, TimeRemaining, EndDate, IsProcessingPurchase,
               CustomDeeplinkURI, StringFields, ImageFields)

TacticalOfferData::TacticalOfferData(const StoreServices& services, const Sim::Meta::TacticalOffer& offer)
    : TimeRemaining(New<TimerModel>(services.Time, TimerModel::Window{.End = offer.EndTime},
                                    services.Text(Strings::OfferExpired))),
      EndDate(Format(DeviceCulture(), "{0:m}", offer.EndTime.ToLocalTime())),
      CustomDeeplinkURI(offer.Proto()->CustomDeepLinkURI) {
    ShowFields(offer.Proto()->StringFields, *StringFields);
    ShowFields(offer.Proto()->ImageFields, *ImageFields);
}

void TacticalOfferIntent::SetTrigger(const std::string& eventName) {
    PopupTrigger = TriggerOf(eventName);
    PopupTriggerEventName = eventName;
    PopupFromScreen = Format("{0}_{1}", eventName, *PopupTrigger);
}

QZ_SCREEN_DATA(TacticalOfferDataProvider, MetaDataProvider, _tacticalOfferData)

void TacticalOfferDataProvider::Initialize(const Ref<IIntent>& intent) {
    _intent = intent.As<TacticalOfferIntent>();
    if (!_intent || !_intent->TacticalOffer || !Proto())
        throw ArgumentException("The dialog needs a TacticalOfferIntent whose offer is in the content.");
    _store.emplace(*_container.Lock());
    _tacticalOfferData = New<TacticalOfferData>(*_store, Offer());
    FillItems();
    _startTime = _store->Player->Now().ToDateTime();
    if (Offer().PopupShownCount <= 0) _store->Commands->Dispatch(New<SeenTacticalOfferCmd>(Offer().OfferId));
}

// Leaves out items that can only be bought with real money if payments aren't available.
void TacticalOfferDataProvider::FillItems() {
    std::vector<Ref<ShopItem>> items;
    for (const auto& proto : Proto()->ShopItems()) {
        const Ref<ShopItem> item = _store->Shop()->TryGetItemByID(proto->UniqueID());
        if (item && _store->IsSoldHere(*item))
            items.push_back(item);
        else if (item && _store->Money)
            QzLogger::LogWarning("TacticalOfferDataProvider",
                                 "Item hidden because {0} isn't a valid IAP in platform's store. This is likely to "
                                 "cause incorrect tactical offer display.",
                                 _store->ProductOf(*item));
    }
    std::ranges::stable_sort(items, std::greater(), [](const auto& item) { return item->Proto()->DisplayOrder; });
    ShowItems(items);
}

void TacticalOfferDataProvider::ShowItems(const std::vector<Ref<ShopItem>>& items) {
    ArrayModel& shown = *_tacticalOfferData->ShopItems;
    if (std::ranges::equal(
            shown, items, {}, [](const auto& model) { return model.template Cast<StoreCategoryShopItemModel>()->Id(); },
            [](const auto& item) { return item->UniqueID(); })) {
        for (int32_t i = 0; i < shown.Count(); ++i)
            shown.At<StoreCategoryShopItemModel>(i)->Set(items[static_cast<size_t>(i)]);
    } else {
        shown.Clear();
        for (const Ref<ShopItem>& item : items) shown.Add(New<StoreCategoryShopItemModel>(*_store, item));
    }
    for (const Ref<ModelBase>& each : shown) each.Cast<StoreCategoryShopItemModel>()->ShowStock();
}

void TacticalOfferDataProvider::OnAdd() {
    using Self = TacticalOfferDataProvider;
    MetaDataProvider::OnAdd();
    _readingTime = _store->Sequencer->ScaledDelay(cUnreadTime); // hardly advances while the phone hangs
    const Ref<UIActionRegistry>& actions = _store->Actions;
    _actions.On(actions, "offer_popup_purchase_item", this, [](Self& self, const Value& param) {
        if (const auto item = ModelParam<StoreCategoryShopItemModel>(param); item && item->Item())
            self.OnPurchaseItem(item);
    });
    _actions.On(actions, "preview_prizebox_loot", this, [](Self& self, const Value& param) {
        const auto item = ModelParam<StoreCategoryShopItemModel>(param);
        const auto loot = ModelParam<PotentialLootItemData>(param, 1);
        if (!item || !item->Item() || !loot || !loot->PotentialLoot ||
            loot->PotentialLoot->lootType != LootType::PrizeBox)
            return;
        if (const auto box = self._store->Resolver->GetOrDefaultByID<ProtoPrizeBox>(loot->ProtoID))
            self.OnPreview(item, box);
    });
    _actions.On(actions, "offer_popup_close", this, [](Self& self, const Value& param) {
        self._isClosing = true;
        self.OnClose(param);
    });
    ListenToPopupButtons(_actions, *_container.Lock(), this, "offer_popup_close");
    _actions.On(actions, "load_product_complete", this, [](Self& self) { self.OnContentChanged(); });
    _actions.On(actions, "late_purchase", this, [](Self& self) { ForgetTask(self.DeliverLatePurchase()); });
    _subscriber.SubscribeGlobal(
        _store->Player->EventDispatcher(),
        {this, [](Self& self, const DCC::Shared::DCCUpdateLocalEvent&) { self.OnContentChanged(); }});
    _subscriber.SubscribeGlobal(_store->Player->EventDispatcher(), {this, &Self::OnPurchased});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](Self& self, const TacticalOfferDeactivatedEvent& event) {
                                     if (event.TacticalOffer == self._intent->TacticalOffer) self.OnEnded();
                                 }});
}

// Also called after purchases in the store, because the offer may have led the player there.
void TacticalOfferDataProvider::OnPurchased(const PurchaseShopItemCompletedEvent& event) {
    _successfullyPurchased = true;
    if (!event.Item) return;
    for (const Ref<ModelBase>& each : *_tacticalOfferData->ShopItems)
        if (const auto item = each.Cast<StoreCategoryShopItemModel>(); item->Id() == event.Item->UniqueID())
            return void(++item->NumPurchasesFromImpression);
}

// The items stay visible, although the shop no longer has them. If a purchase has ended the offer, the dialog may
// already be closing and doesn't change any more.
void TacticalOfferDataProvider::OnEnded() {
    if (_isClosing) return;
    _tacticalOfferData->TimeRemaining->UpdateEndTime(_store->CountdownStart()); // the offer may have ended early
}

// Updates the prices, because a patch may have changed them. If the patch has removed the offer, the popup closes
// unless a payment is in progress.
void TacticalOfferDataProvider::OnContentChanged() {
    if (Proto()) return IsOver() ? void() : FillItems();
    if (!_tacticalOfferData->IsProcessingPurchase->Value()) _store->Actions->TryTriggerAction("offer_popup_close");
}

void TacticalOfferDataProvider::OnRemove() {
    const Ref<UIActionRegistry>& actions = _store->Actions;
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    if (!_successfullyPurchased && _intent->PopupTrigger == EnumTriggerType::StartZidorGameFailNotEnoughChips)
        actions->TryTriggerAction("offer_consolation_popup");
    for (const Ref<ModelBase>& each : *_tacticalOfferData->ShopItems) {
        const auto item = each.Cast<StoreCategoryShopItemModel>();
        StoreTelemetry::ReportOfferItem(*_store->Player,
                                        {.Item = item->Item(),
                                         .PanelId = PanelId(),
                                         .ViewTime = _store->Player->Now().ToDateTime() - _startTime,
                                         .PurchasedQty = item->NumPurchasesFromImpression,
                                         .Source = SourceOfPurchase(),
                                         .PopupEvent = _intent->PopupTriggerEventName},
                                        Offer(),
                                        {_intent->OfferType, _intent->PopupTrigger.value_or(EnumTriggerType::Unknown)});
    }
    MetaDataProvider::OnRemove();
}

// Checked again before paying, because the offer may end or be removed by a patch while the player answers a question.
bool TacticalOfferDataProvider::CanBuy() const {
    return OwningService() && Proto() && !IsOver() && !_tacticalOfferData->IsProcessingPurchase->Value();
}

void TacticalOfferDataProvider::OnPurchaseItem(const Item& item) {
    const bool isUnread = _intent->OfferType == StoreTelemetry::PopupEntryType::AutoPopup && !_readingTime.HasEnded();
    if (isUnread && !item->IsIAP->Value()) return;
    const auto buy = [self = RefTo(this), item] {
        if (self->CanBuy()) ForgetTask(self->Buy(item));
    };
    if (CanBuy() && !RefuseIfPendingLimitReached(*_store, *item->Item()))
        AskIfPending(*_store, *item->Item(), buy, [] {});
}

Task<> TacticalOfferDataProvider::Buy(Item item) {
    const Ref<ProtoTacticalOffer> proto = Proto();
    ShopReceipt receipt;
    {
        const ProcessingScope processing(_tacticalOfferData->IsProcessingPurchase);
        receipt = co_await BuyShopItem(*_store, {.Item = item->Item(),
                                                 .OfferName = Offer().OfferId,
                                                 .Source = SourceOfPurchase(),
                                                 .AlmostOutOfChips = IsOutOfChipsOffer(),
                                                 .IsRollingOffer = proto->IsRollingOffer});
    }
    co_await WaitForRoundEnd(*_store, RefTo(this));
    // For example, the player ordered the item, reopened the offer before the server responded, and ordered it again.
    const bool isSoldOut = Sim::Store::Shop::IsItemSoldOut(item->Item());
    if (receipt.Result == ShopResult::Refused && !IsOver() && !isSoldOut)
        _store->Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer,
                                                   _store->Text(Strings::ShopCantAffordTitle),
                                                   _store->Text(Strings::ShopCantAffordMessage), true);
    if (receipt.Result != ShopResult::Bought) {
        OnNotBought();
        if (!Proto() || isSoldOut) OnContentChanged();
        co_return;
    }
    co_await Reveal(item, receipt);
}

// Waits until any other purchase is complete, then delivers the late one.
Task<> TacticalOfferDataProvider::DeliverLatePurchase() {
    while (_tacticalOfferData->IsProcessingPurchase->Value()) co_await Yield();
    co_await DeliverPaidItems();
}

// Delivers items whose payment was completed late (for example, because someone else had to approve it).
Task<> TacticalOfferDataProvider::DeliverPaidItems() {
    for (const Ref<ShopItem>& item : FindPaidItems(*_store)) {
        ShopReceipt receipt;
        {
            const ProcessingScope processing(_tacticalOfferData->IsProcessingPurchase);
            receipt = co_await DeliverPaidItem(*_store, {.Item = item, .AlmostOutOfChips = IsOutOfChipsOffer()});
        }
        co_await WaitForRoundEnd(*_store, RefTo(this));
        if (receipt.Result != ShopResult::Bought) continue;
        const Ref<ProtoTacticalOffer> proto = Proto();
        if (!proto || proto->Has(item->UniqueID()))
            co_await Reveal(nullptr, receipt);
        else // the item was bought in the store or in another offer
            ShowRewards(*_store, receipt.Loot, UILayerId::CelebrationLayer);
    }
}

Task<> TacticalOfferDataProvider::Reveal(Item, ShopReceipt receipt) {
    const Ref<UIActionRegistry>& actions = _store->Actions;
    const Ref<ProtoTacticalOffer> proto = Proto();
    const bool areRewardsShown = !proto || proto->OnOpenPurchaseCompletePopupAction.empty();
    UpdateHUDAfterPurchase(*_store, areRewardsShown ? receipt.Loot : std::vector<GeneratedLoot>());
    actions->TryTriggerAction("increment_HUD_xp", IncrementHUDParam{1.35f}); // experience doesn't fly to the HUD
    if (areRewardsShown)
        ShowRewards(*_store, receipt.Loot, UILayerId::CelebrationLayer);
    else
        actions->TryTriggerAction(proto->OnOpenPurchaseCompletePopupAction);
    if (!OwningService()) co_return; // the player has closed this offer and may have opened another
    if (!proto || proto->CloseAfterOnePurchase)
        actions->TryTriggerAction("offer_popup_close");
    else if (!IsOver())
        FillItems();
    co_return;
}

void TacticalOfferDataProvider::OnPreview(const Item& item, const Ref<ProtoPrizeBox>& box) {
    ShowPreview(item, CreatePrizeBoxPreview(*_store, *box, item->Item()->Proto()->EconSource()));
}

// Uses the item's own preview panel, except for the store's panels. These panels ask whether to buy the item, and can't
// show the contents of a box.
void TacticalOfferDataProvider::ShowPreview(const Item& item, const Ref<GenericLootPreviewIntent>& preview) const {
    const std::string panel = item->Item()->PreviewPrefab();
    if (panel.starts_with(ShopItem::DEFAULT_STORE_PREVIEW_PREFAB)) return ShowLootPreview(*_store, preview);
    ShowLootPreview(*_store, preview, panel);
}

bool TacticalOfferDataProvider::IsOutOfChipsOffer() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && std::ranges::any_of(proto->ActivationTriggers, [](const auto& trigger) {
               return trigger->Event.find("NotEnoughResourceForPreviousBetEvent") != std::string::npos;
           });
}

std::string TacticalOfferDataProvider::PanelId() const {
    const std::string prefab = Proto() ? Proto()->PopupPrefab : "";
    return prefab.substr(prefab.rfind('/') + 1);
}

std::string TacticalOfferDataProvider::SourceOfPurchase() const {
    const auto proto = Proto();
    return proto && !proto->Popups.empty() ? std::string(proto->Popups.front()->ProtoName()) : PanelId();
}

} // namespace Brackwen::Client
