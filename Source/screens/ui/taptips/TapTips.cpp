#include "screens/ui/taptips/TapTips.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/widgets/TapTipTarget.h"

namespace Brackwen::Client {

void TapTipProvider::Describe(DescriptionOf<TapTipProvider>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&TapTipProvider::_actionRegistry, &TapTipProvider::_panels);
}

void TapTipButton::Describe(DescriptionOf<TapTipButton>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("Pressed", &TapTipButton::Pressed);
    type.Injects(&TapTipButton::_panels);
}

TapTip TapTip::WithTexts(const std::string& title, const std::string& message) {
    const auto intent = New<GenericTapTipIntent>();
    intent->Title = title;
    intent->Message = message;
    return {.Data = {&TypeOf<GenericTapTipDataProvider>(), intent}};
}

void PassOnTapTip(UIActionRegistry& registry, const char* action, ModelBase& model, const ActionParams& params) {
    if (params.empty() || !params.front().Is<TapTipTriggerParam>()) return;
    const auto* target = dynamic_cast<const TapTipTarget*>(params.front().As<TapTipTriggerParam>().Target.Get());
    if (target)
        registry.TriggerAction(action, TapTipParam{RefTo(&model), target->TapTipId});
    else
        QzLogger::LogWarning(model.GetType().Name(), "Tried to {0} tap tip with a null TapTipTriggerParam.Target.",
                             std::string_view(action) == "tap_tip" ? "show" : "hide");
}

void TapTipProvider::Start() {
    _actions.On(_actionRegistry, this,
                {{"tap_tip", &TapTipProvider::OnTapTip}, {"release_tap_tip", &TapTipProvider::OnReleaseTapTip}});
}

void TapTipProvider::OnTapTip(const TapTipParam& wanted) {
    if (_panels->IsTapTipActive() || wanted.TapTipId.empty()) return;
    const auto* explained = dynamic_cast<const IHasTapTip*>(wanted.ModelData.Get());
    if (!explained) {
        QzLogger::LogError("TapTipProvider", "Unsupported Model data type requesting a Tap tip: {0}",
                           wanted.ModelData ? wanted.ModelData->GetType().FullName() : std::string());
        return;
    }
    const TapTip tip = explained->CreateTapTip();
    _panels->ActivateTapTip(wanted.TapTipId, tip.Data, tip.Template);
}

void TapTipProvider::OnReleaseTapTip(const TapTipParam& param) { _panels->TapTipDeactivated(param.TapTipId); }

void TapTipButton::OnPointerUp(PointerEvent&) {
    if (const auto* target = Owner().Get<TapTipTarget>()) _panels->TapTipDeactivated(target->TapTipId);
}

} // namespace Brackwen::Client
