#include "loyalty/elements/StoreButton.h"

#include "engine/ui/DescribeComponent.h"

namespace Orvenna {

QZ_ENUMERATION(StoreButtonKind, Select, Buy, Cancel, EndCap, Edit, Save, Available, History, Home, Account, Back, Close,
               Dismiss)
QZ_COMPONENT(StoreButton, Component, _kind)

static void EachButton(SceneObject& root, StoreButtonKind kind, const auto& visit) {
    for (StoreButton* button : root.GetAllBelow<StoreButton>())
        if (button->_kind == kind) visit(*button->Owner().Get<Button>());
}

void OnPress(SceneObject& root, StoreButtonKind kind, const WeakAction<>& call) {
    EachButton(root, kind, [&](Button& button) { button.Clicked.Add(call); });
}
void SetInteractable(SceneObject& root, StoreButtonKind kind, bool isInteractable) {
    EachButton(root, kind, [&](Button& button) { button.Interactable = isInteractable; });
}

} // namespace Orvenna
