#include "game/store/ShopStockProvider.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "runtime/collections/HashSet.h"

#include <algorithm>

namespace Brackwen::Sim::Store {

void ShopStockProvider::Describe(DescriptionOf<ShopStockProvider>& type) {
    using Self = ShopStockProvider;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _purchaseCounts)
    type.Property("ActiveStock", &Self::Stock);
}

ShopStockProvider::Allowance ShopStockProvider::DetermineRemainingAllowanceFor(const Item& item) const {
    const Allowance total = DetermineTotalAllowanceFor(item);
    const int32_t* bought = _purchaseCounts.Find(item);
    return total && bought ? *total - ShopStockQuantity(*bought) : total;
}

void ShopStockProvider::RefundPurchase(const Item& item) {
    int32_t* bought = _purchaseCounts.Find(item);
    if (bought && *bought > 0) --*bought;
}

void ShopStockProvider::ForgetPurchasesOfRemovedItems() {
    HashSet<int32_t> kept;
    for (const Item& item : ActiveStock()) kept.Add(item->ProtoID());
    for (const std::string& id : MetaSim()->IAPPersistence()->GetReservedAndVerifiedStoreItems())
        kept.Add(Proto::ProtoIDGen::FromPath(id));
    _purchaseCounts.RemoveWhere([&](const auto& entry) { return !kept.Contains(entry.first.ProtoID()); });
}

int32_t ShopStockProvider::PurchaseCount() const {
    int32_t count = 0;
    for (const auto& [item, bought] : _purchaseCounts) count += bought;
    return count;
}

void ShopStockProviderDrivenByProto::RandomStockEntry::Describe(DescriptionOf<RandomStockEntry>& type) {
    using Self = RandomStockEntry;
    type.Inside<ShopStockProviderDrivenByProto>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Item, Allowance)
}

void ShopStockProviderDrivenByProto::Describe(DescriptionOf<ShopStockProviderDrivenByProto>& type) {
    using Self = ShopStockProviderDrivenByProto;
    type.Base<ShopStockProvider>().Implements<ICostSource>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _randomStock)
    QZ_EACH(QZ_PROPERTY, CanManuallyRestock, Proto, GetItemInterval)
    type.Property("RestockCosts", &ShopStockProviderDrivenByProto::Self);
}

ShopStockProviderContext::ShopStockProviderContext(const ShopStockProviderDrivenByProto& provider)
    : LootAccumulationContext(provider.MetaSim(), provider.MetaSim()->Shop()->Random()),
      StockProvider(RefTo(const_cast<ShopStockProviderDrivenByProto*>(&provider))) {}

void ShopStockProviderContext::Describe(DescriptionOf<ShopStockProviderContext>& type) {
    type.Base<LootAccumulationContext>();
    type.Field("StockProvider", &ShopStockProviderContext::StockProvider);
}

Ref<ShopStockProviderContext> ShopStockProviderDrivenByProto::MakeContext() const {
    return New<ShopStockProviderContext>(*this);
}

std::vector<ShopStockProvider::Item> ShopStockProviderDrivenByProto::ActiveStock() const {
    std::vector<Item> stock;
    const auto add = [&](const ProtoRef<ProtoShopItem>& ref) {
        if (const Item item = Current(ref)) stock.push_back(item);
    };
    if (const Ref<ProtoShopStockProvider> proto = Proto()) {
        for (const auto& item : proto->InfinitelyStockedItemRefs) add(item);
        for (const auto& [item, allowance] : proto->Allowances) add(item);
    }
    for (const RandomStockEntry& entry : _randomStock) add(entry.Item);
    return stock;
}

ShopStockProvider::Allowance ShopStockProviderDrivenByProto::DetermineTotalAllowanceFor(const Item& item) const {
    Allowance total;
    const auto add = [&](ShopStockQuantity more) { total = total.value_or(ShopStockQuantity::Zero) + more; };
    const ProtoRef<ProtoShopItem> ref = item;
    if (const Ref<ProtoShopStockProvider> proto = Proto()) {
        if (const auto* allowance = proto->Allowances.Find(ref))
            add(ShopStockQuantity((*allowance)->Evaluate(MakeContext())));
        else if (std::ranges::find(proto->InfinitelyStockedItemRefs, ref) != proto->InfinitelyStockedItemRefs.end())
            add(ShopStockQuantity::Infinite);
    }
    for (const RandomStockEntry& entry : _randomStock)
        if (entry.Item == ref) add(entry.Allowance);
    return total;
}

StockInterval ShopStockProviderDrivenByProto::GetItemInterval() const {
    const Ref<ProtoShopStockProvider> proto = Proto();
    return proto ? proto->RestockInterval() : StockInterval::Never;
}

void ShopStockProviderDrivenByProto::Restock(std::vector<Item> previousStock) {
    ForgetPurchases();
    _randomStock = RollRandomStock();
    PublishGlobal(EventDispatcher(), ShopStockRestocked{std::move(previousStock), ActiveStock()});
}

static ShopStockQuantity RollAllowance(const ProtoShopStockProvider::RandStockEntry& entry,
                                       const Ref<ShopStockProviderContext>& context) {
    const auto& [minExp, maxExp] = std::tie(entry.MinAllowanceExp, entry.MaxAllowanceExp);
    if (!minExp && !maxExp) return ShopStockQuantity::Infinite;
    if (!maxExp) return ShopStockQuantity(std::max(0, minExp->Evaluate(context)));
    const int32_t min = minExp ? minExp->Evaluate(context) : 1;
    const int32_t max = maxExp->Evaluate(context);
    const int32_t amount = context->Sim()->Random()->Range(min, max); // above `max` if `min` is
    return ShopStockQuantity(std::max(0, std::min(amount, max)));
}

// If an expression of the table fails for this player, only the items before it are in stock. An exception would keep
// the player from starting a session.
std::vector<ShopStockProviderDrivenByProto::RandomStockEntry> ShopStockProviderDrivenByProto::RollRandomStock() const {
    std::vector<RandomStockEntry> stock;
    const Ref<ProtoShopStockProvider> proto = Proto();
    if (!proto || !proto->RandomStock) return stock;
    const auto context = MakeContext();
    try {
        for (const auto& entry :
             proto->RandomStock->Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), context))
            stock.push_back({entry->ShopItem, RollAllowance(*entry, context)});
    } catch (const std::exception& failure) {
        QzLogger::LogNormal("Shop", "{0} can't be rolled completely for this player: {1}", proto->ProtoPath(),
                            failure.what());
    }
    return stock;
}

bool ShopStockProviderDrivenByProto::CanManuallyRestock() const {
    const Ref<ProtoShopStockProvider> proto = Proto();
    if (!proto || !proto->Restock) return false;
    const auto& requirement = proto->Restock->ManualRestockRequirement;
    return (requirement && requirement->CheckRequirements(MakeContext())) || proto->Restock->Costs;
}

void ShopStockProviderDrivenByProto::AddAmounts(const Express::Context&, Amounts& amounts) const {
    const Ref<ProtoShopStockProvider> proto = Proto();
    if (proto && proto->Restock && proto->Restock->Costs)
        proto->Restock->Costs->AddAmounts(Express::ContextOf<ShopStockProviderContext>(MakeContext()), amounts);
}

} // namespace Brackwen::Sim::Store
