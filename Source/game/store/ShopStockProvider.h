#pragma once
// Part of the stock of the player's shop. It limits how often each item can be bought until the next restock. The
// permanent stock is defined by content; an offer (offers/TacticalOffer.h) has its own items for as long as it lasts.
//
//     for (const Ref<ProtoShopItem>& item : provider->ActiveStock())
//         if (const auto left = provider->DetermineRemainingAllowanceFor(item); left && !left->IsInfinite()) …
//
// Nothing is copied from the content, because a patch may change it at any time.
#include "game/MetaSimObject.h"
#include "game/loot/LootContexts.h"
#include "game/store/ProtoShopItem.h"
#include "game/store/ProtoShopStockProvider.h"
#include "game/store/ShopStockQuantity.h"

namespace Brackwen::Sim::Store {

class ShopStockProvider : public MetaSimObject {
public:
    using Item = Ref<ProtoShopItem>;
    using Allowance = std::optional<ShopStockQuantity>; // empty for an item that isn't in stock

    static void Describe(DescriptionOf<ShopStockProvider>& type);

    virtual std::vector<Item> ActiveStock() const = 0;
    virtual Allowance DetermineTotalAllowanceFor(const Item& item) const = 0;
    Allowance DetermineRemainingAllowanceFor(const Item& item) const;
    virtual StockInterval GetItemInterval() const { return StockInterval::Never; }

    void RecordPurchase(const Item& item) { ++_purchaseCounts[item]; }
    void RefundPurchase(const Item& item);
    // Forgets the purchases of items that a patch has removed from the stock, except for items that the player is
    // paying for.
    void ForgetRemovedItems();

protected:
    int32_t PurchaseCount() const; // counts all items
    void ForgetPurchases() { _purchaseCounts.Clear(); }

private:
    // ActiveStock() as an Array, for content.
    Array<Item> Stock() const {
        const std::vector<Item> stock = ActiveStock();
        return Array<Item>(stock.begin(), stock.end());
    }

    Dictionary<ProtoRef<ProtoShopItem>, int32_t> _purchaseCounts;
};

class ShopStockProviderDrivenByProto final : public ShopStockProvider, public ICostSource {
public:
    struct RandomStockEntry {
        ProtoRef<ProtoShopItem> Item;
        ShopStockQuantity Allowance;
        static void Describe(DescriptionOf<RandomStockEntry>& type);
    };

    explicit ShopStockProviderDrivenByProto(ProtoRef<ProtoShopStockProvider> proto = {})
        : _protoRef(std::move(proto)) {}
    static void Describe(DescriptionOf<ShopStockProviderDrivenByProto>& type);

    Ref<ProtoShopStockProvider> Proto() const { return Current(_protoRef); } // null if a patch removed it
    bool IsOf(const ProtoRef<ProtoShopStockProvider>& proto) const { return _protoRef == proto; }
    std::vector<Item> ActiveStock() const override;
    Allowance DetermineTotalAllowanceFor(const Item& item) const override;
    StockInterval GetItemInterval() const override;

    // Rolls the random stock, and forgets all earlier purchases. `previousStock` is only reported in
    // ShopStockRestocked.
    void Restock() { Restock(ActiveStock()); }
    void Restock(std::vector<Item> previousStock);
    bool CanManuallyRestock() const;
    void AddAmounts(const Express::Context& context, Amounts& amounts) const override; // what a manual restock costs

private:
    Ref<ShopStockProviderDrivenByProto> Self() const {
        return RefTo(const_cast<ShopStockProviderDrivenByProto*>(this));
    }
    Ref<ShopStockProviderContext> MakeContext() const;
    std::vector<RandomStockEntry> RollRandomStock() const;

    ProtoRef<ProtoShopStockProvider> _protoRef;
    std::vector<RandomStockEntry> _randomStock;
};

// The context in which a provider's content is evaluated. Its random numbers are the shop's own.
class ShopStockProviderContext final : public Meta::LootAccumulationContext {
public:
    explicit ShopStockProviderContext(const ShopStockProviderDrivenByProto& provider);
    static void Describe(DescriptionOf<ShopStockProviderContext>& type);

    const Ref<ShopStockProviderDrivenByProto> StockProvider;
};

// Both lists are in the order of ActiveStock().
struct ShopStockRestocked {
    std::vector<Ref<ProtoShopItem>> PreviousStock, NewStock;
};

} // namespace Brackwen::Sim::Store
