#include "game/loot/providers/LootProvider.h"

#include "game/MetaSimulation.h"
#include "game/loot/providers/AggregateLootProvider.h"
#include "game/loot/providers/TimedLootProvider.h"

#include <numeric>

namespace Brackwen::Sim::Meta {

LootRate LootRate::Combine(const LootRate& other) const {
    const int64_t common = std::gcd(Interval.ticks, other.Interval.ticks);
    const int64_t times = other.Interval.ticks / common, otherTimes = Interval.ticks / common;
    // Modifiers can produce intervals whose common multiple spans many years. In that case, an average is good enough.
    if (std::max(times, otherTimes) > 100'000) return {Key, Amount + other.GetAverageLoot(Interval), Interval};
    return {Key, Amount * times + other.Amount * otherTimes, TimeSpan{Interval.ticks * times}};
}

std::vector<LootRate> LootRate::Aggregate(const std::vector<LootRate>& rates) {
    std::vector<LootRate> sums;
    for (const LootRate& rate : rates) {
        const auto sum = std::ranges::find(sums, rate.Key, &LootRate::Key);
        if (sum == sums.end())
            sums.push_back(rate);
        else
            *sum = sum->Combine(rate);
    }
    return sums;
}

void LootModifier::Describe(DescriptionOf<LootModifier>& type) {
    using Self = LootModifier;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _target, _type, _value)
}

void Describe(DescriptionOf<LootModifier::Target>& type) {
    type.Inside<LootModifier>();
    type.Enumerator("Amount", LootModifier::Target::Amount).Enumerator("Rate", LootModifier::Target::Rate);
}
void Describe(DescriptionOf<LootModifier::Op>& type) {
    type.Inside<LootModifier>();
    type.Enumerator("Add", LootModifier::Op::Add).Enumerator("Multiply", LootModifier::Op::Multiply);
}

FixedPointNumber LootModifier::Apply(const std::vector<Ref<LootModifier>>& modifiers, Target target,
                                     FixedPointNumber value) {
    FixedPointNumber factor = FixedPointNumber::One;
    for (const Ref<LootModifier>& modifier : modifiers)
        if (modifier->_target == target) (modifier->_type == Op::Add ? value : factor) += modifier->_value;
    return FixedPointNumber::Max(value * factor, {});
}

void LootProvider::Describe(DescriptionOf<LootProvider>& type) {
    type.Base<SimObject>().Mark(Serialization::SerializedType());
}

Ref<LootProvider> LootProvider::Create(const Ref<ProtoLootProvider>& proto, SimObject& parent, DateTime start) {
    std::vector<Ref<LootProvider>> providers;
    if (proto->Resource) providers.push_back(New<SingleResourceLootProvider>(proto));
    if (proto->LootTable) providers.push_back(New<RandomLootProvider>(proto, parent.Sim()->Random()->Long()));
    if (providers.size() == 1) {
        parent.AddChild(providers[0]);
        providers[0]->Reset(start);
        return providers[0];
    }
    const auto all = parent.AddChild(New<AggregateLootProvider>());
    for (const Ref<LootProvider>& provider : providers) all->Add(start, all->AddChild(provider));
    return all;
}

void MergeLoot(std::vector<GeneratedLoot>& loot, const GeneratedLoot& item) {
    const auto mergeInto = [&](GeneratedLoot& existing) { return existing.Aggregate(item); };
    if (std::ranges::none_of(loot, mergeInto)) loot.push_back(item);
}

} // namespace Brackwen::Sim::Meta
