#include "loyalty/views/StorePage.h"

#include "engine/ui/DescribeComponent.h"
#include "loyalty/store/ViewManager.h"

namespace Orvenna {

QZ_COMPONENT(AwardsViewController, Component, _scrollContent, _scrollRect)

void AwardsViewController::Clear() {
    for (const Ref<SceneObject>& child : std::vector(_scrollContent->Children())) {
        child->SetActive(false); // destroyed only at the end of the frame, but the layout must ignore it now
        GetWorld().Destroy(*child);
    }
    _scrollRect->Velocity = {};
    _scrollContent->Place.position = {};
}

SceneObject& AwardsViewController::Make(const Ref<SceneObject>& piece, SceneObject& parent) {
    return *piece->Instantiate(&parent);
}

AwardsStoreViewManager& AwardsViewController::Store() const { return *Owner().GetAbove<AwardsStoreViewManager>(); }

} // namespace Orvenna
