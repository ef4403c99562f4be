#include "screens/binding/binders/ValueBinders.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(BoolBinder, SmartBinder<PrimitiveModel>)
QZ_COMPONENT(IntBinder, SmartBinder<PrimitiveModel>)
QZ_COMPONENT(FloatBinder, SmartBinder<PrimitiveModel>)
QZ_COMPONENT(StringBinder, SmartBinder<PrimitiveModel>)

} // namespace Brackwen::Client
