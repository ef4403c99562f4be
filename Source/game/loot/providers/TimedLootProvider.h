#pragma once
// The providers that pay in intervals: an amount of a resource, or a roll of a loot table.
//
// If the amount or the interval changes, the part that has accrued is kept as a fraction of the interval, and the rest
// of the interval continues under the new terms.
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
    void AddModifier(DateTime now, const Ref<LootModifier>& modifier) override { Change({now, modifier, true}); }
    void RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) override { Change({now, modifier, false}); }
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

    Ref<Proto> Content() const { return TryResolve(Sim(), _proto).Proto(); } // null if a patch removed it
    TimeSpan IntervalWith(const Proto& proto, const Modifiers& modifiers) const;
    // The modifiers as they will be at `time`.
    Modifiers PreviewModifiers(DateTime time, const Modifiers& toAdd, const Modifiers& toRemove) const;

    virtual FixedPointNumber BaseValue(const Proto& proto) const = 0; // before the Amount modifiers
    // Pays for this number of intervals, each of which is worth `value`.
    virtual void Pay(const Proto& proto, FixedPointNumber value, int64_t intervals,
                     std::vector<GeneratedLoot>& loot) = 0;

    Modifiers _modifiers; // in force now
    TimeSpan _interval;

private:
    FixedPointNumber Value(const Proto& proto) const {
        return LootModifier::Apply(_modifiers, LootModifier::Target::Amount, BaseValue(proto));
    }
    DateTime EndOfInterval() const;
    void Change(const ModifierChange& change);
    void Apply(const ModifierChange& change, const Proto* proto);
    void Accrue(const Proto& proto, DateTime until);
    void PayUntil(const Proto& proto, DateTime time, std::vector<GeneratedLoot>& loot);

    ProtoRef<Proto> _proto;
    DateTime _lastUpdate, _nextUpdate = DateTime::MaxValue;
    bool _disabled = false;
    FixedPointNumber _lastValue, _lastProgress; // accrued in the running interval before its terms changed
    std::vector<ModifierChange> _changes;       // still to come, the earliest first
};

class SingleResourceLootProvider final : public TimedLootProvider {
public:
    SingleResourceLootProvider() = default; // for loading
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

// Has a random source of its own, so that nothing else that happens to the player changes the loot.
class RandomLootProvider final : public TimedLootProvider {
public:
    RandomLootProvider() = default; // for loading
    RandomLootProvider(const Ref<Proto>& proto, int64_t seed);
    static void Describe(DescriptionOf<RandomLootProvider>& type);

    std::vector<LootKey> Loot() const override;
    std::vector<LootRate> GetCurrentLootRate() const override { return {}; }
    std::vector<LootRate> PreviewLootRate(DateTime, const Modifiers&, const Modifiers&) const override { return {}; }

protected:
    // The modifiers apply to this 1, and the result multiplies each rolled amount.
    FixedPointNumber BaseValue(const Proto&) const override { return FixedPointNumber::One; }
    void Pay(const Proto& proto, FixedPointNumber value, int64_t intervals, std::vector<GeneratedLoot>& loot) override;

private:
    Ref<IRandomNumberGenerator> _random;
};

} // namespace Brackwen::Sim::Meta
