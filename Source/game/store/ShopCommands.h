#pragma once
// The commands of the shop. Players buy an item for its in-game costs, or claim an item that they have paid for with
// money (IAPCommands.h).
//
//     "meta_sim_commands": {"purchase_shop_item": {"requirement": {"exp": "ShopItem.IAPPrice == 0 || IsPaid"},
//                                                  "costs": [{"ref": "ShopItem"}]}}
#include "game/commands/SimCommand.h"
#include "game/effects/ProtoScheduledEventEffect.h"
#include "game/store/Shop.h"
#include "game/store/StoreItemPurchasedEvent.h"

namespace Brackwen::Sim::Meta::Commands {

struct PurchaseShopItemCompletedEvent { // published together with StoreItemPurchasedEvent
    Ref<Store::ShopItem> Item;
};

class PurchaseShopItemContext final : public MetaCommandContext, public ICostAwareContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<PurchaseShopItemContext>& type);
    void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) override { SpentCosts = costs; }

    Ref<Store::Shop> Shop;
    Ref<Store::ShopItem> ShopItem;        // null if the shop doesn't have the item
    bool IsPaid = false;                  // paid for with money, but not delivered yet; skips the other checks
    std::string TransactionId, OfferName; // from the command
    std::vector<SpendableAndAmount> SpentCosts;
};

class PurchaseShopItemCmd final : public ContextualMetaCommand<PurchaseShopItemContext> {
public:
    explicit PurchaseShopItemCmd(std::string shopItem = {}) : ShopItemID(std::move(shopItem)) {}
    static void Describe(DescriptionOf<PurchaseShopItemCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    std::string ShopItemID;    // path of the item's content
    std::string TransactionId; // for the telemetry
    std::string OfferName;     // the id of the item's offer, or the name of the offer's content; may be empty

private:
    void Grant(Context& context) const;
};

class RestockShopStockContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<RestockShopStockContext>& type);

    Ref<Store::Shop> Shop;
    Ref<Store::ShopStockProviderDrivenByProto> StockProvider; // null if the shop doesn't have the provider
};

class RestockShopStockCmd final : public ContextualMetaCommand<RestockShopStockContext> {
public:
    explicit RestockShopStockCmd(ProtoRef<ProtoShopStockProvider> provider = {})
        : ProtoStockProvider(std::move(provider)) {}
    static void Describe(DescriptionOf<RestockShopStockCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;

    ProtoRef<ProtoShopStockProvider> ProtoStockProvider;
};

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

// Lets a live event set how often the player has bought an item.
class SetPurchaseCountEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<SetPurchaseCountEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoShopItem> _shopItem;
    Ref<Express::CompiledExpression<IContext, int32_t>> _amount;
};

} // namespace Brackwen::Sim::Proto
