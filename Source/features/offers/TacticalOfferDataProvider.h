#pragma once
// The screen data of an offer: its items and the remaining time.
//
//     const auto intent = New<TacticalOfferIntent>();
//     intent->TacticalOffer = offer;
//     ShowOffer(services, intent);                                          // OfferPopups.h
//
// The buttons trigger "offer_popup_purchase_item" with an item, "preview_prizebox_loot" with an item and one of its
// rewards, and "offer_popup_close". For offers that consist of steps, see RollingOfferDataProvider.h.
#include "core/events/Subscriber.h"
#include "features/MetaDataProvider.h"
#include "features/store/ShopItemModel.h"
#include "features/store/ShopPurchase.h"
#include "game/offers/TacticalOffer.h"
#include "game/store/ShopCommands.h"
#include "game/telemetry/StoreTelemetry.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct GenericLootPreviewIntent;

struct TacticalOfferIntent final : IntentRecord {
    Ref<Sim::Meta::TacticalOffer> TacticalOffer;
    StoreTelemetry::PopupEntryType OfferType = StoreTelemetry::PopupEntryType::Other;
    std::optional<EnumTriggerType> PopupTrigger; // the trigger that opened the popup
    std::string PopupFromScreen, PopupTriggerEventName;
    bool IsImpressionReported = false; // reopening the dialog after another one isn't a new impression

    void SetTrigger(const std::string& eventName); // for an offer that this event opens automatically
};

class TacticalOfferData final : public NamedModelCollection {
public:
    TacticalOfferData(const StoreServices& services, const Sim::Meta::TacticalOffer& offer);
    static void Describe(DescriptionOf<TacticalOfferData>& type);

    Own<ArrayModel> ShopItems; // StoreCategoryShopItemModels
    Ref<TimerModel> TimeRemaining;
    Own<StringModel> EndDate; // "March 4"
    Own<BoolModel> IsProcessingPurchase;
    Own<StringModel> CustomDeeplinkURI;
    Own<DictionaryModel<StringModel>> StringFields; // keyed by the names in the offer's content
    Own<DictionaryModel<SpriteModel>> ImageFields;
};

class TacticalOfferDataProvider : public MetaDataProvider {
public:
    using Item = Ref<StoreCategoryShopItemModel>;

    static void Describe(DescriptionOf<TacticalOfferDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a TacticalOfferIntent
    void OnAdd() override;
    void OnRemove() override;

    const Sim::Meta::TacticalOffer& Offer() const { return *_intent->TacticalOffer; }
    Ref<TacticalOfferData> _tacticalOfferData;

protected:
    const StoreServices& Store() const { return *_store; }
    Ref<ProtoTacticalOffer> Proto() const { return Offer().Proto(); }

    virtual void FillItems();
    void ShowItems(const std::vector<Ref<ShopItem>>& items);
    virtual void OnPurchaseItem(const Item& item);
    virtual Task<> Reveal(Item item, ShopReceipt receipt); // shows the purchased items
    virtual Task<> DeliverPaidItems();                     // delivers items whose payment was completed late
    virtual void OnNotBought() {}                          // called if a purchase is cancelled, failed or pending
    virtual void OnPreview(const Item& item, const Ref<Sim::Proto::ProtoPrizeBox>& box);
    void ShowPreview(const Item& item, const Ref<GenericLootPreviewIntent>& preview) const;
    virtual void OnClose(const Value&) {}
    virtual void OnEnded(); // called if the offer ends while the dialog is open

    Ref<TacticalOfferIntent> _intent;
    ActionSubscriber _actions;
    Subscriber _subscriber;

private:
    bool IsOver() const { return _tacticalOfferData->TimeRemaining->Complete->Value(); }
    bool CanBuy() const;
    void OnContentChanged();
    void OnPurchased(const PurchaseShopItemCompletedEvent& event);
    Task<> Buy(Item item);
    Task<> DeliverLatePurchase();
    bool IsOutOfChipsOffer() const;
    std::string SourceOfPurchase() const;
    std::string PanelId() const;

    std::optional<StoreServices> _store;
    DateTime _startTime;
    Task<> _readingTime;
    bool _successfullyPurchased = false, _isClosing = false;
};

} // namespace Brackwen::Client
