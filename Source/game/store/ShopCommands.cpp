#include "game/store/ShopCommands.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/resources/Payments.h"
#include "game/resources/Resource.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPPersistence.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <algorithm>

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(StoreItemPurchasedEvent, Item)

void PurchaseShopItemContext::Describe(DescriptionOf<PurchaseShopItemContext>& type) {
    using Self = PurchaseShopItemContext;
    type.Base<MetaCommandContext>();
    QZ_EACH(QZ_RECORD_FIELD, Shop, ShopItem, IsPaid, TransactionId, OfferName)
}

QZ_COMMAND(PurchaseShopItemCmd, "meta_sim_commands.purchase_shop_item", ShopItemID, TransactionId, OfferName)

Ref<PurchaseShopItemContext> PurchaseShopItemCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                const SharedViews&) const {
    auto context = New<Context>(sim, *this);
    context->Shop = sim->Shop();
    context->ShopItem = sim->Shop()->TryGetItemByID(ShopItemID);
    context->IsPaid = sim->IAPPersistence()->GetUnclaimedTransaction(ShopItemID) != nullptr;
    context->TransactionId = TransactionId;
    context->OfferName = OfferName;
    return context;
}

static ShopStockQuantity QuantityOnSale(const Ref<ShopStockProvider>& provider, const Ref<ProtoShopItem>& item) {
    return provider->DetermineRemainingAllowanceFor(item).value_or(ShopStockQuantity::Zero);
}

// Returns the offer named by the command if it still sells the item, or else the provider that has the most of it on
// sale. A rolling offer is never replaced, so that a second tap on a free step doesn't take it from another offer. Null
// if no provider has the item any more. Players who have already paid still receive it.
static Ref<ShopStockProvider> FindProvider(const PurchaseShopItemCmd& purchase, const Store::ShopItem& item) {
    const Ref<TacticalOffer> named = item.Sim()->TacticalOfferManager()->GetActiveTacticalOffer(purchase.OfferName);
    if (named && named->Proto()->Has(purchase.ShopItemID) &&
        (named->Proto()->IsRollingOffer || QuantityOnSale(named, item.Proto()) > ShopStockQuantity::Zero))
        return named;
    const std::vector<Ref<ShopStockProvider>> providers = item.RelevantProviders();
    const auto best = std::ranges::max_element(
        providers, {}, [&](const auto& provider) { return QuantityOnSale(provider, item.Proto()); });
    return best == providers.end() ? nullptr : *best;
}

bool PurchaseShopItemCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    const Ref<Store::ShopItem>& item = context.ShopItem;
    if (!item) return Refuse(failed, "Unable to source a stock provider for this shop item: " + ShopItemID);
    if (context.IsPaid) return true;
    if (Store::Shop::IsItemSoldOut(item))
        return Refuse(failed, "sourceAllowance for stock provider shop item: " + ShopItemID + " is zero");
    return QuantityOnSale(FindProvider(*this, *item), item->Proto()) > ShopStockQuantity::Zero ||
           Refuse(failed, "The offer's next item isn't " + ShopItemID);
}

void PurchaseShopItemCmd::PreExecute(Context& context) const {
    const Ref<TacticalOffer> offer = context.Sim()->TacticalOfferManager()->GetActiveTacticalOffer(OfferName);
    const bool isRolling = offer && offer->Proto()->IsRollingOffer;
    const bool isForMoney = !context.ShopItem->IAPProductName().empty();
    const ProtoShopItem& item = *context.ShopItem->Proto();
    context.Sim()->Publish(SetSourceSinkFieldsEvent{
        .Cat01 = isForMoney  ? "iap"
                 : isRolling ? "free"
                             : "offer",
        .Cat02 = isForMoney || isRolling ? "prize" : "Unknown", // items sold for money have no in-game costs, only loot
        .Name = std::string(item.ProtoName()),
        .Instance = item.ProtoID(),
        .TransactionId = TransactionId,
        .SegmentName = offer ? offer->Proto()->SegmentedName : "",
        .EventCat03 = isRolling ? "rolling_offer" : ""});
}

// If granting the item fails, the costs are refunded, and the player can buy the item again.
void PurchaseShopItemCmd::Apply(Context& context) const {
    const Ref<ShopStockProvider> provider = FindProvider(*this, *context.ShopItem);
    if (provider) provider->RecordPurchase(context.ShopItem->Proto());
    try {
        Grant(context);
    } catch (...) {
        if (provider) provider->RefundPurchase(context.ShopItem->Proto());
        Refund(*context.Sim(), context.SpentCosts);
        throw;
    }
    const Ref<MetaSimulation> sim = context.Sim();
    const Ref<ProtoShopItem>& item = context.ShopItem->Proto();
    sim->Shop()->RecordLifetimePurchase(item);
    if (const IAPVerifiedTransaction* paid = sim->IAPPersistence()->GetUnclaimedTransaction(ShopItemID))
        sim->IAPPersistence()->AdvanceTransaction(std::string(paid->IAP), PurchaseStep::Claimed);
    const bool hasSpent = std::ranges::any_of(
        context.SpentCosts, [](const SpendableAndAmount& cost) { return cost.Spendable.As<Resource>() != nullptr; });
    if (hasSpent && context.ShopItem->IAPProductName().empty())
        sim->IAPPersistence()->SaveMarketplaceTransaction(ShopItemID);
    // Advances a rolling offer even if the command doesn't name it, so that each step can only be claimed once. Looks
    // the offer up again, because the item may have restarted it.
    if (const auto seller = provider.As<TacticalOffer>())
        if (const auto offer = sim->TacticalOfferManager()->GetTacticalOffer(seller->OfferId);
            offer && offer->IsNextItem(item))
            offer->IncreaseRollingOfferProgress();
    sim->Publish(PurchaseShopItemCompletedEvent{context.ShopItem});
    sim->Publish(StoreItemPurchasedEvent{item});
}

void PurchaseShopItemCmd::Grant(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    RewardOptions options{.Source = context.ShopItem->Proto()->EconSource(),
                          .Multipliers = sim->EconEQMetaData().Get()};
    if (const Ref<TacticalOffer> offer = sim->TacticalOfferManager()->GetActiveTacticalOffer(OfferName)) {
        const Ref<ProtoTacticalOffer> proto = offer->Proto();
        const std::string event = proto->IsRollingOffer ? proto->SeasonId : std::string(proto->ProtoName());
        if (!event.empty()) options.ExtraData["event_id"] = event;
    }
    context.ShopItem->ApplyPurchaseBenefits(options);
}

void RestockShopStockContext::Describe(DescriptionOf<RestockShopStockContext>& type) {
    using Self = RestockShopStockContext;
    type.Base<MetaCommandContext>();
    QZ_EACH(QZ_RECORD_FIELD, Shop, StockProvider)
}

QZ_COMMAND(RestockShopStockCmd, "meta_sim_commands.refresh_shop_stock", ProtoStockProvider)
Ref<RestockShopStockContext> RestockShopStockCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                const SharedViews&) const {
    auto context = New<Context>(sim, *this);
    context->Shop = sim->Shop();
    context->StockProvider = sim->Shop()->GetStockProviderFromProto(ProtoStockProvider);
    return context;
}
void RestockShopStockCmd::Apply(Context& context) const {
    if (context.StockProvider) context.StockProvider->Restock();
}

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

void SetPurchaseCountEffect::Describe(DescriptionOf<SetPurchaseCountEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_shopItem, "proto").Required();
    QZ_KEY(_amount, "amount").Required();
}

Task<> SetPurchaseCountEffect::Execute(IContext& context) {
    context.Sim()->Shop()->SetPurchaseCount(_shopItem.Proto(), _amount->Evaluate(&context));
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
