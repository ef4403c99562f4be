#include "serialization/versions/Layouts.h"

#include "core/containers/IdMap.h"
#include "core/helpers/Either.h"
#include "core/localization/LocalizedString.h"
#include "core/random/LCGRandom.h"
#include "core/stats/AccumulatedValue.h"
#include "core/stats/ClampedValue.h"
#include "core/stats/ModifiedStat.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "core/utilities/QzBindable.h"
#include "core/weak/WeakReference.h"

namespace Qz::Serialization {

using namespace Core;
using namespace Core::Collections;
using namespace Core::Math;

namespace {

using Names = std::string_view[];

constexpr Names cModifiedValue = {"_accumulators", "_cachedCurrent", "_baseValue"};
constexpr Names cModifierAccumulator = {"Accumulation", "Operation"};
constexpr Names cModifiedStat = {"_value", "Min", "Max", "_cachedCurrent"};
constexpr Names cPoolStat = {"_current", "_min", "_max", "GrantRangeChangeQuantitiesDefault"};
constexpr Names cClampedValue = {"_min", "_max", "_current"};
constexpr Names cAccumulatedValue = {"_accumulatedValues", "_cachedValue"};
constexpr Names cAccumulatedQuantity = {"Amount", "_parent"};
constexpr Names cPrioritizedValue = {"_prioritizedValues", "_dirty", "_cachedValue"};
constexpr Names cPrioritizedQuantity = {"Amount"};
constexpr Names cRandom = {"_offset", "_scalar", "_currentSeed"};
constexpr Names cLocalizedString = {"_id"};
constexpr Names cBindable = {"_value"};
constexpr Names cWeakReference = {"_target"};
constexpr Names cEither = {"_isLeft", "_left", "_right"};
constexpr Names cIdMap = {"SerializationMomento"};
constexpr Names cMomento = {"NextFree", "FreeList", "Entries"};
constexpr Names cEntryInfo = {"Index", "Version", "Value"};
constexpr Names cHoleInfo = {"NextFree", "Version"};
constexpr Names cTuple = {"Item1", "Item2", "Item3", "Item4", "Item5", "Item6", "Item7", "Rest"};

using A = Param<0>;
using B = Param<1>;

template<class... Items> TypeLayout Tuple() {
    return {&TypeOf<std::tuple<Items...>>(), std::span(cTuple).first(sizeof...(Items))};
}

} // namespace

std::span<const TypeLayout> Layouts() {
    constexpr std::string_view cEvaluate = "Evaluate", cPostDeserialize = "PostDeserialize";
    static const TypeLayout cLayouts[] = {
        {&TypeOf<FModified>(), cModifiedValue, cEvaluate, cPostDeserialize},
        {&TypeOf<IModified>(), cModifiedValue, cEvaluate, cPostDeserialize},
        {&TypeOf<ModifierAccumulator>(), cModifierAccumulator},
        {&TypeOf<FModifiedStat>(), cModifiedStat, {}, cPostDeserialize},
        {&TypeOf<IModifiedStat>(), cModifiedStat, {}, cPostDeserialize},
        {&TypeOf<FPoolStat>(), cPoolStat, {}, cPostDeserialize},
        {&TypeOf<IPoolStat>(), cPoolStat, {}, cPostDeserialize},
        {&TypeOf<FClamped>(), cClampedValue},
        {&TypeOf<IClamped>(), cClampedValue},
        {&TypeOf<AccumulatedValueBase>(), std::span(cAccumulatedValue).first(1)},
        {&TypeOf<FAccumulated>(), cAccumulatedValue, cEvaluate},
        {&TypeOf<IAccumulated>(), cAccumulatedValue, cEvaluate},
        {&TypeOf<AccumulatedQuantity>(), std::span(cAccumulatedQuantity).last(1)},
        {&TypeOf<AccumulatedQuantityOf<A>>(), cAccumulatedQuantity},
        {&TypeOf<FPrioritizedValue>(), cPrioritizedValue},
        {&TypeOf<IPrioritizedValue>(), cPrioritizedValue},
        {&TypeOf<PrioritizedQuantity>(), {}},
        {&TypeOf<PrioritizedQuantityOf<A>>(), cPrioritizedQuantity},
        {&TypeOf<LCGRandom>(), cRandom, {}, {}, {.createBlank = [](const Type&) { return Value(New<LCGRandom>(0)); }}},
        {&TypeOf<LocalizedString>(), cLocalizedString, {}, {}, {.create = [](const Type&) -> Ref<Object> {
             return LocalizedString::CreateUninitialized();
         }}},
        {&TypeOf<QzBindable<A>>(), cBindable},
        {&TypeOf<WeakReference<A>>(), cWeakReference},
        {&TypeOf<Either<A, B>>(), cEither},
        {&TypeOf<IdMap<A, B>>(), cIdMap},
        {&TypeOf<SerializationMomento<A>>(), cMomento},
        {&TypeOf<SerializationEntryInfo<A>>(), cEntryInfo},
        {&TypeOf<SerializationHoleInfo>(), cHoleInfo},
        Tuple<A>(),
        Tuple<A, B>(),
        Tuple<A, B, Param<2>>(),
        Tuple<A, B, Param<2>, Param<3>>(),
        Tuple<A, B, Param<2>, Param<3>, Param<4>>(),
        Tuple<A, B, Param<2>, Param<3>, Param<4>, Param<5>>(),
        Tuple<A, B, Param<2>, Param<3>, Param<4>, Param<5>, Param<6>>(),
        Tuple<A, B, Param<2>, Param<3>, Param<4>, Param<5>, Param<6>, Param<7>>(),
    };
    return cLayouts;
}

const TypeLayout* FindLayout(const Type& type) {
    const Type& described = type.IsGeneric() ? *type.GenericDefinition() : type;
    for (const TypeLayout& layout : Layouts())
        if (layout.type == &described) return &layout;
    return nullptr;
}

} // namespace Qz::Serialization
