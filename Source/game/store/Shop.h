#pragma once
// The player's shop. What it sells depends on the current content, on the active offers, and on what the player has
// already bought.
//
//     for (const Ref<ShopItem>& item : sim->Shop()->GetRelevantItems(storefront)) Show(*item);
//     if (sim->Shop()->HasPurchased(item->Proto())) …
//
// An item that the player is paying for stays until it is delivered, even if it is no longer in stock.
#include "game/store/ShopItem.h"

namespace Brackwen::Sim::Store {

class Shop final : public MetaSimObject {
public:
    using Item = Ref<ShopItem>;
    using ItemProto = Ref<ProtoShopItem>;

    Shop() = default; // for loading
    explicit Shop(int64_t seed);
    static void Describe(DescriptionOf<Shop>& type);

    const Ref<IRandomNumberGenerator>& Random() const noexcept { return _random; } // for loot and stock

    // An item's id is the path of its content.
    Item TryGetItemByID(const std::string& id) const; // null if the shop doesn't have it
    bool IsItemValid(const std::string& id) const { return TryGetItemByID(id) != nullptr; }
    bool IsSoldAs(const std::string& id, const std::string& iap) const; // whether this product buys the item now
    std::vector<Item> AllActiveShopItems() const;
    std::vector<Item> GetRelevantItems(const Ref<ProtoShopStorefront>& storefront) const; // those to be shown there
    static bool IsItemSoldOut(const Item& item);                                          // also true for null
    // Whether the item is only there because the player is paying for it.
    bool IsPreventRemovedShopItem(const std::string& id) const;

    // First the permanent stock, then that of the offers, each in its own order.
    std::vector<Ref<ShopStockProvider>> Providers() const;
    Ref<ShopStockProviderDrivenByProto> GetStockProviderFromProto(const ProtoRef<ProtoShopStockProvider>& proto) const;

    // How often the player has ever bought an item.
    int32_t GetPurchaseCount(const ItemProto& item) const;
    bool HasPurchased(const ItemProto& item) const { return GetPurchaseCount(item) > 0; }
    bool HasPurchasedAll(const std::vector<ItemProto>& items) const;
    bool HasPurchasedAny(const std::vector<ItemProto>& items) const;
    void RecordLifetimePurchase(const ItemProto& item) { ++_lifetimePurchaseCounts[item]; }
    void SetPurchaseCount(const ItemProto& item, int32_t amount); // does nothing if the player never bought it

    void StartSession();

protected:
    void Listen(SimSubscriber& events) override;

private:
    // For content, which may also ask by the item itself, or by its id: "Shop.HasPurchased(ShopItem)".
    bool IsSoldOut(const Item& item) const { return IsItemSoldOut(item); }
    int32_t PurchaseCountOf(const Item& item) const { return item ? GetPurchaseCount(item->Proto()) : 0; }
    bool WasPurchased(const Item& item) const { return PurchaseCountOf(item) > 0; }
    int32_t PurchaseCountByID(const std::string& id) const;
    bool WasPurchasedByID(const std::string& id) const { return PurchaseCountByID(id) > 0; }
    bool IsInStock(const ItemProto& item) const;
    bool IsBeingPaid(const ItemProto& item) const;
    void RestockAll(StockInterval interval);

    Ref<IRandomNumberGenerator> _random;
    std::vector<Ref<ShopStockProviderDrivenByProto>> _alwaysAvailableProviders;
    Dictionary<ProtoRef<ProtoShopItem>, int32_t> _lifetimePurchaseCounts;
};

} // namespace Brackwen::Sim::Store
