#include "loyalty/views/StorePage.h"

#include "engine/ui/DescribeComponent.h"
#include "loyalty/store/ViewManager.h"

namespace Orvenna {

QZ_COMPONENT(AwardsViewController, Component, _scrollContent, _scrollRect)

void AwardsViewController::Clear() {
    for (const Ref<SceneObject>& child : std::vector(_scrollContent->Children())) {
        // The layout must ignore the object immediately, but Destroy() only takes effect at the end of the frame.
        child->SetActive(false);
        GetWorld().Destroy(*child);
    }
    _scrollRect->Velocity = {};
    _scrollContent->Place.position = {};
}

SceneObject& AwardsViewController::Make(const Ref<SceneObject>& objectTemplate, SceneObject& parent) {
    return *objectTemplate->Instantiate(&parent);
}

AwardsStoreViewManager& AwardsViewController::Store() const { return *Owner().GetAbove<AwardsStoreViewManager>(); }

} // namespace Orvenna
