#include "screens/ui/layers/Scrims.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_ENUMERATION(ScrimTypeId, None, Default, TransparentScrim, DarkScrim, Black)
QZ_COMPONENT(BrackwenScrim, HideableUIElement)
QZ_COMPONENT(BrackwenScrimProvider, Component, DefaultScrimTemplate, TransparentScrimTemplate, DarkScrimTemplate,
             BlackScrimTemplate)

void BrackwenScrim::OnHideComplete() {
    HideableUIElement::OnHideComplete();
    AnimateOutComplete.Raise(*this);
}

BrackwenScrim* BrackwenScrimProvider::FetchScrim(ScrimTypeId kind, SceneObject& layer) const {
    const Ref<SceneObject>* const templates[] = {nullptr, &DefaultScrimTemplate, &TransparentScrimTemplate,
                                                 &DarkScrimTemplate, &BlackScrimTemplate};
    const auto index = static_cast<size_t>(kind);
    if (index == 0 || index >= std::size(templates) || !*templates[index]) return nullptr;
    const Ref<SceneObject> made = (*templates[index])->Instantiate(&layer);
    made->SetParent(&layer, 0);
    made->Place.scale = {1, 1};
    auto* scrim = made->Get<BrackwenScrim>();
    if (!scrim) {
        QzLogger::LogError("Scrims", "The template {0} has no BrackwenScrim.", made->Name);
        GetWorld().Destroy(*made);
        return nullptr;
    }
    scrim->Kind = kind;
    return scrim;
}

void BrackwenScrimProvider::ReleaseScrim(BrackwenScrim& scrim) const {
    if (scrim.State() == TransitionState::lifecycle_hidden)
        GetWorld().Destroy(scrim.Owner());
    else
        scrim.Hide();
}

} // namespace Brackwen::Client
