#pragma once
// A part of the stock of the player's shop. It limits how often each item can be bought until the next restock. The
// permanent stock is defined by content. Offers (offers/TacticalOffer.h) add their own items while they are active.
//
//     for (const Ref<ProtoShopItem>& item : provider->ActiveStock())
//         if (const auto left = provider->DetermineRemainingAllowanceFor(item); left && !left->IsInfinite()) …
//
// Data from the content is never copied, because a patch may change the content at any time.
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
    // Resets the purchase counts of items that a patch has removed from the stock, except for items that the player is
    // paying for.
    void ForgetPurchasesOfRemovedItems();

protected:
    int32_t PurchaseCount() const; // total for all items
    void ForgetPurchases() { _purchaseCounts.Clear(); }

private:
    // Returns ActiveStock() as an Array, for expressions in the content.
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

    Ref<ProtoShopStockProvider> Proto() const { return Current(_protoRef); } // null if removed by a patch
    bool IsOf(const ProtoRef<ProtoShopStockProvider>& proto) const { return _protoRef == proto; }
    std::vector<Item> ActiveStock() const override;
    Allowance DetermineTotalAllowanceFor(const Item& item) const override;
    StockInterval GetItemInterval() const override;

    // Rolls the random stock and resets the purchase counts. `previousStock` is only reported in ShopStockRestocked.
    void Restock() { Restock(ActiveStock()); }
    void Restock(std::vector<Item> previousStock);
    bool CanManuallyRestock() const;
    void AddAmounts(const Express::Context& context, Amounts& amounts) const override; // price of a manual restock

private:
    Ref<ShopStockProviderDrivenByProto> Self() const {
        return RefTo(const_cast<ShopStockProviderDrivenByProto*>(this));
    }
    Ref<ShopStockProviderContext> MakeContext() const;
    std::vector<RandomStockEntry> RollRandomStock() const;

    ProtoRef<ProtoShopStockProvider> _protoRef;
    std::vector<RandomStockEntry> _randomStock;
};

// The context in which a provider's content is evaluated. It uses the shop's random number generator.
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
