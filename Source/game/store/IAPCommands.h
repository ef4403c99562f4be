#pragma once
// The commands for the steps of an in-app purchase. The client sends them as the platform's store reports progress.
// IAPPersistence.h lists the steps in order. The player receives the item (ShopCommands.h) after the receipt is
// verified, and before the purchase is acknowledged.
//
//     dispatcher->Dispatch(ReserveIAPCmd{…});                  // before the player pays
//     dispatcher->Dispatch(VerifyReceiptCmd{…});               // the server checks the receipt first
#include "core/numbers/FixedPointNumber.h"
#include "game/commands/SimCommand.h"
#include "game/shared/FetchRequest.h"

namespace Brackwen::Sim::Meta::Commands::IAP {

// Details of a purchase for the telemetry.
struct PurchaseFigures {
    int32_t SegmentId = 0; // segment of the offer that sells the item, or 0 if there is no such offer
    FixedPointNumber MaxOfLastPurchaseAndAVGFormula;
    std::string Source; // where the player started the purchase, such as "store.chips"
};
struct ReserveIAPEvent {
    std::string IAP, StoreItem;
    int32_t TransactionId = 0;
    FixedPointNumber Price;
    PurchaseFigures Figures;
};
struct UnReserveIAPEvent {
    std::string IAP, TransactionId, StoreItem;
    bool Success = false, Canceled = false;
    PurchaseFigures Figures;
};
struct AcknowledgePurchaseEvent { // makes the server acknowledge the purchase to the platform's store
    std::string BundleId, TransactionId, AdditionalData, TransactionData, StoreItem, Store, ProductId;
    FixedPointNumber Price;
    bool AlmostOutOfChips = false;
    PurchaseFigures Figures;
};
struct AdjustPurchaseEvent {
    FixedPointNumber Price;
};
struct PurchaseFlowFinishSuccessful {
    static void Describe(DescriptionOf<PurchaseFlowFinishSuccessful>& type); // offers subscribe to this event
};

class ReserveIAPCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ReserveIAPCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string IAP, StoreItem;                               // id of the store's product, and path of the shop item
    std::string OfferName;                                    // may be empty
    bool IsPaidLate = false;                                  // whether the payment arrived after it was given up
    Dictionary<std::string, std::string> AdditionalIapBIData; // for the telemetry; contains "source"
};

// Gives up the reservation of a purchase that the player hasn't paid for.
class UnReserveIAPCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<UnReserveIAPCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string IAP, TransactionId, StoreItem;
    bool Canceled = false, EmitSuccessTelemetry = false;
    Dictionary<std::string, std::string> AdditionalIapBIData;
};

class FlushReserveIAPCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<FlushReserveIAPCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class PurchaseReceiptVerificationFetchRequest final : public FetchRequest {
public:
    explicit PurchaseReceiptVerificationFetchRequest(JsonObject purchase) : _purchase(std::move(purchase)) {}
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override { return _purchase; }

private:
    JsonObject _purchase;
};

// The server's response to the verification of a receipt. All fields are empty if there was no response.
class VerifyReceiptExternalView final : public Object {
public:
    explicit VerifyReceiptExternalView(const JsonValue& json = {});
    static void Describe(DescriptionOf<VerifyReceiptExternalView>& type);

    std::string BundleId, ProductId, TransactionId;
    std::string AdditionalData, StoreData, TransactionData; // JSON; TransactionData is the whole response
};

class VerifyReceiptContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<VerifyReceiptContext>& type);

    Ref<VerifyReceiptExternalView> View;
};
class VerifyReceiptCmd final : public ContextualMetaCommand<VerifyReceiptContext> {
public:
    static void Describe(DescriptionOf<VerifyReceiptCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override; // throws if the server hasn't confirmed the receipt

    std::string BundleId, TransactionId; // the app's id, and the number of the reservation
    std::string ProviderTransactionId;   // assigned by the platform's store
    std::string IAP, Store, Receipt;     // Store is "apple", "google", …
};

class AcknowledgePurchaseCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<AcknowledgePurchaseCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string ProductId, Store;
    bool AlmostOutOfChips = false;
    Dictionary<std::string, std::string> AdditionalIapBIData;
};

class IAPRemoveVerifiedTransactionCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<IAPRemoveVerifiedTransactionCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string IAP;
    bool PurchaseSuccessful = false, IsExcludeFromAverage = false;
};

} // namespace Brackwen::Sim::Meta::Commands::IAP
