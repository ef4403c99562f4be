#include "screens/binding/binders/FlagBinder.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

void FlagBinder::Describe(DescriptionOf<FlagBinder>& type) {
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Field("Inverse", &FlagBinder::Inverse);
}

QZ_ENUMERATION(ComparisonOperators, Equals, NotEquals, LessThan, LessThanOrEqualTo, GreaterThan, GreaterThanOrEqualTo,
               AlwaysTrue, NeverTrue)

template<class N>
static bool CompareNumbers(N value, ComparisonOperators operation, N with, const SmartBinderBase& binder) {
    switch (operation) {
    case ComparisonOperators::Equals: return value == with;
    case ComparisonOperators::NotEquals: return value != with;
    case ComparisonOperators::LessThan: return value < with;
    case ComparisonOperators::LessThanOrEqualTo: return value <= with;
    case ComparisonOperators::GreaterThan: return value > with;
    case ComparisonOperators::GreaterThanOrEqualTo: return value >= with;
    case ComparisonOperators::AlwaysTrue: return true;
    case ComparisonOperators::NeverTrue: return false;
    }
    const std::string_view name = binder.GetType().Name();
    QzLogger::LogError(name, "{0} on data key {1} doesn't have a known operation type, returning false.", name,
                       binder.DataKey.GetFullKey().ToString());
    return false;
}

bool Compare(float value, ComparisonOperators operation, float with, const SmartBinderBase& binder) {
    return CompareNumbers(value, operation, with, binder);
}
bool Compare(int32_t value, ComparisonOperators operation, int32_t with, const SmartBinderBase& binder) {
    return CompareNumbers(value, operation, with, binder);
}

} // namespace Brackwen::Client
