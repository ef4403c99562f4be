#include "client/ui/binders/VisibilityBinder.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(VisibilityBinder, SmartBinder<PrimitiveModel>, Target, Inverse, Identifier)

void VisibilityBinder::Apply() {
    if (!Target) {
        QzLogger::LogError("VisibilityBinder",
                           "A VisibilityBinder ({0}) does not have its target set. The VisibilityBinder should be "
                           "placed on a parent of the target.  GameObject: {1}",
                           DataKey.GetFullKey().ToString(), Owner().Name);
        return;
    }
    const bool isShown = DataContext()->AsBool() != Inverse;
    if (Target->IsActiveSelf() != isShown) Target->SetActive(isShown);
}

} // namespace Brackwen::Client
