#pragma once
// An amount that can be spent and credited. Its bounds are modified values.
//
//     Ref<IPoolStat> health = New<IPoolStat>(0, 100, 50, cOps);                 // minimum, maximum, amount
//     health->Spend(20);                                                        // 30
//     health->AddToAccumulator(0, FixedPointNumber(10), token, EAdjustAccumulators::Max, true);   // 40 of 110
//     token->Invoke();                                                          // 40 of 100
//
// When a bound changes, the amount is clamped to the bounds, with exceptions for AddToAccumulator and
// SetAccumulatorOps. If the amount changes together with a bound, this is reported as one change. The initial amount
// isn't clamped until something changes.
#include "core/stats/ModifiedValue.h"
#include "core/utilities/ISpendable.h"

#include <optional>

namespace Qz::Core::Math {

// The bounds to which a modifier applies.
enum class EAdjustAccumulators : int32_t { None, Max, Min, MinAndMax };
void Describe(DescriptionOf<EAdjustAccumulators>& type);

template<class Modified>
class PoolStat : public Object,
                 public IValueAccessorClamped<typename Modified::Number>,
                 public ISpendable,
                 public ICreditable {
public:
    using Number = typename Modified::Number;

    PoolStat() = default;
    PoolStat(Number min, Number max, Number amount, std::span<const EAccumulatorOp> ops);

    Number Min() const override { return _min->Current(); }
    Number Max() const override { return _max->Current(); }
    Number Current() const override { return _current; }
    void SetCurrent(Number amount) { SetClamped(amount); }

    // Adds a modifier to the bounds. If `grantDifference` is false, the amount is clamped to the new bounds. If it is
    // true, the amount increases by as much as the maximum. If the maximum doesn't increase, the amount stays the same,
    // even if it is outside the bounds.
    void AddToAccumulator(int32_t index, FixedPointNumber amount, const Ref<WeakToken>& removalToken,
                          EAdjustAccumulators which, std::optional<bool> grantDifference = {});
    void SetAccumulatorOps(std::span<const EAccumulatorOp> ops); // drops all modifiers, but keeps the amount
    bool GrantRangeChangeQuantitiesDefault = false;              // the default for `grantDifference`

    std::string GetName() const override { return {}; }
    int32_t GetProtoId() const override { return -1; }
    int32_t GetAmount() const override { return static_cast<int32_t>(_current); }
    bool CanSpend(int32_t amount) const override { return _current >= amount; }
    void Spend(int32_t amount) override { SetClamped(_current - Wide(amount)); }
    void Credit(int32_t amount) override { SetClamped(_current + Wide(amount)); }

protected:
    virtual void DoChanged() {}
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    // Wide enough for the sum or the difference of any two amounts.
    using Wide = std::conditional_t<std::same_as<Number, int32_t>, int64_t, Number>;

    void SetClamped(Wide amount);
    template<class Change, class AdjustAmount>
    void ChangeBounds(const Change& change, const AdjustAmount& adjustAmount);
    void OnBoundChanged(const Ref<Modified>&);
    void PostDeserialize(); // subscribes to changes of the bounds

    Number _current{};
    Ref<Modified> _min;
    Ref<Modified> _max;
    bool _suppressClampOnChange = false;
};

class FPoolStat : public Reporting<FPoolStat, PoolStat<FModified>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<FPoolStat>& type);
};

class IPoolStat : public Reporting<IPoolStat, PoolStat<IModified>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<IPoolStat>& type);
};

} // namespace Qz::Core::Math
