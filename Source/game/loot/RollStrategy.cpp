#include "game/loot/RollStrategy.h"

#include "runtime/numbers/Checked.h"
#include "runtime/types/Describe.h"

#include <algorithm>

namespace Brackwen::Sim::RandomTables {

QZ_ENUMERATION(RollStrategies, Undefined, SelectAll, RangedRollPerEntry, RangedSingleRoll, Weighted)

namespace {

constexpr int32_t cNone = -1;

class SelectAllRoll final : public Object, public IRollStrategy {
public:
    explicit SelectAllRoll(RollPlan plan) : _plan(std::move(plan)) {
        if (_plan.numRolls < 0) throw ArgumentOutOfRangeException("numRolls");
    }

    int32_t SelectNext() override {
        if (_next == _plan.entries.size()) {
            _next = 0;
            --_plan.numRolls;
        }
        if (_plan.numRolls <= 0 || _plan.entries.empty()) return cNone;
        return _plan.entries[_next++].index;
    }

private:
    RollPlan _plan;
    size_t _next = 0;
};

class WeightedRoll final : public Object, public IRollStrategy {
public:
    WeightedRoll(const RollPlan& plan, Ref<IRandomNumberGenerator> random)
        : _rollsLeft(plan.numRolls), _isUnique(plan.selectsUniqueEntries), _random(std::move(random)) {
        int32_t total = 0;
        for (const RollPlan::Entry& entry : plan.entries) {
            total = CheckedAdd(total, entry.weight);
            _selectable.push_back({entry.index, total});
        }
    }

    int32_t SelectNext() override {
        if (_rollsLeft <= 0 || _selectable.empty()) return cNone;
        --_rollsLeft;
        const int32_t drawn = _random->Range(0, _selectable.back().weightBoundary - 1);
        const auto selected = std::ranges::upper_bound(_selectable, drawn, {}, &Selectable::weightBoundary);
        const int32_t index = selected->tableIndex;
        if (_isUnique) Remove(selected);
        return index;
    }

private:
    struct Selectable {
        int32_t tableIndex;
        int32_t weightBoundary; // the sum of the weights up to and including this entry
    };

    void Remove(std::vector<Selectable>::iterator selected) {
        const int32_t before = selected == _selectable.begin() ? 0 : (selected - 1)->weightBoundary;
        const int32_t weight = selected->weightBoundary - before;
        for (auto later = _selectable.erase(selected); later != _selectable.end(); ++later)
            later->weightBoundary -= weight;
    }

    std::vector<Selectable> _selectable;
    int32_t _rollsLeft;
    bool _isUnique;
    Ref<IRandomNumberGenerator> _random;
};

// Each pass iterates over all entries, in reverse order if no entry may be selected twice.
class RangedRoll final : public Object, public IRollStrategy {
public:
    RangedRoll(RollPlan plan, Ref<IRandomNumberGenerator> random)
        : _plan(std::move(plan)), _random(std::move(random)) {}

    int32_t SelectNext() override {
        const bool isDrawnOnce = _plan.strategy == RollStrategies::RangedSingleRoll;
        std::vector<RollPlan::Entry>& entries = _plan.entries;
        for (;;) {
            if (_leftInPass == 0) {
                if (_plan.numRolls <= 0 || entries.empty()) return cNone;
                --_plan.numRolls;
                _leftInPass = entries.size();
                if (isDrawnOnce) _drawn = Draw();
            }
            if (!isDrawnOnce) _drawn = Draw();
            const size_t position = _plan.selectsUniqueEntries ? _leftInPass - 1 : entries.size() - _leftInPass;
            --_leftInPass;
            const RollPlan::Entry entry = entries[position];
            if (_drawn < entry.minRange || _drawn >= entry.maxRange) continue;
            if (_plan.selectsUniqueEntries) {
                entries[position] = entries.back();
                entries.pop_back();
            }
            return entry.index;
        }
    }

private:
    FixedPointNumber Draw() { return _random->Range(FixedPointNumber::Zero, _plan.upperRangeBound); }

    RollPlan _plan;
    Ref<IRandomNumberGenerator> _random;
    size_t _leftInPass = 0;
    FixedPointNumber _drawn;
};

} // namespace

void DefaultRollStrategyFactory::Describe(DescriptionOf<DefaultRollStrategyFactory>& type) {
    type.Implements<IRollStrategyFactory>();
    type.Constructor<>();
}

const Ref<IRollStrategyFactory>& DefaultRollStrategyFactory::Singleton() {
    static const Ref<IRollStrategyFactory> sSingleton = New<DefaultRollStrategyFactory>();
    return sSingleton;
}

Ref<IRollStrategy> DefaultRollStrategyFactory::Create(RollPlan plan, const Ref<IRandomNumberGenerator>& random) const {
    if (plan.strategy == RollStrategies::Weighted) return New<WeightedRoll>(plan, random);
    if (IsRanged(plan.strategy)) return New<RangedRoll>(std::move(plan), random);
    return New<SelectAllRoll>(std::move(plan));
}

} // namespace Brackwen::Sim::RandomTables
