#include "screens/frame/UXFactoryRegistry.h"

namespace Qz::DeferredClient {

Ref<IUXObject> UXFactoryRegistry::TryCreateUX(const Ref<DeferredSim::ISimInstance>& simInstance) const {
    if (!simInstance) return {};
    const auto* create = _registeredFactoryMethods.Find(&simInstance.AsObject()->GetType());
    return create ? (*create)(simInstance) : Ref<IUXObject>();
}

} // namespace Qz::DeferredClient
