#pragma once
// A base value with modifiers that can be added and removed.
//
//     static constexpr EAccumulatorOp cOps[] = {EAccumulatorOp::Add, EAccumulatorOp::Multiply};
//     Ref<FModified> amount = New<FModified>(FixedPointNumber(10), cOps);
//     Ref<AccumulatedQuantity> gift = amount->AddToAccumulator(0, FixedPointNumber(2));
//     amount->AddToAccumulator(1, FixedPointNumber::OneHalf, removalToken);
//     amount->Current();                                            // (10 + 2) * (1 + 0.5) = 18
//     gift->Remove();                                               // 15
//
// Each operation has its own accumulator, which adds up the operation's modifiers. The accumulators are applied to the
// base value one after another. If the value is an int32_t, the result is rounded down at the end. Every change of the
// base value or of a modifier is reported, even if the current value stays the same.
#include "core/stats/AccumulatedValue.h"

#include <span>
#include <utility>

namespace Qz::Core::Math {

enum class EAccumulatorOp : int32_t { None, Add, Multiply };
void Describe(DescriptionOf<EAccumulatorOp>& type);

class ModifierAccumulator : public Object {
public:
    explicit ModifierAccumulator(EAccumulatorOp operation = EAccumulatorOp::None) : Operation(operation) {}
    static void Describe(DescriptionOf<ModifierAccumulator>& type);

    FixedPointNumber Apply(FixedPointNumber input) const;

    Ref<FAccumulated> Accumulation = New<FAccumulated>();
    EAccumulatorOp Operation;
};

template<class T> class ModifiedValue : public Object {
public:
    using Number = T;

    ModifiedValue() = default;
    ModifiedValue(T baseValue, std::span<const EAccumulatorOp> ops);

    T Base() const { return _baseValue; }
    void SetBase(T value);
    T Current() const {
        Evaluate();
        return _cachedCurrent;
    }
    void Evaluate() const; // updates the cached value

    // Adds a modifier. Call Remove() on the returned quantity to remove it. The quantity's Parent() is the accumulated
    // value that contains it.
    Ref<AccumulatedQuantityOf<FixedPointNumber>> AddToAccumulator(int32_t index, FixedPointNumber amount,
                                                                  const Ref<WeakToken>& removalToken = {});
    void SetAccumulatorOps(std::span<const EAccumulatorOp> ops); // drops all modifiers
    std::vector<std::pair<EAccumulatorOp, FixedPointNumber>> Modifiers() const;

    // Compares the current value with a number of type T. Throws InvalidCastException for all other types.
    int32_t CompareTo(const ValueView& other) const;

protected:
    virtual void DoChanged() { _dirty = true; }
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    void PostDeserialize(); // subscribes to changes of the accumulators

    std::vector<Ref<ModifierAccumulator>> _accumulators;
    mutable bool _dirty = false;
    mutable T _cachedCurrent{};
    T _baseValue{};
};

class FModified : public Reporting<FModified, ModifiedValue<FixedPointNumber>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<FModified>& type);
};

class IModified : public Reporting<IModified, ModifiedValue<int32_t>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<IModified>& type);
};

} // namespace Qz::Core::Math
