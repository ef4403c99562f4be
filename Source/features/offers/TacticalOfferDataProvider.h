#pragma once
// An offer on the screen: what it sells, and for how long.
//
//     const auto intent = New<TacticalOfferIntent>();
//     intent->TacticalOffer = offer;
//     ShowOffer(services, intent);                                          // OfferPopups.h
//
// Its buttons send "offer_popup_purchase_item" with an item, "preview_prizebox_loot" with an item and one of its
// rewards, and "offer_popup_close". RollingOfferDataProvider.h shows offers that are taken step by step.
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
    std::optional<EnumTriggerType> PopupTrigger; // the moment at which it opened
    std::string PopupFromScreen, PopupTriggerEventName;
    bool IsImpressionReported = false; // a dialog that returns after another one isn't a new impression

    void SetTrigger(const std::string& eventName); // for an offer that opens by itself when this event happens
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
    Own<DictionaryModel<StringModel>> StringFields; // by their names in the offer's content
    Own<DictionaryModel<SpriteModel>> ImageFields;
};

class TacticalOfferDataProvider : public MetaDataProvider {
public:
    using Item = Ref<StoreCategoryShopItemModel>;

    static void Describe(DescriptionOf<TacticalOfferDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a TacticalOfferIntent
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
    virtual Task<> Reveal(Item item, ShopReceipt receipt); // shows what was bought
    virtual Task<> DeliverPaidItems();                     // delivers the items for which the player had to wait
    virtual void OnNotBought() {}                          // called if a purchase is cancelled, failed or pending
    virtual void OnPreview(const Item& item, const Ref<Sim::Proto::ProtoPrizeBox>& box);
    void ShowPreview(const Item& item, const Ref<GenericLootPreviewIntent>& preview) const;
    virtual void OnClose(const Value&) {}
    virtual void OnEnded(); // called when the offer ends while the player looks at it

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
    bool _successfullyPurchased = false, _isClosing = false;
};

} // namespace Brackwen::Client
