#include "game/loot/providers/AggregateLootProvider.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

void AggregateLootProvider::Describe(DescriptionOf<AggregateLootProvider>& type) {
    using Self = AggregateLootProvider;
    type.Base<LootProvider>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _lootProviders, _activeModifiers, _disabled)
}

void AggregateLootProvider::Add(DateTime time, const Ref<LootProvider>& provider) {
    provider->Reset(time);
    if (std::ranges::count(_lootProviders, provider)) return;
    _lootProviders.push_back(provider);
    for (const Ref<LootModifier>& modifier : _activeModifiers) provider->AddModifier(time, modifier);
}

bool AggregateLootProvider::Remove(DateTime time, const Ref<LootProvider>& provider) {
    const auto at = std::ranges::find(_lootProviders, provider);
    if (at == _lootProviders.end()) return false;
    for (const Ref<LootModifier>& modifier : _activeModifiers) provider->RemoveModifier(time, modifier);
    _lootProviders.erase(at);
    return true;
}

DateTime AggregateLootProvider::LastUpdate() const {
    DateTime last;
    for (const Ref<LootProvider>& provider : _lootProviders) last = std::max(last, provider->LastUpdate());
    return last;
}

DateTime AggregateLootProvider::NextUpdate() const {
    DateTime next = DateTime::MaxValue;
    if (_disabled) return next;
    for (const Ref<LootProvider>& provider : _lootProviders) next = std::min(next, provider->NextUpdate());
    return next;
}

DateTime AggregateLootProvider::RefreshUpdateTime() {
    for (const Ref<LootProvider>& provider : _lootProviders) provider->RefreshUpdateTime();
    return NextUpdate();
}

void AggregateLootProvider::Reset(DateTime start) {
    _disabled = false;
    for (const Ref<LootProvider>& provider : _lootProviders) provider->Reset(start);
}

void AggregateLootProvider::AddModifier(DateTime now, const Ref<LootModifier>& modifier) {
    _activeModifiers.push_back(modifier);
    for (const Ref<LootProvider>& provider : _lootProviders) provider->AddModifier(now, modifier);
}

void AggregateLootProvider::RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) {
    const auto at = std::ranges::find(_activeModifiers, modifier);
    if (at == _activeModifiers.end()) return;
    _activeModifiers.erase(at);
    for (const Ref<LootProvider>& provider : _lootProviders) provider->RemoveModifier(now, modifier);
}

std::vector<GeneratedLoot> AggregateLootProvider::Collect(DateTime now) {
    std::vector<GeneratedLoot> all;
    if (_disabled) return all;
    for (const Ref<LootProvider>& provider : _lootProviders) {
        const std::vector<GeneratedLoot> loot = provider->Collect(now);
        all.insert(all.end(), loot.begin(), loot.end());
    }
    return all;
}

std::vector<LootKey> AggregateLootProvider::Loot() const {
    std::vector<LootKey> keys;
    for (const Ref<LootProvider>& provider : _lootProviders)
        for (const LootKey& key : provider->Loot())
            if (!std::ranges::count(keys, key)) keys.push_back(key);
    return keys;
}

std::vector<LootRate> AggregateLootProvider::GetCurrentLootRate() const {
    std::vector<LootRate> rates;
    for (const Ref<LootProvider>& provider : _lootProviders)
        for (const LootRate& rate : provider->GetCurrentLootRate()) rates.push_back(rate);
    return LootRate::Aggregate(rates);
}

std::vector<LootRate> AggregateLootProvider::PreviewLootRate(DateTime time, const Modifiers& toAdd,
                                                             const Modifiers& toRemove) const {
    std::vector<LootRate> rates;
    for (const Ref<LootProvider>& provider : _lootProviders)
        for (const LootRate& rate : provider->PreviewLootRate(time, toAdd, toRemove)) rates.push_back(rate);
    return LootRate::Aggregate(rates);
}

} // namespace Brackwen::Sim::Meta
