#pragma once
// The player's shop. Its items depend on the current content, the active offers, and the player's previous purchases.
//
//     for (const Ref<ShopItem>& item : sim->Shop()->GetRelevantItems(storefront)) Show(*item);
//     if (sim->Shop()->HasPurchased(item->Proto())) …
//
// An item that the player is paying for stays available until it is delivered, even if it is no longer in stock.
#include "game/store/ShopItem.h"

namespace Brackwen::Sim::Store {

class Shop final : public MetaSimObject {
public:
    using Item = Ref<ShopItem>;
    using ItemProto = Ref<ProtoShopItem>;

    Shop() = default; // for deserialization
    explicit Shop(int64_t seed);
    static void Describe(DescriptionOf<Shop>& type);

    const Ref<IRandomNumberGenerator>& Random() const noexcept { return _random; } // for loot and stock

    // An item's id is the path of its content.
    Item TryGetItemByID(const std::string& id) const; // null if the shop doesn't have the item
    bool IsItemValid(const std::string& id) const { return TryGetItemByID(id) != nullptr; }
    bool IsSoldAs(const std::string& id, const std::string& iap) const; // whether the item is sold as product `iap`
    std::vector<Item> AllActiveShopItems() const;
    std::vector<Item> GetRelevantItems(const Ref<ProtoShopStorefront>& storefront) const; // the storefront's items
    static bool IsItemSoldOut(const Item& item);                                          // also true for null
    // Whether the item is only available because the player is paying for it.
    bool IsPreventRemovedShopItem(const std::string& id) const;

    // Returns the providers of the permanent stock, followed by the offers.
    std::vector<Ref<ShopStockProvider>> Providers() const;
    Ref<ShopStockProviderDrivenByProto> GetStockProviderFromProto(const ProtoRef<ProtoShopStockProvider>& proto) const;

    // The number of times that the player has ever bought an item.
    int32_t GetPurchaseCount(const ItemProto& item) const;
    bool HasPurchased(const ItemProto& item) const { return GetPurchaseCount(item) > 0; }
    bool HasPurchasedAll(const std::vector<ItemProto>& items) const;
    bool HasPurchasedAny(const std::vector<ItemProto>& items) const;
    void RecordLifetimePurchase(const ItemProto& item) { ++_lifetimePurchaseCounts[item]; }
    void SetPurchaseCount(const ItemProto& item, int32_t amount); // does nothing if the item was never bought

    void StartSession();

protected:
    void Listen(SimSubscriber& events) override;

private:
    // Overloads for expressions in the content, which may also pass a ShopItem or its id:
    // "Shop.HasPurchased(ShopItem)".
    bool IsSoldOut(const Item& item) const { return IsItemSoldOut(item); }
    int32_t PurchaseCountOf(const Item& item) const { return item ? GetPurchaseCount(item->Proto()) : 0; }
    bool WasPurchased(const Item& item) const { return PurchaseCountOf(item) > 0; }
    int32_t PurchaseCountByID(const std::string& id) const;
    bool WasPurchasedByID(const std::string& id) const { return PurchaseCountByID(id) > 0; }
    bool IsInStock(const ItemProto& item) const;
    bool IsBeingPaidFor(const ItemProto& item) const;
    void RestockAll(StockInterval interval);

    Ref<IRandomNumberGenerator> _random;
    std::vector<Ref<ShopStockProviderDrivenByProto>> _alwaysAvailableProviders;
    Dictionary<ProtoRef<ProtoShopItem>, int32_t> _lifetimePurchaseCounts;
};

} // namespace Brackwen::Sim::Store
