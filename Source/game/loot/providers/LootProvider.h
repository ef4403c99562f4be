#pragma once
// Provides loot over time. The accumulator (LootAccumulator.h) collects the loot when it is due.
//
//     const Ref<LootProvider> drip = LootProvider::Create(content, *accumulator, now);
//     drip->NextUpdate();                                    // DateTime::MaxValue if never
//     for (const GeneratedLoot& loot : drip->Collect(now)) …
//
//     const auto party = New<LootModifier>(LootModifier::Target::Amount, LootModifier::Op::Multiply, half);
//     drip->AddModifier(now, party);                         // pays 50% more from now on
//     drip->RemoveModifier(later, party);
//
// Changing the modifiers in the middle of an interval doesn't affect the loot that has accrued so far.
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
    // Adds two rates: 5 per 2 minutes plus 3 per 3 minutes is 21 per 6 minutes.
    LootRate Combine(const LootRate& other) const;
    static std::vector<LootRate> Aggregate(const std::vector<LootRate>& rates); // returns one combined rate per key
};

// Changes how much or how often loot providers pay, until the modifier is removed. Several providers can share a
// modifier.
class LootModifier final : public Object {
public:
    enum class Target : int32_t { Amount, Rate }; // Rate scales the interval, so a higher Rate pays less often
    enum class Op : int32_t { Add, Multiply };    // a Multiply of 0.5 turns 100 into 150

    LootModifier() = default; // for deserialization
    LootModifier(Target target, Op operation, FixedPointNumber value)
        : _target(target), _type(operation), _value(value) {}
    static void Describe(DescriptionOf<LootModifier>& type);

    // Applies the modifiers for `target` to `value`. The result is never negative.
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
    // Creates the provider for `proto` as a child of `parent`. Its first interval begins at `start`. A provider with a
    // loot table takes its random seed from the player's simulation.
    static Ref<LootProvider> Create(const Ref<ProtoLootProvider>& proto, SimObject& parent, DateTime start);

    virtual DateTime LastUpdate() const = 0; // all loot up to this time is accounted for
    virtual DateTime NextUpdate() const = 0;
    virtual DateTime RefreshUpdateTime() = 0; // recomputes the interval; returns NextUpdate()
    virtual void Reset(DateTime start) = 0;
    virtual void Disable() = 0; // stops the provider until Reset() is called

    // If `now` is later than LastUpdate(), the change takes effect when Collect() reaches that time.
    virtual void AddModifier(DateTime now, const Ref<LootModifier>& modifier) = 0;
    virtual void RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) = 0;

    virtual std::vector<GeneratedLoot> Collect(DateTime now) = 0; // returns all loot that is due by `now`

    virtual std::vector<LootKey> Loot() const = 0; // every kind of loot that the provider can pay
    // The current rates, excluding random loot.
    virtual std::vector<LootRate> GetCurrentLootRate() const = 0;
    // Previews the rates at `time`, including scheduled modifier changes, after adding `toAdd` and removing `toRemove`.
    virtual std::vector<LootRate> PreviewLootRate(DateTime time, const Modifiers& toAdd,
                                                  const Modifiers& toRemove) const = 0;
};

// Published after each collection from a provider, even if nothing was due.
struct LootProviderCollectedEvent {
    Ref<Meta::LootProvider> LootProvider;
    std::vector<GeneratedLoot> Loot;
};

// Merges the item into existing loot with the same key, or else appends it.
void MergeLoot(std::vector<GeneratedLoot>& loot, const GeneratedLoot& item);

} // namespace Brackwen::Sim::Meta
