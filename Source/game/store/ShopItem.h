#pragma once
// An item in the player's shop. Provides everything that the store displays about the item, and grants it to the player
// who buys it. ShopItems are created on demand, and only refer to the shop and the item's content.
//
//     const Ref<ShopItem> item = sim->Shop()->TryGetItemByID("shop_items.chips_small");
//     if (item->MeetsPurchasingRequirements() && !shop->IsItemSoldOut(item)) …
//
// Expressions in the item's content are evaluated in its context: "LootSelectAll('{{0:N0}}', 'stamina')".
#include "game/loot/LootPreview.h"
#include "game/store/ProtoShopItem.h"
#include "game/store/ShopStockProvider.h"

namespace Brackwen::Sim::Store {

class Shop;

enum class StorefrontVisibility : int32_t { NotVisible, Visible, Locked };

class ShopItem final : public Object, public ISimContext<MetaSimulation>, public ILootTableContext, public ICostSource {
public:
    static constexpr const char* DEFAULT_STORE_PREVIEW_PREFAB = "StorePurchaseConfirmationDialog";

    ShopItem(Ref<Shop> shop, Ref<ProtoShopItem> proto);
    ~ShopItem() override;
    static void Describe(DescriptionOf<ShopItem>& type);

    const std::string& UniqueID() const { return _proto->UniqueID(); }
    const Ref<ProtoShopItem>& Proto() const noexcept { return _proto; }
    Ref<MetaSimulation> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override;                               // the shop's generator
    void AddAmounts(const Express::Context& context, Amounts& amounts) const override; // adds the item's price

    // Stock.
    std::vector<Ref<ShopStockProvider>> RelevantProviders() const; // providers that have the item in stock
    ShopStockQuantity DeterminePurchasableQuantity() const;
    ShopStockQuantity DetermineTotalAllowance() const;
    StockInterval GetItemInterval() const; // how often the item is restocked

    // Whether the player can see and buy the item.
    StorefrontVisibility DetermineStorefrontVisibility(const Ref<ProtoShopStorefront>& storefront) const;
    bool MeetsPurchasingRequirements() const;
    std::string PurchaseRequirementsDescription() const; // text of the first visible requirement; may be empty

    // Price in US dollars, and ids in the platforms' stores. All are empty if the item isn't sold for money.
    std::string IAPProductName() const;
    FixedPointNumber IAPPrice() const;
    std::vector<std::string> IAPRealProductList(const std::string& providerName) const;
    std::string GetNameFirstRealProduct(const std::string& providerName) const;

    // Presentation.
    std::string ShopPanelPrefab() const;
    std::string PreviewPrefab() const;
    int32_t ShopSortPriority() const;
    int32_t DisplayOrder() const { return _proto->DisplayOrder; }
    int32_t GetPotentialRolls() const { return _proto->PotentialRolls; } // number of rolls for the bonus
    FixedPointNumber GetChancePerRoll() const { return _proto->ChancePerRoll; }
    std::string GetString(const std::string& key) const; // throws KeyNotFoundException, like GetImage
    std::string GetImage(const std::string& key) const;
    std::vector<PotentialLoot> GetPotentialLoot() const { return Preview(_proto->Loot); }
    std::vector<PotentialLoot> GetBonusPotentialLoot() const { return Preview(_proto->BonusLoot); }
    // Makes previews use these economy modifiers in place of the player's own. The table must outlive the item.
    void SetOverrideResourceMultiplierTable(const IResourceMultiplierTable* table) { _multipliers = table; }

    // For the strings in the item's content. They format a number multiplied by the economy modifiers, or the amount of
    // a resource that the item contains.
    Ref<LocalizedString> MultipliedValue(const std::string& format, int32_t number,
                                         const std::string& resourcePath) const;
    Ref<LocalizedString> LootSelectAll(const std::string& format, const std::string& resourceName) const;
    Ref<LocalizedString> BonusLootSelectAll(const std::string& format, const std::string& resourceName) const;

    // Rolls PotentialRolls times for the bonus, and then grants the loot.
    void ApplyPurchaseBenefits(const RewardOptions& options) const;

private:
    using Table = Ref<Proto::LootTable<ShopItem>>;
    Ref<ShopItem> Self() const { return RefTo(const_cast<ShopItem*>(this)); }
    std::vector<PotentialLoot> Preview(const Table& table) const;
    Ref<LocalizedString> FormatAmountIn(const Table& table, const std::string& format,
                                        const std::string& resourceName) const;

    Ref<Shop> _shop;
    Ref<ProtoShopItem> _proto;
    const IResourceMultiplierTable* _multipliers = nullptr;
};

} // namespace Brackwen::Sim::Store
