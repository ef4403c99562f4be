#include "game/store/ShopItem.h"

#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/Shop.h"

namespace Brackwen::Sim::Store {

ShopItem::ShopItem(Ref<Shop> shop, Ref<ProtoShopItem> proto) : _shop(std::move(shop)), _proto(std::move(proto)) {}
ShopItem::~ShopItem() = default;

void ShopItem::Describe(DescriptionOf<ShopItem>& type) {
    using Self = ShopItem;
    type.Implements<ISimContext<MetaSimulation>>().Implements<ILootTableContext>();
    type.Implements<ICostSource>();
    type.Property("ShopItem", &ShopItem::Self);
    type.Property("Costs", &ShopItem::Self);
    QZ_EACH(QZ_PROPERTY, Proto, IAPPrice, MeetsPurchasingRequirements, DetermineTotalAllowance,
            DeterminePurchasableQuantity, GetItemInterval, IAPProductName, PurchaseRequirementsDescription)
    QZ_EACH(QZ_METHOD, MultipliedValue, LootSelectAll, BonusLootSelectAll)
    type.Property("PurchasableQuantity", &ShopItem::DeterminePurchasableQuantity);
    QZ_EACH(QZ_PROPERTY, UniqueID, DisplayOrder, GetPotentialRolls, GetChancePerRoll)
}

Ref<MetaSimulation> ShopItem::Sim() const { return _shop->MetaSim(); }
Ref<IRandomNumberGenerator> ShopItem::Random() const { return _shop->Random(); }

void ShopItem::AddAmounts(const Express::Context&, Amounts& amounts) const {
    if (_proto->Costs) _proto->Costs->AddAmounts(Express::ContextOf<ShopItem>(this), amounts);
}

std::vector<Ref<ShopStockProvider>> ShopItem::RelevantProviders() const {
    std::vector<Ref<ShopStockProvider>> providers = _shop->Providers();
    std::erase_if(providers, [&](const auto& provider) { return !provider->DetermineTotalAllowanceFor(_proto); });
    return providers;
}

ShopStockQuantity ShopItem::DeterminePurchasableQuantity() const {
    ShopStockQuantity quantity;
    for (const auto& provider : _shop->Providers())
        quantity = quantity + provider->DetermineRemainingAllowanceFor(_proto).value_or(ShopStockQuantity::Zero);
    return quantity;
}

ShopStockQuantity ShopItem::DetermineTotalAllowance() const {
    ShopStockQuantity quantity;
    for (const auto& provider : _shop->Providers())
        quantity = quantity + provider->DetermineTotalAllowanceFor(_proto).value_or(ShopStockQuantity::Zero);
    return quantity;
}

StockInterval ShopItem::GetItemInterval() const {
    for (const auto& provider : RelevantProviders())
        if (!provider->DetermineTotalAllowanceFor(_proto)->IsInfinite() &&
            provider->GetItemInterval() != StockInterval::Never)
            return provider->GetItemInterval();
    return StockInterval::Never;
}

StorefrontVisibility ShopItem::DetermineStorefrontVisibility(const Ref<ProtoShopStorefront>& storefront) const {
    const ProtoShopItem::Category category = _proto->CategoryOn(storefront);
    if (!category) return StorefrontVisibility::NotVisible;
    const auto& requirements = _proto->VisibilityRequirements;
    if (!requirements || requirements->CheckRequirements(this)) return StorefrontVisibility::Visible;
    return category->LockedString.empty() ? StorefrontVisibility::NotVisible : StorefrontVisibility::Locked;
}

bool ShopItem::MeetsPurchasingRequirements() const {
    return !_proto->PurchaseRequirements || _proto->PurchaseRequirements->CheckRequirements(this);
}

std::string ShopItem::PurchaseRequirementsDescription() const {
    if (!_proto->PurchaseRequirements) return {};
    const Proto::Report report = _proto->PurchaseRequirements->GenerateReport(this);
    return report.VisibleRequirementStatuses.empty() ? ""
                                                     : TextOf(report.VisibleRequirementStatuses.front().UserMessage);
}

std::string ShopItem::IAPProductName() const { return _proto->IAPProduct ? _proto->IAPProduct->Name() : ""; }

FixedPointNumber ShopItem::IAPPrice() const {
    return _proto->IAPProduct ? _proto->IAPProduct->Price : FixedPointNumber::Zero;
}

std::vector<std::string> ShopItem::IAPRealProductList(const std::string& providerName) const {
    const auto* products = _proto->IAPProduct ? _proto->IAPProduct->IAPsByProvider.Find(providerName) : nullptr;
    return products ? *products : std::vector<std::string>();
}

std::string ShopItem::GetNameFirstRealProduct(const std::string& providerName) const {
    const std::vector<std::string> products = IAPRealProductList(providerName);
    return products.empty() ? "" : products.front();
}

std::string ShopItem::ShopPanelPrefab() const {
    return _proto->ShopPanelPrefabExp ? _proto->ShopPanelPrefabExp->Evaluate(this) : "";
}

std::string ShopItem::PreviewPrefab() const {
    return _proto->PreviewPrefabExp ? _proto->PreviewPrefabExp->Evaluate(this) : DEFAULT_STORE_PREVIEW_PREFAB;
}

int32_t ShopItem::ShopSortPriority() const {
    return _proto->ShopSortPriorityExp ? _proto->ShopSortPriorityExp->Evaluate(this) : 0;
}

std::string ShopItem::GetString(const std::string& key) const {
    return TextOf(_proto->StringMap.At(key)->Evaluate(this));
}
std::string ShopItem::GetImage(const std::string& key) const { return _proto->ImageMap.At(key)->Evaluate(this); }

std::vector<PotentialLoot> ShopItem::Preview(const Table& table) const {
    if (!table) return {};
    const IResourceMultiplierTable* own = Sim()->EconEQMetaData().Get();
    return PreviewLoot(*table, Self(),
                       {.Source = _proto->EconSource(), .Multipliers = _multipliers ? _multipliers : own});
}

// Formats numbers for the player's locale.
template<class... Args> static std::string FormatForPlayer(const std::string& format, const Args&... args) {
    return Format(LocalizedString::LocaleCultureInfo(), format, args...);
}
static Ref<LocalizedString> AsLocalizedString(std::string text) { return New<LocalizedString>(std::move(text), true); }

Ref<LocalizedString> ShopItem::MultipliedValue(const std::string& format, int32_t number,
                                               const std::string& resourcePath) const {
    const FixedPointNumber multiplier = Sim()->EconEQMetaData()->GetMultiplier(resourcePath, _proto->EconSource());
    return AsLocalizedString(FormatForPlayer(format, FixedPointNumber::CeilToInt(number * multiplier)));
}

Ref<LocalizedString> ShopItem::FormatAmountIn(const Table& table, const std::string& format,
                                              const std::string& resourceName) const {
    int64_t lower = 0, upper = 0;
    for (const PotentialLoot& loot : Preview(table)) {
        if (loot.lootType != LootType::Resource || loot.ProtoName != resourceName) continue;
        lower += loot.LowerRange;
        upper += loot.UpperRange;
    }
    return AsLocalizedString(upper != 0 && upper != lower
                                 ? FormatForPlayer(format, FormatForPlayer("{0:N0} - {1:N0}", lower, upper))
                                 : FormatForPlayer(format, lower));
}
Ref<LocalizedString> ShopItem::LootSelectAll(const std::string& format, const std::string& resourceName) const {
    return FormatAmountIn(_proto->Loot, format, resourceName);
}
Ref<LocalizedString> ShopItem::BonusLootSelectAll(const std::string& format, const std::string& resourceName) const {
    return FormatAmountIn(_proto->BonusLoot, format, resourceName);
}

void ShopItem::ApplyPurchaseBenefits(const RewardOptions& options) const {
    const Ref<MetaSimulation> sim = Sim();
    if (_proto->BonusLoot)
        for (int32_t tries = 0; tries < _proto->PotentialRolls; ++tries)
            if (const auto luck = sim->Random()->GenerateCanonical(); luck * 100 < _proto->ChancePerRoll) {
                RewardOptions bonus = options;
                bonus.ExtraData = {};
                Reward(*sim, *_proto->BonusLoot, Self(), bonus);
            }
    Reward(*sim, *_proto->Loot, Self(), options);
}

} // namespace Brackwen::Sim::Store
