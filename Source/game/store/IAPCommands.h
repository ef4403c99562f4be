#pragma once
// The commands for the steps of a purchase for money. The client sends them as the platform's store reports back.
// IAPPersistence.h lists the steps in order. Between verifying the receipt and acknowledging it, the player gets the
// item (ShopCommands.h).
//
//     dispatcher->Dispatch(ReserveIAPCmd{…});                  // then the player pays
//     dispatcher->Dispatch(VerifyReceiptCmd{…});               // the server asks the platform's store first
#include "core/numbers/FixedPointNumber.h"
#include "game/commands/SimCommand.h"
#include "game/shared/FetchRequest.h"

namespace Brackwen::Sim::Meta::Commands::IAP {

// For the telemetry.
struct PurchaseFigures {
    int32_t SegmentId = 0; // from the offer that has the item; 0 if none has
    FixedPointNumber MaxOfLastPurchaseAndAVGFormula;
    std::string Source; // what led the player to the purchase, such as "store.chips"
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
struct AcknowledgePurchaseEvent { // for the server, to tell the platform's store
    std::string BundleId, TransactionId, AdditionalData, TransactionData, StoreItem, Store, ProductId;
    FixedPointNumber Price;
    bool AlmostOutOfChips = false;
    PurchaseFigures Figures;
};
struct AdjustPurchaseEvent {
    FixedPointNumber Price;
};
struct PurchaseFlowFinishSuccessful {
    static void Describe(DescriptionOf<PurchaseFlowFinishSuccessful>& type); // offers listen to it
};

class ReserveIAPCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ReserveIAPCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string IAP, StoreItem;                               // the store's product, and the path of the shop item
    std::string OfferName;                                    // may be empty
    bool IsPaidLate = false;                                  // the payment was given up, and has come in after all
    Dictionary<std::string, std::string> AdditionalIapBIData; // for the telemetry: "source"
};

// The player didn't pay after all.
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

// The server's answer. Empty if there was none.
class VerifyReceiptExternalView final : public Object {
public:
    explicit VerifyReceiptExternalView(const JsonValue& json = {});
    static void Describe(DescriptionOf<VerifyReceiptExternalView>& type);

    std::string BundleId, ProductId, TransactionId;
    std::string AdditionalData, StoreData, TransactionData; // JSON; TransactionData is the whole answer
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

    std::string BundleId, TransactionId; // from the reservation
    std::string ProviderTransactionId;   // given by the store
    std::string IAP, Store, Receipt;     // the store is "apple", "google", …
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
