#include "game/loot/providers/ProtoLootStore.h"

#include "game/loot/providers/LootStore.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

LootStoreContext::LootStoreContext(Ref<LootStore> store, const Sim::LootKey& key, FixedPointNumber value)
    : LootType(key.Type), LootKey(key.Proto.Proto()), Value(value), _store(std::move(store)) {}
LootStoreContext::~LootStoreContext() = default;

void LootStoreContext::Describe(DescriptionOf<LootStoreContext>& type) {
    using Self = LootStoreContext;
    type.Field("LootType", &Self::LootType);
    type.Field("LootKey", &Self::LootKey);
    type.Field("Value", &Self::Value);
    type.Method("HasLoot", static_cast<bool (Self::*)(Sim::LootType) const>(&Self::HasLoot), {"type"});
    type.Method("HasLoot", static_cast<bool (Self::*)(Sim::LootType, const Proto&) const>(&Self::HasLoot),
                {"type", "proto"});
    type.Method("HasLoot", static_cast<bool (Self::*)(const Proto&) const>(&Self::HasLoot), {"proto"});
    using Number = FixedPointNumber;
    type.Method("GetAmount", static_cast<Number (Self::*)(Sim::LootType) const>(&Self::GetAmount), {"type"});
    type.Method("GetAmount", static_cast<Number (Self::*)(int32_t) const>(&Self::GetAmount), {"type"});
    type.Method("GetAmount", static_cast<Number (Self::*)(Sim::LootType, const Proto&) const>(&Self::GetAmount),
                {"type", "proto"});
    type.Method("GetAmount", static_cast<Number (Self::*)(const Proto&) const>(&Self::GetAmount), {"proto"});
}

bool LootStoreContext::HasLoot(Sim::LootType type) const {
    return std::ranges::any_of(_store->Loot(), [&](const auto& item) { return item.first.Type == type; });
}
bool LootStoreContext::HasLoot(Sim::LootType type, const Proto& proto) const {
    return _store->Loot().Contains({type, proto});
}
bool LootStoreContext::HasLoot(const Proto& proto) const {
    const std::optional<Sim::LootKey> key = Sim::LootKey::Of(proto);
    return key && HasLoot(key->Type, proto);
}

FixedPointNumber LootStoreContext::GetAmount(Sim::LootType type) const {
    FixedPointNumber sum;
    for (const auto& [key, item] : _store->Loot())
        if (key.Type == type) sum += item.Amount();
    return sum;
}
FixedPointNumber LootStoreContext::GetAmount(Sim::LootType type, const Proto& proto) const {
    const LootStore::StoredLoot* item = _store->Loot().Find({type, proto});
    return item ? item->Amount() : FixedPointNumber();
}
FixedPointNumber LootStoreContext::GetAmount(const Proto& proto) const {
    const std::optional<Sim::LootKey> key = Sim::LootKey::Of(proto);
    return key ? GetAmount(key->Type, proto) : FixedPointNumber();
}

void LootStoreEntry::Describe(DescriptionOf<LootStoreEntry>& type) {
    ProtoDescription b(type);
    b.Base<LootEntry>();
    QZ_KEY(Max, "max");
    QZ_KEY(AmountToDisplayCollectionIcon, "amount_to_display_collection_icon");
    QZ_KEY(ShouldCapAmount, "should_cap_amount");
    QZ_KEY(GetCappedAmount, "get_capped_amount");
    QZ_KEY(StartingAmount, "starting_amount");
}

void LootStoreEntry::Validate(IValidationServices& services) {
    LootEntry::Validate(services);
    if (AllLoot && Max) services.RecordError("cannot define a max when all_loot is true");
    if (!AllLoot && Max && ShouldCapAmount)
        services.RecordError("can define either max or should_cap_amount but not both");
    if (GetCappedAmount && !Max && !ShouldCapAmount)
        services.RecordError(
            "get_capped_amount should only be defined if either max or should_cap_amount is also provided");
    if (StartingAmount > 0 && !Key.Proto().As<ProtoResource>())
        services.RecordError("cannot set a starting amount for anything other than resources at the moment");
}

QZ_CONTENT(ProtoLootStore, Category("loot_stores"), QZ_KEY(Loot, "loot").Validated(),
           QZ_KEY(CollectTimeout, "collect_timeout"), QZ_KEY(CanStartCollect, "can_start_collect"),
           QZ_KEY(_shouldCapAmount, "should_cap_amount"), QZ_KEY(_getCappedAmount, "get_capped_amount"))

void ProtoLootStore::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Loot.empty()) services.RecordError("must have at least one loot type to store");
    if (_getCappedAmount && !_shouldCapAmount)
        services.RecordError("get_capped_amount should only be defined if should_cap_amount is also provided");
    if (CollectTimeout < TimeSpan()) services.RecordError("collect_timeout must be a positive value");
}

// If several entries match the same loot, the last one takes precedence.
template<class Takes>
static const LootStoreEntry* FindLast(const Array<Ref<LootStoreEntry>>& loot, const Takes& takes) {
    const auto found = std::find_if(loot.rbegin(), loot.rend(), takes);
    return found == loot.rend() ? nullptr : found->Get();
}
const LootStoreEntry* ProtoLootStore::FindNamed(const LootKey& key) const {
    return FindLast(Loot, [&](const auto& entry) { return entry->Takes(key); });
}
const LootStoreEntry* ProtoLootStore::FindType(LootType type) const {
    return FindLast(Loot, [&](const auto& entry) { return entry->TakesAll(type); });
}
const LootStoreEntry* ProtoLootStore::Find(const LootKey& key) const {
    const LootStoreEntry* named = FindNamed(key);
    return named ? named : FindType(key.Type);
}

bool ProtoLootStore::ShouldCapAmount(const Ref<LootStoreContext>& context) const {
    for (const LootStoreEntry* entry :
         {FindNamed({context->LootType, context->LootKey}), FindType(context->LootType)}) {
        if (entry && entry->ShouldCapAmount) return entry->ShouldCapAmount->Evaluate(context);
        if (entry && entry->Max) return context->Value >= *entry->Max;
    }
    return _shouldCapAmount && _shouldCapAmount->Evaluate(context);
}

std::optional<FixedPointNumber> ProtoLootStore::GetCappedAmount(const Ref<LootStoreContext>& context) const {
    for (const LootStoreEntry* entry :
         {FindNamed({context->LootType, context->LootKey}), FindType(context->LootType)}) {
        if (entry && entry->GetCappedAmount) return entry->GetCappedAmount->Evaluate(context);
        if (entry && entry->Max) return entry->Max;
    }
    if (!_getCappedAmount) return {};
    return _getCappedAmount->Evaluate(context);
}

} // namespace Brackwen::Sim::Proto
