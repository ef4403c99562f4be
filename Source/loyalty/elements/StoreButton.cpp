#include "loyalty/elements/StoreButton.h"

#include "engine/ui/DescribeComponent.h"

namespace Orvenna {

QZ_ENUMERATION(StoreButtonKind, Select, Buy, Cancel, EndCap, Edit, Save, Available, History, Home, Account, Back, Close,
               Dismiss)
QZ_COMPONENT(StoreButton, Component, _kind)

void StoreButton::Created() {
    const auto warn = [](StoreButton& self) {
        if (self.Owner().Get<Button>()->Clicked.Count() == 1)
            QzLogger::LogWarning("Loyalty", "Nothing Subscribed to {0} Click", self._kind);
    };
    if (auto* button = Owner().Get<Button>()) button->Clicked.Add({this, warn});
}

static void EachButton(SceneObject& root, StoreButtonKind kind, const auto& visit) {
    for (StoreButton* found : root.GetAllBelow<StoreButton>())
        if (auto* button = found->Owner().Get<Button>(); button && found->_kind == kind) visit(*button);
}

void OnPress(SceneObject& root, StoreButtonKind kind, const WeakAction<>& call) {
    EachButton(root, kind, [&](Button& button) { button.Clicked.Add(call); });
}
void SetInteractable(SceneObject& root, StoreButtonKind kind, bool isInteractable) {
    EachButton(root, kind, [&](Button& button) { button.Interactable = isInteractable; });
}

} // namespace Orvenna
