#include "game/loot/providers/TimedLootProvider.h"

#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::Meta {

void TimedLootProvider::ModifierChange::Describe(DescriptionOf<ModifierChange>& type) {
    using Self = ModifierChange;
    type.Inside<TimedLootProvider>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Timestamp, Modifier, IsActive)
}

void TimedLootProvider::Describe(DescriptionOf<TimedLootProvider>& type) {
    using Self = TimedLootProvider;
    type.Base<LootProvider>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _lastUpdate, _nextUpdate, _disabled, _interval, _lastValue, _lastProgress,
            _modifiers, _changes)
}

DateTime TimedLootProvider::RefreshUpdateTime() {
    const Ref<Proto> proto = Content();
    if (!proto) return _nextUpdate = DateTime::MaxValue;
    const TimeSpan interval = IntervalWith(*proto, _modifiers);
    if (interval == std::exchange(_interval, interval) && _nextUpdate != DateTime::MaxValue) return _nextUpdate;
    return _nextUpdate = EndOfInterval();
}

void TimedLootProvider::Reset(DateTime start) {
    if (const Ref<Proto> proto = Content()) _interval = IntervalWith(*proto, _modifiers);
    _disabled = false;
    _lastValue = _lastProgress = {};
    _lastUpdate = start;
    _nextUpdate = EndOfInterval();
}

void TimedLootProvider::Disable() {
    _disabled = true;
    _lastValue = _lastProgress = {};
    _nextUpdate = DateTime::MaxValue;
}

// Returns the interval with these modifiers applied. Modifiers can't reduce it to less than a second, unless the
// interval in the content is already shorter.
TimeSpan TimedLootProvider::IntervalWith(const Proto& proto, const Modifiers& modifiers) const {
    const int64_t contentInterval = proto.Interval.ticks;
    const auto factor = LootModifier::Apply(modifiers, LootModifier::Target::Rate, FixedPointNumber::One);
    return TimeSpan{
        std::max(factor.MultiplyToLong(contentInterval), std::min(contentInterval, TimeSpan::cTicksPerSecond))};
}

DateTime TimedLootProvider::EndOfInterval() const {
    const TimeSpan rest{(FixedPointNumber::One - _lastProgress).MultiplyToLong(_interval.ticks)};
    return _disabled || rest > DateTime::MaxValue - _lastUpdate ? DateTime::MaxValue : _lastUpdate + rest;
}

void TimedLootProvider::AddChange(const ModifierChange& change) {
    if (change.Timestamp <= _lastUpdate) return Apply(change, Content().Get());
    const auto changesAtThatTime = std::ranges::equal_range(_changes, change.Timestamp, {}, &ModifierChange::Timestamp);
    const auto existing = std::ranges::find(changesAtThatTime, change.Modifier, &ModifierChange::Modifier);
    if (existing == changesAtThatTime.end())
        _changes.insert(changesAtThatTime.end(), change);
    else
        existing->IsActive = change.IsActive;
}

static void AddOrRemove(LootProvider::Modifiers& modifiers, const Ref<LootModifier>& modifier, bool isActive) {
    if (isActive) return modifiers.push_back(modifier);
    if (const auto at = std::ranges::find(modifiers, modifier); at != modifiers.end()) modifiers.erase(at);
}

void TimedLootProvider::Apply(const ModifierChange& change, const Proto* proto) {
    AddOrRemove(_modifiers, change.Modifier, change.IsActive);
    if (change.Modifier->ModifierTarget() != LootModifier::Target::Rate || !proto) return;
    _interval = IntervalWith(*proto, _modifiers);
    _nextUpdate = EndOfInterval();
}

LootProvider::Modifiers TimedLootProvider::PreviewModifiers(DateTime time, const Modifiers& toAdd,
                                                            const Modifiers& toRemove) const {
    Modifiers modifiers = _modifiers;
    const auto preview = [&](const Ref<LootModifier>& modifier, bool isActive) {
        if (!isActive || !std::ranges::count(modifiers, modifier)) AddOrRemove(modifiers, modifier, isActive);
    };
    for (const ModifierChange& change : _changes)
        if (change.Timestamp <= time) preview(change.Modifier, change.IsActive);
    for (const Ref<LootModifier>& modifier : toAdd) preview(modifier, true);
    for (const Ref<LootModifier>& modifier : toRemove) preview(modifier, false);
    return modifiers;
}

std::vector<GeneratedLoot> TimedLootProvider::Collect(DateTime now) {
    std::vector<GeneratedLoot> loot;
    const Ref<Proto> proto = Content();
    if (!proto) _nextUpdate = DateTime::MaxValue;
    if (!proto || now <= _lastUpdate) return loot;

    const auto later = std::ranges::upper_bound(_changes, now, {}, &ModifierChange::Timestamp);
    for (auto change = _changes.begin(); change != later; ++change) {
        PayUntil(*proto, change->Timestamp, loot);
        Accrue(*proto, change->Timestamp);
        Apply(*change, proto.Get());
    }
    _changes.erase(_changes.begin(), later);
    PayUntil(*proto, now, loot);
    PublishGlobal(EventDispatcher(), LootProviderCollectedEvent{RefTo(this), loot});
    return loot;
}

// Records the loot that has accrued in the current interval up to `until`. Called before the modifiers change.
void TimedLootProvider::Accrue(const Proto& proto, DateTime until) {
    if (_disabled || until <= _lastUpdate) return;
    const auto progress = FixedPointNumber::Divide((until - _lastUpdate).ticks, _interval.ticks);
    _lastProgress += progress;
    _lastValue += progress * Value(proto);
    _lastUpdate = until;
}

void TimedLootProvider::PayUntil(const Proto& proto, DateTime time, std::vector<GeneratedLoot>& loot) {
    if (_disabled || time < _nextUpdate) return;
    if (_lastProgress != 0) {
        Pay(proto, _lastValue + (FixedPointNumber::One - _lastProgress) * Value(proto), 1, loot);
        _lastUpdate = _nextUpdate;
        _lastValue = _lastProgress = {};
    }
    const int64_t intervals = (time - _lastUpdate).ticks / _interval.ticks;
    if (intervals > 0) Pay(proto, Value(proto), intervals, loot);
    _lastUpdate += TimeSpan{intervals * _interval.ticks};
    _nextUpdate = EndOfInterval();
}

void SingleResourceLootProvider::Describe(DescriptionOf<SingleResourceLootProvider>& type) {
    type.Base<TimedLootProvider>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

static LootKey KeyOf(const ProtoLootProvider& proto) {
    return {LootType::Resource, proto.Resource.Cast<ProtoIdentifiable>()};
}

std::vector<LootKey> SingleResourceLootProvider::Loot() const {
    const Ref<Proto> proto = Content();
    return proto ? std::vector{KeyOf(*proto)} : std::vector<LootKey>();
}

void SingleResourceLootProvider::Pay(const Proto& proto, FixedPointNumber value, int64_t intervals,
                                     std::vector<GeneratedLoot>& loot) {
    const LootKey key = KeyOf(proto);
    const FixedPointNumber amount = proto.GetAmount(MetaSim(), key, value);
    if (amount <= 0) return;
    // Limits the total to the range of an int32_t, no matter how long the player was away.
    const int64_t max = std::max<int64_t>(1, FixedPointNumber::DivideToLong(FixedPointNumber(INT32_MAX), amount));
    MergeLoot(loot, {.Type = key.Type, .Proto = key.Proto, .Amount = amount * std::min(intervals, max)});
}

std::vector<LootRate> SingleResourceLootProvider::RateWith(const Modifiers& modifiers) const {
    const Ref<Proto> proto = Content();
    if (!proto) return {};
    const LootKey key = KeyOf(*proto);
    const auto value = LootModifier::Apply(modifiers, LootModifier::Target::Amount, proto->Amount);
    const FixedPointNumber amount = proto->GetAmount(MetaSim(), key, value);
    if (amount == 0) return {};
    return {{key, amount, IntervalWith(*proto, modifiers)}};
}

void RandomLootProvider::Describe(DescriptionOf<RandomLootProvider>& type) {
    using Self = RandomLootProvider;
    type.Base<TimedLootProvider>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _random)
}

RandomLootProvider::RandomLootProvider(const Ref<Proto>& proto, int64_t seed)
    : TimedLootProvider(proto), _random(New<LCGRandomAdapter>(New<LCGRandom>(seed))) {}

std::vector<LootKey> RandomLootProvider::Loot() const {
    std::vector<LootKey> keys;
    const Ref<Proto> proto = Content();
    if (!proto) return keys;
    for (const auto& entry : proto->LootTable->Preview(New<LootAccumulationContext>(MetaSim(), _random))) {
        const LootKey key = GeneratedLoot{.Type = entry->LootType, .Proto = entry->LootKey}.Key();
        if (!std::ranges::count(keys, key)) keys.push_back(key);
    }
    return keys;
}

void RandomLootProvider::Pay(const Proto& proto, FixedPointNumber value, int64_t intervals,
                             std::vector<GeneratedLoot>& loot) {
    const auto context = New<LootAccumulationContext>(MetaSim(), _random);
    for (; intervals > 0; --intervals)
        for (GeneratedLoot& item : RollLoot(*proto.LootTable.Proto(), context)) {
            if (item.HasAmount()) item.Amount = proto.GetAmount(MetaSim(), item.Key(), value * item.Amount);
            MergeLoot(loot, item);
        }
}

} // namespace Brackwen::Sim::Meta
