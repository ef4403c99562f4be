#pragma once
// A modified value that is clamped to a minimum and a maximum. Only changes of the clamped value are reported.
//
//     Ref<IModifiedStat> stat = New<IModifiedStat>(0, 10, 12, cOps);            // minimum, maximum, base value
//     stat->Current(), stat->RawValue()->Current();                             // 10, 12
//     stat->AddToAccumulator(0, FixedPointNumber(3), removalToken);             // 10, 15; not reported
//
// New bounds take effect immediately, but aren't reported until the modified value changes. If the minimum is greater
// than the maximum, modified values up to the minimum are clamped to the minimum, and larger ones to the maximum.
#include "core/stats/ModifiedValue.h"

namespace Qz::Core::Math {

// Classes that override Current() must call RememberCurrent() at the end of their constructors.
template<class Modified> class ModifiedStat : public Object, public IValueAccessorClamped<typename Modified::Number> {
public:
    using Number = typename Modified::Number;

    ModifiedStat() = default;
    ModifiedStat(Number min, Number max, Number baseValue, std::span<const EAccumulatorOp> ops);

    Number Min() const override { return _min; }
    Number Max() const override { return _max; }
    Number Current() const override;
    void SetMin(Number min) { _min = min; }
    void SetMax(Number max) { _max = max; }

    const Ref<Modified>& RawValue() const { return _value; }
    auto AddToAccumulator(int32_t index, FixedPointNumber amount, const Ref<WeakToken>& removalToken = {}) {
        return _value->AddToAccumulator(index, amount, removalToken);
    }
    void SetAccumulatorOps(std::span<const EAccumulatorOp> ops) { _value->SetAccumulatorOps(ops); }

protected:
    void RememberCurrent() { _cachedCurrent = Current(); }
    virtual void DoChanged() {}
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    void OnValueChanged(const Ref<Modified>&);
    void PostDeserialize() { _value->AddOnChangeCallback({this, &ModifiedStat::OnValueChanged}); }

    Ref<Modified> _value;
    Number _min{};
    Number _max{};
    Number _cachedCurrent{}; // the value reported last
};

class FModifiedStat : public Reporting<FModifiedStat, ModifiedStat<FModified>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<FModifiedStat>& type);
};

class IModifiedStat : public Reporting<IModifiedStat, ModifiedStat<IModified>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<IModifiedStat>& type);
};

} // namespace Qz::Core::Math
