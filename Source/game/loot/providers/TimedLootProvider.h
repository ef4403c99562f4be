#pragma once
// Loot providers that pay at regular intervals: an amount of a resource, or a roll of a loot table.
//
// If modifiers change the amount or the interval, the loot that has accrued so far is kept, and the rest of the current
// interval uses the new values.
#include "game/loot/providers/LootProvider.h"
#include "game/loot/providers/ProtoLootProvider.h"

namespace Brackwen::Sim::Meta {

class TimedLootProvider : public LootProvider {
public:
    static void Describe(DescriptionOf<TimedLootProvider>& type);

    DateTime LastUpdate() const override { return _lastUpdate; }
    DateTime NextUpdate() const override { return _nextUpdate; }
    DateTime RefreshUpdateTime() override;
    void Reset(DateTime start) override;
    void Disable() override;
    void AddModifier(DateTime now, const Ref<LootModifier>& modifier) override { AddChange({now, modifier, true}); }
    void RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) override { AddChange({now, modifier, false}); }
    std::vector<GeneratedLoot> Collect(DateTime now) override;

protected:
    struct ModifierChange {
        DateTime Timestamp;
        Ref<LootModifier> Modifier;
        bool IsActive = false;
        static void Describe(DescriptionOf<ModifierChange>& type);
    };
    using Proto = ProtoLootProvider;

    explicit TimedLootProvider(const Ref<Proto>& proto = {}) : _proto(proto) {}

    Ref<Proto> Content() const { return TryResolve(Sim(), _proto).Proto(); } // null if a patch removed the content
    TimeSpan IntervalWith(const Proto& proto, const Modifiers& modifiers) const;
    // The modifiers that will be active at `time`, after adding `toAdd` and removing `toRemove`.
    Modifiers PreviewModifiers(DateTime time, const Modifiers& toAdd, const Modifiers& toRemove) const;

    virtual FixedPointNumber BaseValue(const Proto& proto) const = 0; // the value before Amount modifiers
    // Adds the loot for this number of intervals to `loot`. Each interval is worth `value`.
    virtual void Pay(const Proto& proto, FixedPointNumber value, int64_t intervals,
                     std::vector<GeneratedLoot>& loot) = 0;

    Modifiers _modifiers; // currently active
    TimeSpan _interval;

private:
    FixedPointNumber Value(const Proto& proto) const {
        return LootModifier::Apply(_modifiers, LootModifier::Target::Amount, BaseValue(proto));
    }
    DateTime EndOfInterval() const;
    void AddChange(const ModifierChange& change);
    void Apply(const ModifierChange& change, const Proto* proto);
    void Accrue(const Proto& proto, DateTime until);
    void PayUntil(const Proto& proto, DateTime time, std::vector<GeneratedLoot>& loot);

    ProtoRef<Proto> _proto;
    DateTime _lastUpdate, _nextUpdate = DateTime::MaxValue;
    bool _disabled = false;
    FixedPointNumber _lastValue, _lastProgress; // accrued in the current interval before the modifiers changed
    std::vector<ModifierChange> _changes;       // future changes, earliest first
};

class SingleResourceLootProvider final : public TimedLootProvider {
public:
    SingleResourceLootProvider() = default; // for deserialization
    explicit SingleResourceLootProvider(const Ref<Proto>& proto) : TimedLootProvider(proto) {}
    static void Describe(DescriptionOf<SingleResourceLootProvider>& type);

    std::vector<LootKey> Loot() const override;
    std::vector<LootRate> GetCurrentLootRate() const override { return RateWith(_modifiers); }
    std::vector<LootRate> PreviewLootRate(DateTime time, const Modifiers& toAdd,
                                          const Modifiers& toRemove) const override {
        return RateWith(PreviewModifiers(time, toAdd, toRemove));
    }

protected:
    FixedPointNumber BaseValue(const Proto& proto) const override { return proto.Amount; }
    void Pay(const Proto& proto, FixedPointNumber value, int64_t intervals, std::vector<GeneratedLoot>& loot) override;

private:
    std::vector<LootRate> RateWith(const Modifiers& modifiers) const;
};

// Uses its own random number generator, so that nothing else in the game affects the loot.
class RandomLootProvider final : public TimedLootProvider {
public:
    RandomLootProvider() = default; // for deserialization
    RandomLootProvider(const Ref<Proto>& proto, int64_t seed);
    static void Describe(DescriptionOf<RandomLootProvider>& type);

    std::vector<LootKey> Loot() const override;
    std::vector<LootRate> GetCurrentLootRate() const override { return {}; }
    std::vector<LootRate> PreviewLootRate(DateTime, const Modifiers&, const Modifiers&) const override { return {}; }

protected:
    // Modifiers are applied to this base value of 1. Each rolled amount is multiplied by the result.
    FixedPointNumber BaseValue(const Proto&) const override { return FixedPointNumber::One; }
    void Pay(const Proto& proto, FixedPointNumber value, int64_t intervals, std::vector<GeneratedLoot>& loot) override;

private:
    Ref<IRandomNumberGenerator> _random;
};

} // namespace Brackwen::Sim::Meta
