#include "client/ui/controls/ButtonControl.h"

#include "client/audio/QzAudioManager.h"
#include "client/ui/actions/ActionParams.h"
#include "client/ui/panels/PanelServices.h"
#include "client/ui/transitions/TransitionManager.h"
#include "core/injection/Container.h"
#include "engine/ui/Selectable.h"

namespace Brackwen::Client {

using ButtonResult = ButtonControl::ButtonResult;
QZ_ENUMERATION(ButtonResult, Action, Navigation, DataAction, None)

void ButtonControl::Describe(DescriptionOf<ButtonControl>& type) {
    type.Base<SmartControl<ModelBase>>();
    type.Constructor<>();
    type.Field("Result", &ButtonControl::Result);
    type.Field("ActionParams", &ButtonControl::ActionParams);
    type.Field("TransitionName", &ButtonControl::TransitionName);
    type.Field("ClickSound", &ButtonControl::ClickSound);
    type.Field("DisableOnClick", &ButtonControl::DisableOnClick);
    type.Field("DisableDuration", &ButtonControl::DisableDuration);
    type.Field("EnableDelayDuration", &ButtonControl::EnableDelayDuration);
    type.Field("_telemetryHelper", &ButtonControl::_telemetryHelper).Mark(Injected{true});
    type.Field("_audio", &ButtonControl::_audio).Mark(Injected{true});
}

void ButtonControl::Created() {
    if (Result == ButtonResult::Navigation) ActionName = "nav";
    if (Result != ButtonResult::DataAction) DataKey = {};
}

std::vector<DataKeyRoot*> ButtonControl::Keys() {
    std::vector<DataKeyRoot*> keys{&DataKey};
    for (DataKeyRoot& param : ActionParams) keys.push_back(&param);
    return keys;
}

Client::ActionParams ButtonControl::GetActionParams() const {
    Client::ActionParams params;
    for (const DataKeyRoot& param : ActionParams) params.emplace_back(param.GetFullKey());
    return params;
}

void ButtonControl::LockFor(float seconds) {
    _lockedUntil = std::max(_lockedUntil, GetWorld().GameTime.Elapsed() + TimeSpan::FromSeconds(seconds));
}

void ButtonControl::Button_OnClick() {
    const auto* button = Owner().Get<Selectable>();
    if ((button && !button->IsInteractable()) || GetWorld().GameTime.Elapsed() < _lockedUntil) return;
    const Ref<ButtonControl> during = RefTo(this);
    if (DisableOnClick) LockFor(DisableDuration);
    if (_audio) _audio->PostEvent(ClickSound);
    const std::string id = GetButtonId();
    if (Result == ButtonResult::Navigation)
        TriggerAction(Value(StringParam{TransitionName}));
    else if (Result != ButtonResult::None)
        TriggerAction(GetActionParams());
    if (_telemetryHelper) _telemetryHelper->ButtonTap(id, ActionName);
}

// Its place on its panel: "Shop.Offers.Buy".
std::string ButtonControl::GetButtonId() const {
    std::string id = Owner().Name;
    for (const SceneObject* object = Owner().Parent(); object; object = object->Parent()) {
        id = object->Name + "." + id;
        if (object->Get<TransitionManager>()) break;
    }
    return id;
}

} // namespace Brackwen::Client
