#include "screens/frame/IPresentation.h"

#include <algorithm>

namespace Qz::DeferredClient {

bool CompositePresentation::RemoveComponentPresentation(const Ref<IPresentation>& component) {
    const auto found = std::ranges::find(_components, component);
    if (found == _components.end()) return false;
    _components.erase(found);
    return true;
}

void CompositePresentation::Initialize() {
    for (const Ref<IPresentation>& component : std::vector(_components)) component->Initialize();
}

void CompositePresentation::Shutdown() {
    for (const Ref<IPresentation>& component : std::vector(_components)) component->Shutdown();
}

} // namespace Qz::DeferredClient
