#pragma once
// The base of controls that do something when the player taps or holds their element.
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_bonus", "ActionParams": ["Offer.Id"]}
//     {"type": "LongPressControl", "Result": "DataAction", "ActionName": "pick", "DataKey": ".Id"}
//     {"type": "HoldPressControl", "Result": "Navigation", "TransitionName": "enter_shop"}
#include "screens/binding/SmartControl.h"

namespace Brackwen::Client {

class IDeepLinks;
class QzAudioManager;

class PressControl : public SmartControl<ModelBase> {
public:
    // In this order: a named action of the user interface, navigation, an action for the model, nothing, a link.
    enum class ButtonResult : int32_t { Action, Navigation, DataAction, None, DeepLink };

    static void Describe(DescriptionOf<PressControl>& type);

    ButtonResult Result = ButtonResult::Navigation;
    std::vector<DataKeyRoot> ActionParams; // keys of models that are sent with the action
    std::string TransitionName;
    std::string DeepLinkURI;
    std::string ClickSound = "Play_ui_button_click";

    void Created() override;

protected:
    std::vector<DataKeyRoot*> Keys() override;
    bool Act(); // false if it was for a model that doesn't know the action

private:
    Client::ActionParams GetActionParams() const;

    Ref<QzAudioManager> _audio;
    Ref<IDeepLinks> _deepLinkManager;
};
void Describe(DescriptionOf<PressControl::ButtonResult>& type);

} // namespace Brackwen::Client
