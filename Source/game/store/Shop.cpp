#include "game/store/Shop.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/IAPPersistence.h"
#include "game/time/CalendarEvents.h"
#include "simulation/Hierarchy.h"
#include "simulation/random/LCGRandomAdapter.h"

#include <algorithm>

namespace Brackwen::Sim::Store {

namespace IDs = HardCodedProtoIDs;

Shop::Shop(int64_t seed) : _random(New<LCGRandomAdapter>(New<LCGRandom>(seed))) {}

void Shop::Describe(DescriptionOf<Shop>& type) {
    using Self = Shop;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _random, _alwaysAvailableProviders, _lifetimePurchaseCounts)
    QZ_EACH(QZ_METHOD, TryGetItemByID, IsItemValid, IsSoldAs, GetPurchaseCount, HasPurchased, HasPurchasedAll,
            HasPurchasedAny, AllActiveShopItems, GetRelevantItems)
    type.Method("IsItemSoldOut", &Self::IsSoldOut, {"item"});
    type.Method("GetPurchaseCount", &Self::PurchaseCountOf);
    type.Method("HasPurchased", &Self::WasPurchased);
    type.Method("GetPurchaseCount", &Self::PurchaseCountByID, {"id"});
    type.Method("HasPurchased", &Self::WasPurchasedByID, {"id"});
}

std::vector<Ref<ShopStockProvider>> Shop::Providers() const {
    std::vector<Ref<ShopStockProvider>> providers(_alwaysAvailableProviders.begin(), _alwaysAvailableProviders.end());
    for (const auto& [id, offer] : MetaSim()->TacticalOfferManager()->TrackedOffers()) providers.push_back(offer);
    return providers;
}

Ref<ShopStockProviderDrivenByProto>
Shop::GetStockProviderFromProto(const ProtoRef<ProtoShopStockProvider>& proto) const {
    const auto found = std::ranges::find_if(
        _alwaysAvailableProviders, [&](const auto& provider) { return proto.HasValue() && provider->IsOf(proto); });
    return found == _alwaysAvailableProviders.end() ? nullptr : *found;
}

bool Shop::IsInStock(const ItemProto& item) const {
    return std::ranges::any_of(Providers(), [&](const auto& provider) {
        const std::vector<ItemProto> stock = provider->ActiveStock();
        return std::ranges::find(stock, item) != stock.end();
    });
}

bool Shop::IsBeingPaidFor(const ItemProto& item) const {
    return MetaSim()->IAPPersistence()->IsReservedOrVerified(item->UniqueID());
}

Ref<ShopItem> Shop::TryGetItemByID(const std::string& id) const {
    if (id.empty()) return {};
    const auto proto = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoShopItem>(Proto::ProtoIDGen::FromPath(id));
    // Different paths can have the same hash, but offers identify their items by path. So the path must match, too.
    if (!proto || proto->ProtoPath() != id || (!IsInStock(proto) && !IsBeingPaidFor(proto))) return {};
    return New<ShopItem>(RefTo(const_cast<Shop*>(this)), proto);
}

bool Shop::IsSoldAs(const std::string& id, const std::string& iap) const {
    const Item item = TryGetItemByID(id);
    return !IsItemSoldOut(item) && item->MeetsPurchasingRequirements() && item->Proto()->IAPProduct &&
           item->Proto()->IAPProduct->Sells(iap);
}

std::vector<Ref<ShopItem>> Shop::AllActiveShopItems() const {
    std::vector<ItemProto> protos;
    const auto add = [&](const ItemProto& proto) {
        if (proto && std::ranges::find(protos, proto) == protos.end()) protos.push_back(proto);
    };
    for (const Ref<ShopStockProvider>& provider : Providers()) std::ranges::for_each(provider->ActiveStock(), add);
    for (const std::string& id : MetaSim()->IAPPersistence()->GetReservedAndVerifiedStoreItems())
        if (const Item item = TryGetItemByID(id)) add(item->Proto());
    std::vector<Item> items;
    for (const ItemProto& proto : protos) items.push_back(New<ShopItem>(RefTo(const_cast<Shop*>(this)), proto));
    return items;
}

std::vector<Ref<ShopItem>> Shop::GetRelevantItems(const Ref<ProtoShopStorefront>& storefront) const {
    std::vector<Item> items = AllActiveShopItems();
    std::erase_if(items, [&](const Item& item) {
        return !IsInStock(item->Proto()) ||
               item->DetermineStorefrontVisibility(storefront) != StorefrontVisibility::Visible;
    });
    HashSet<ProtoRef<ProtoShopItem>> suppressed;
    for (const Item& item : items)
        for (const ProtoRef<ProtoShopItem>& other : item->Proto()->Suppress) suppressed.Add(other);
    std::erase_if(items, [&](const Item& item) { return suppressed.Contains(item->Proto()); });
    return items;
}

bool Shop::IsItemSoldOut(const Item& item) {
    return !item || item->DeterminePurchasableQuantity() <= ShopStockQuantity::Zero;
}

bool Shop::IsPreventRemovedShopItem(const std::string& id) const {
    const Item item = TryGetItemByID(id);
    return item && !IsInStock(item->Proto());
}

int32_t Shop::GetPurchaseCount(const ItemProto& item) const {
    const int32_t* count = _lifetimePurchaseCounts.Find(item);
    return count ? *count : 0;
}
// Also counts purchases of items that are no longer in the content.
int32_t Shop::PurchaseCountByID(const std::string& id) const {
    const int32_t* count =
        _lifetimePurchaseCounts.Find(ProtoRef<ProtoShopItem>::CreateInvalid(Proto::ProtoIDGen::FromPath(id)));
    return count ? *count : 0;
}
bool Shop::HasPurchasedAll(const std::vector<ItemProto>& items) const {
    return std::ranges::all_of(items, [this](const ItemProto& item) { return HasPurchased(item); });
}
bool Shop::HasPurchasedAny(const std::vector<ItemProto>& items) const {
    return std::ranges::any_of(items, [this](const ItemProto& item) { return HasPurchased(item); });
}
void Shop::SetPurchaseCount(const ItemProto& item, int32_t amount) {
    if (int32_t* count = _lifetimePurchaseCounts.Find(item)) *count = amount;
}

// Updates the permanent stock to match the content.
void Shop::StartSession() {
    const auto protos = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoShopStockProvider>>(
        IDs::AlwaysActiveShopStockProviders);
    for (const auto& provider : std::exchange(_alwaysAvailableProviders, {})) {
        if (protos && protos->Contains(provider->Proto().Get())) {
            provider->ForgetPurchasesOfRemovedItems();
            _alwaysAvailableProviders.push_back(provider);
        } else {
            RemoveFromSimAndHierarchy(provider);
        }
    }
    if (!protos) return;
    for (const Ref<ProtoShopStockProvider>& proto : *protos) {
        if (GetStockProviderFromProto(proto)) continue;
        _alwaysAvailableProviders.push_back(AddChild(New<ShopStockProviderDrivenByProto>(proto)));
        _alwaysAvailableProviders.back()->Restock({});
    }
}

void Shop::RestockAll(StockInterval interval) {
    for (const auto& provider : _alwaysAvailableProviders)
        if (provider->GetItemInterval() == interval) provider->Restock();
}

void Shop::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), [this](const NewDayEvent&) { RestockAll(StockInterval::Daily); });
    events.SubscribeGlobal(EventDispatcher(), [this](const NewWeekEvent&) { RestockAll(StockInterval::Weekly); });
    events.SubscribeGlobal(EventDispatcher(), [this](const NewBiWeekEvent&) { RestockAll(StockInterval::BiWeekly); });
    events.SubscribeGlobal(EventDispatcher(), [this](const NewMonthEvent&) { RestockAll(StockInterval::Monthly); });
}

} // namespace Brackwen::Sim::Store
