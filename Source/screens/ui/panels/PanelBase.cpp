#include "screens/ui/panels/PanelBase.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;
using OperationType = HUDResourcesOperation::OperationType;

QZ_ENUMERATION(OperationType, Retain, Clear, Set)
QZ_RECORD(HUDResourcesOperation, Operation, Resources)

template<class E> static std::string TextOfEvent(const E& event) {
    return TypeOf<E>().FullName() + " PanelName: " + event.Panel->GetStringId();
}
std::string UIPanelPreShowEvent::ToString() const { return TextOfEvent(*this); }
std::string UIPanelShownEvent::ToString() const { return TextOfEvent(*this); }
std::string UIPanelHiddenEvent::ToString() const { return TextOfEvent(*this); }

void PanelBase::Describe(DescriptionOf<PanelBase>& type) {
    type.Base<HideableUIElement>();
    type.Field("ScrimType", &PanelBase::ScrimType);
    type.Field("CanvasGroup", &PanelBase::CanvasGroup);
    type.Field("ResourcesOnMetaHud", &PanelBase::ResourcesOnMetaHud);
    type.InjectsIfThere(&PanelBase::_uiActionReg, &PanelBase::_resourceSets);
}

void PanelBase::Show() {
    PublishGlobal(Presentation(), UIPanelPreShowEvent{{RefTo(this)}});
    HideableUIElement::Show();
    PushResourcesToMetaHud();
}

void PanelBase::Hide() {
    PopResourcesFromMetaHud();
    HideableUIElement::Hide();
}

void PanelBase::HideImmediate() {
    CancelReveal();
    PreAnimateOut();
    OnHide.Raise(*this);
    if (TransitionManager* transitions = Transitions()) transitions->HideImmediate();
    Owner().SetActive(false);
    OnHideComplete();
}

void PanelBase::PreAnimateIn() {
    HideableUIElement::PreAnimateIn();
    if (!_containingLayer) _containingLayer = Owner().GetAbove<UILayer>();
    RegisterWithLayer();
    RegisterForScrim();
}

void PanelBase::OnShowComplete() {
    AnimateInComplete.Raise(*this);
    PublishGlobal(Presentation(), UIPanelShownEvent{{RefTo(this)}});
}

void PanelBase::OnHideComplete() {
    HideableUIElement::OnHideComplete();
    AnimateOutComplete.Raise(*this);
}

void PanelBase::ReleaseAll() {
    PopResourcesFromMetaHud();
    UnregisterForScrim();
    UnregisterWithLayer();
    HideableUIElement::ReleaseAll();
}

void PanelBase::SetContainingLayer(UILayer* layer) {
    if (_containingLayer.Get() == layer) return;
    const bool wasRegistered = _isRegisteredWithLayer, hadScrim = _hasScrim;
    UnregisterForScrim();
    UnregisterWithLayer();
    _containingLayer = layer;
    if (wasRegistered) RegisterWithLayer();
    if (hadScrim) RegisterForScrim();
}

void PanelBase::RegisterWithLayer() {
    if (_isRegisteredWithLayer) return;
    if (!_containingLayer) {
        QzLogger::LogError("Layers", "LayerContent unable to locate containing UILayer.");
        return;
    }
    _containingLayer->RegisterActiveContent();
    _isRegisteredWithLayer = true;
}

void PanelBase::UnregisterWithLayer() {
    if (!std::exchange(_isRegisteredWithLayer, false)) return;
    if (_containingLayer) _containingLayer->UnregisterActiveContent();
}

void PanelBase::RegisterForScrim() {
    if (_hasScrim || ScrimType == ScrimTypeId::None || !_containingLayer) return;
    _containingLayer->RegisterForScrim(ScrimType);
    _hasScrim = true;
}

void PanelBase::UnregisterForScrim() {
    if (std::exchange(_hasScrim, false) && _containingLayer) _containingLayer->UnregisterForScrim(ScrimType);
}

std::optional<std::vector<int32_t>> PanelBase::GetResourceProtoIds() const {
    std::vector<int32_t> ids;
    switch (ResourcesOnMetaHud.Operation) {
    case OperationType::Retain: return {};
    case OperationType::Clear: return ids;
    case OperationType::Set:
        for (const std::string& path : ResourcesOnMetaHud.Resources) ids.push_back(ProtoIDGen::FromPath(path));
        return ids;
    }
    QzLogger::LogWarning("PanelBase", "Unhandled resource operation type: {0}",
                         static_cast<int32_t>(ResourcesOnMetaHud.Operation));
    return {};
}

void PanelBase::PushResourcesToMetaHud() {
    const auto ids = GetResourceProtoIds();
    if (!ids || !_resourceSets || !_uiActionReg) return;
    try {
        PopResourcesFromMetaHud();
        _resourceSet = _resourceSets->CreateResourceSet(*ids);
        if (_resourceSet) _uiActionReg->TriggerAction("activate_hud_resources", _resourceSet);
    } catch (const std::exception& failure) {
        QzLogger::LogError("MetaHud", "Failed to push resource set to metahud on dialog: {0} ({1})", Owner().Name,
                           failure.what());
    }
}

void PanelBase::PopResourcesFromMetaHud() {
    if (const Ref<Object> shown = std::exchange(_resourceSet, nullptr))
        _uiActionReg->TriggerAction("deactivate_hud_resources", shown);
}

} // namespace Brackwen::Client
