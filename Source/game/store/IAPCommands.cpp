#include "game/store/IAPCommands.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loyalty/Loyalty.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ProtoShopItem.h"

namespace Brackwen::Sim::Meta::Commands::IAP {

namespace IDs = HardCodedProtoIDs;

QZ_RECORD(PurchaseFlowFinishSuccessful)

static PurchaseFigures Figures(const MetaSimulation& sim, const std::string& storeItem,
                               const Dictionary<std::string, std::string>& telemetry) {
    const Ref<TacticalOffer> offer = sim.TacticalOfferManager()->GetActiveTacticalOfferFromShopItem(storeItem);
    const auto misc = sim.ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    const std::string* source = telemetry.Find("source");
    return {.SegmentId = offer ? offer->Proto()->segmentedId : 0,
            .MaxOfLastPurchaseAndAVGFormula =
                sim.IAPPersistence()->MaxOfAVGAndLastPurchase(misc ? misc->PurchaseFormulaAVGNumber : 10),
            .Source = source ? *source : ""};
}

// Looks up the price in the content, because the client can't be trusted.
static FixedPointNumber PriceOf(const MetaSimulation& sim, const std::string& storeItem) {
    const auto item = sim.ProtoResolver()->GetOrDefaultByID<ProtoShopItem>(Proto::ProtoIDGen::FromPath(storeItem));
    return item && item->IAPProduct ? item->IAPProduct->Price : FixedPointNumber::Zero;
}

QZ_COMMAND(ReserveIAPCmd, "meta_sim_commands.reserve_iap", IAP, StoreItem, OfferName, IsPaidLate, AdditionalIapBIData)
void ReserveIAPCmd::Apply(MetaSimulation& sim) const {
    const PurchaseFigures figures = Figures(sim, StoreItem, AdditionalIapBIData);
    const bool isKnown = sim.TacticalOfferManager()->GetActiveTacticalOffer(OfferName) ||
                         sim.ZidorPass()->IsOfferOfLastSeason(OfferName); // late payments still buy last season's pass
    const int32_t transactionID = sim.IAPPersistence()->AddIAPReservation(IAP, StoreItem, isKnown ? OfferName : "");
    if (IsPaidLate) sim.IAPPersistence()->RemoveGivenUp(IAP);
    sim.Publish(ReserveIAPEvent{IAP, StoreItem, transactionID, PriceOf(sim, StoreItem), figures});
}

QZ_COMMAND(UnReserveIAPCmd, "meta_sim_commands.unreserve_iap", IAP, TransactionId, StoreItem, Canceled,
           EmitSuccessTelemetry, AdditionalIapBIData)
void UnReserveIAPCmd::Apply(MetaSimulation& sim) const {
    sim.IAPPersistence()->GiveUpIAPReservation(IAP);
    sim.Publish(UnReserveIAPEvent{.IAP = IAP,
                                  .TransactionId = TransactionId,
                                  .StoreItem = StoreItem,
                                  .Success = EmitSuccessTelemetry,
                                  .Canceled = Canceled && !EmitSuccessTelemetry,
                                  .Figures = Figures(sim, StoreItem, AdditionalIapBIData)});
}

QZ_COMMAND(FlushReserveIAPCmd, "meta_sim_commands.flushreserve_iap")
void FlushReserveIAPCmd::Apply(MetaSimulation& sim) const { sim.IAPPersistence()->FlushIAPReservations(); }

const ISharedKey& PurchaseReceiptVerificationFetchRequest::SharedKey() const {
    return MetaSharedKeys::PurchaseReceiptVerification;
}

VerifyReceiptExternalView::VerifyReceiptExternalView(const JsonValue& json) {
    if (!json.Is<JsonObject>()) return;
    const auto part = [&](const char* key) { return json[key].Is<JsonObject>() ? json[key].ToJson() : ""; };
    BundleId = Json::GetValue<std::string>(json, "bundle_id");
    ProductId = Json::GetValue<std::string>(json, "product_id");
    TransactionId = Json::GetValue<std::string>(json, "transaction_id");
    AdditionalData = part("additional_data");
    StoreData = part("store_data");
    TransactionData = json.ToJson();
}

QZ_RECORD(VerifyReceiptExternalView, BundleId, ProductId, TransactionId, AdditionalData, StoreData, TransactionData)
void VerifyReceiptContext::Describe(DescriptionOf<VerifyReceiptContext>& type) {
    type.Base<MetaCommandContext>();
    type.Property("MetaSim", &VerifyReceiptContext::Sim);
    type.Field("View", &VerifyReceiptContext::View);
}

// Returns the key under which the server expects the id that the platform's store has assigned to the purchase.
static std::string TransactionKey(const std::string& store) {
    static const Dictionary<std::string, std::string> sKeys{
        {"default", "default_transaction_id"}, {"debug", "default_transaction_id"}, // test purchases
        {"apple", "apple_transaction_id"},     {"amazon", "amazon_user_id"},
        {"google", "google_transaction_id"},   {"king", "king_transaction_id"}};
    const std::string* key = sKeys.Find(store);
    if (!key) throw ArgumentException("There is no store '" + store + "'");
    return *key;
}

QZ_COMMAND(VerifyReceiptCmd, "meta_sim_commands.verify_receipt", BundleId, TransactionId, ProviderTransactionId, IAP,
           Store, Receipt)
FetchRequests VerifyReceiptCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    const JsonObject additional{{TransactionKey(Store), ProviderTransactionId}, {"bundle_id", BundleId}};
    return {New<PurchaseReceiptVerificationFetchRequest>(JsonObject{{"bundle_id", BundleId},
                                                                    {"product_id", IAP},
                                                                    {"transaction_id", TransactionId},
                                                                    {"receipt", Receipt},
                                                                    {"store_id", Store == "debug" ? "default" : Store},
                                                                    {"additional_data", additional}})};
}
Ref<VerifyReceiptContext> VerifyReceiptCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                          const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this);
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::PurchaseReceiptVerification))
        context->View = view->As<VerifyReceiptExternalView>();
    return context;
}
void VerifyReceiptCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const VerifyReceiptExternalView* view = context.View.Get();
    if (!view || view->TransactionData.empty() || view->ProductId != IAP)
        throw InvalidOperationException("The server hasn't confirmed the receipt for " + IAP);
    const IAPReservation* reservation = sim->IAPPersistence()->GetReservationInfo(IAP);
    if (!reservation) throw InvalidOperationException("No purchase was begun with " + IAP);
    IAPVerifiedTransaction transaction{.BundleId = BundleId,
                                       .IAP = IAP,
                                       .StoreItem = reservation->StoreItem,
                                       .TransactionId = TransactionId,
                                       .AdditionalData = view->AdditionalData,
                                       .StoreData = view->StoreData,
                                       .TransactionData = view->TransactionData,
                                       .Price = PriceOf(*sim, reservation->StoreItem),
                                       .OfferName = reservation->OfferName};
    // Uses the first id that isn't empty, because not every store assigns an id to each payment.
    for (const std::string& id : {transaction.StoreTransactionId(), Receipt, view->TransactionId})
        if (transaction.ReceiptId.empty()) transaction.ReceiptId = id;
    if (sim->IAPPersistence()->HasUsedReceipt(transaction.ReceiptId))
        throw InvalidOperationException("This receipt for " + IAP + " has already been used");
    sim->IAPPersistence()->AddVerifiedTransaction(std::move(transaction));
    sim->IAPPersistence()->RemoveIAPReservation(IAP);
}

static void GrantVIPPoints(MetaSimulation& sim, FixedPointNumber price) {
    const int32_t dollars = FixedPointNumber::CeilToInt(price);
    if (dollars == 0) return QzLogger::LogWarning("Shop", "$0 price for IAP Offer? Not rewarding VIP Points");
    const auto vip = sim.ProtoResolver()->GetByID<ProtoVIP>(IDs::Belwick);
    sim.Loyalty()->GrantVIPPoints(dollars * vip->PointsPerIAPPurchase);
}

QZ_COMMAND(AcknowledgePurchaseCmd, "meta_sim_commands.acknowledge_purchase", ProductId, Store, AlmostOutOfChips,
           AdditionalIapBIData)
void AcknowledgePurchaseCmd::Apply(MetaSimulation& sim) const {
    const IAPVerifiedTransaction* verified = sim.IAPPersistence()->GetVerifiedTransaction(ProductId);
    if (!verified) throw InvalidOperationException("There is no purchase to acknowledge for " + ProductId);
    const FixedPointNumber price = verified->Price;
    const AcknowledgePurchaseEvent acknowledged{.BundleId = verified->BundleId,
                                                .TransactionId = verified->TransactionId,
                                                .AdditionalData = verified->AdditionalData,
                                                .TransactionData = verified->TransactionData,
                                                .StoreItem = verified->StoreItem,
                                                .Store = Store,
                                                .ProductId = ProductId,
                                                .Price = price,
                                                .AlmostOutOfChips = AlmostOutOfChips,
                                                .Figures = Figures(sim, verified->StoreItem, AdditionalIapBIData)};
    sim.IAPPersistence()->AdvanceTransaction(ProductId, PurchaseStep::Acknowledge);
    sim.Publish(acknowledged);
    sim.Publish(AdjustPurchaseEvent{price});
    GrantVIPPoints(sim, price);
}

QZ_COMMAND(IAPRemoveVerifiedTransactionCmd, "meta_sim_commands.iap_remove_verified_transaction", IAP,
           PurchaseSuccessful, IsExcludeFromAverage)
void IAPRemoveVerifiedTransactionCmd::Apply(MetaSimulation& sim) const {
    sim.IAPPersistence()->RemoveVerifiedTransaction(IAP, PurchaseSuccessful, IsExcludeFromAverage);
    if (PurchaseSuccessful) sim.Publish(PurchaseFlowFinishSuccessful());
}

} // namespace Brackwen::Sim::Meta::Commands::IAP
