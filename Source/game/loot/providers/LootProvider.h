#pragma once
// Provides loot as time passes. The accumulator (LootAccumulator.h) collects it when it is due.
//
//     const Ref<LootProvider> drip = LootProvider::Create(content, *accumulator, now);
//     drip->NextUpdate();                                    // DateTime::MaxValue: never
//     for (const GeneratedLoot& loot : drip->Collect(now)) …
//
//     const auto party = New<LootModifier>(LootModifier::Target::Amount, LootModifier::Op::Multiply, half);
//     drip->AddModifier(now, party);                         // pays half as much again from now on
//     drip->RemoveModifier(later, party);
//
// A change in the middle of an interval only affects the rest of it.
#include "content/IProtoResolver.h"
#include "game/MetaSimObject.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoLootProvider;
}

namespace Brackwen::Sim::Meta {

// The amount of loot that a provider pays in each interval.
struct LootRate {
    LootKey Key;
    FixedPointNumber Amount;
    TimeSpan Interval;

    FixedPointNumber GetAverageLoot(TimeSpan span) const {
        return Amount * FixedPointNumber::Divide(span.ticks, Interval.ticks);
    }
    // Both together: 5 in 2 minutes and 3 in 3 minutes are 21 in 6.
    LootRate Combine(const LootRate& other) const;
    static std::vector<LootRate> Aggregate(const std::vector<LootRate>& rates); // one for each key
};

// Makes providers pay more or less, or more or less often, for as long as they have it. Several providers may share a
// modifier.
class LootModifier final : public Object {
public:
    enum class Target : int32_t { Amount, Rate }; // the rate is the length of an interval: more of it is slower
    enum class Op : int32_t { Add, Multiply };    // a factor of 0.5 adds half

    LootModifier() = default; // for loading
    LootModifier(Target target, Op operation, FixedPointNumber value)
        : _target(target), _type(operation), _value(value) {}
    static void Describe(DescriptionOf<LootModifier>& type);

    // Applies all modifiers to a value. The result is never less than 0.
    static FixedPointNumber Apply(const std::vector<Ref<LootModifier>>& modifiers, Target target,
                                  FixedPointNumber value);

    Target ModifierTarget() const noexcept { return _target; }

private:
    Target _target = Target::Amount;
    Op _type = Op::Add;
    FixedPointNumber _value;
};
void Describe(DescriptionOf<LootModifier::Target>& type);
void Describe(DescriptionOf<LootModifier::Op>& type);

class LootProvider : public MetaSimObject {
public:
    using Modifiers = std::vector<Ref<LootModifier>>;

    static void Describe(DescriptionOf<LootProvider>& type);
    // Creates a provider for everything that the content gives, from `start` on, as a child of `parent`. Draws a seed
    // from the player's simulation if there is a loot table.
    static Ref<LootProvider> Create(const Ref<ProtoLootProvider>& proto, SimObject& parent, DateTime start);

    virtual DateTime LastUpdate() const = 0; // everything until then has been paid
    virtual DateTime NextUpdate() const = 0;
    virtual DateTime RefreshUpdateTime() = 0; // recomputes the interval; returns NextUpdate()
    virtual void Reset(DateTime start) = 0;
    virtual void Disable() = 0; // until it is reset

    // A change later than LastUpdate() takes effect when Collect() reaches its time.
    virtual void AddModifier(DateTime now, const Ref<LootModifier>& modifier) = 0;
    virtual void RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) = 0;

    virtual std::vector<GeneratedLoot> Collect(DateTime now) = 0; // everything that was due by then

    virtual std::vector<LootKey> Loot() const = 0; // all that it can pay
    // Only for loot that doesn't depend on chance.
    virtual std::vector<LootRate> GetCurrentLootRate() const = 0;
    // The rates at `time`, after the changes that are due by then, with these modifiers added and removed.
    virtual std::vector<LootRate> PreviewLootRate(DateTime time, const Modifiers& toAdd,
                                                  const Modifiers& toRemove) const = 0;
};

// Published after each collection from a provider, even if nothing was due.
struct LootProviderCollectedEvent {
    Ref<Meta::LootProvider> LootProvider;
    std::vector<GeneratedLoot> Loot;
};

// Adds the item to loot with the same key, or else at the end.
void MergeLoot(std::vector<GeneratedLoot>& loot, const GeneratedLoot& item);

} // namespace Brackwen::Sim::Meta
