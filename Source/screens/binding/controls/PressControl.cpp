#include "screens/binding/controls/PressControl.h"

#include "core/injection/Container.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/binding/BinderServices.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using ButtonResult = PressControl::ButtonResult;
QZ_ENUMERATION(ButtonResult, Action, Navigation, DataAction, None, DeepLink)

void PressControl::Describe(DescriptionOf<PressControl>& type) {
    type.Base<SmartControl<ModelBase>>();
    type.Field("Result", &PressControl::Result);
    type.Field("ActionParams", &PressControl::ActionParams);
    type.Field("TransitionName", &PressControl::TransitionName);
    type.Field("DeepLinkURI", &PressControl::DeepLinkURI);
    type.Field("ClickSound", &PressControl::ClickSound);
    type.InjectsIfThere(&PressControl::_audio, &PressControl::_deepLinkManager);
}

void PressControl::Created() {
    if (Result == ButtonResult::Navigation) ActionName = "nav";
    if (Result != ButtonResult::DataAction) DataKey = {};
}

std::vector<DataKeyRoot*> PressControl::Keys() {
    std::vector<DataKeyRoot*> keys{&DataKey};
    for (DataKeyRoot& param : ActionParams) keys.push_back(&param);
    return keys;
}

Client::ActionParams PressControl::GetActionParams() const {
    Client::ActionParams params;
    for (const DataKeyRoot& param : ActionParams) params.emplace_back(param.GetFullKey());
    return params;
}

bool PressControl::PerformAction() {
    if (_audio && !ClickSound.empty()) _audio->PostEvent(ClickSound);
    switch (Result) {
    case ButtonResult::Action:
    case ButtonResult::DataAction: return TriggerAction(GetActionParams());
    case ButtonResult::Navigation: return TriggerAction(Value(StringParam{TransitionName}));
    case ButtonResult::DeepLink:
        if (_deepLinkManager) _deepLinkManager->OpenLink(DeepLinkURI, {});
        return true;
    case ButtonResult::None: break;
    }
    return true;
}

} // namespace Brackwen::Client
