#include "screens/binding/binders/FlagBinder.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void FlagBinder::Describe(DescriptionOf<FlagBinder>& type) {
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Field("Inverse", &FlagBinder::Inverse);
}

QZ_ENUMERATION(ComparisonOperators, Equals, NotEquals, LessThan, LessThanOrEqualTo, GreaterThan, GreaterThanOrEqualTo,
               AlwaysTrue, NeverTrue)

template<class N>
static bool CompareNumbers(N value, ComparisonOperators operation, N other, const SmartBinderBase& binder) {
    switch (operation) {
    case ComparisonOperators::Equals: return value == other;
    case ComparisonOperators::NotEquals: return value != other;
    case ComparisonOperators::LessThan: return value < other;
    case ComparisonOperators::LessThanOrEqualTo: return value <= other;
    case ComparisonOperators::GreaterThan: return value > other;
    case ComparisonOperators::GreaterThanOrEqualTo: return value >= other;
    case ComparisonOperators::AlwaysTrue: return true;
    case ComparisonOperators::NeverTrue: return false;
    }
    const std::string_view name = binder.GetType().Name();
    QzLogger::LogError(name, "{0} on data key {1} doesn't have a known operation type, returning false.", name,
                       binder.DataKey.GetFullKey().ToString());
    return false;
}

bool Compare(float value, ComparisonOperators operation, float other, const SmartBinderBase& binder) {
    return CompareNumbers(value, operation, other, binder);
}
bool Compare(int32_t value, ComparisonOperators operation, int32_t other, const SmartBinderBase& binder) {
    return CompareNumbers(value, operation, other, binder);
}

} // namespace Brackwen::Client
