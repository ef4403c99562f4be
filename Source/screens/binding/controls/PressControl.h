#pragma once
// Base class of controls that perform an action when the player taps or holds an element.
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
    // What a press does: triggers a named UI action, starts a navigation transition, sends an action to the model, does
    // nothing, or opens a deep link.
    enum class ButtonResult : int32_t { Action, Navigation, DataAction, None, DeepLink };

    static void Describe(DescriptionOf<PressControl>& type);

    ButtonResult Result = ButtonResult::Navigation;
    std::vector<DataKeyRoot> ActionParams; // keys of the models that are sent as the action's parameters
    std::string TransitionName;
    std::string DeepLinkURI;
    std::string ClickSound = "Play_ui_button_click";

    void Created() override;

protected:
    std::vector<DataKeyRoot*> Keys() override;
    // Plays the click sound and does what `Result` specifies. Returns false if the model doesn't handle the action.
    bool PerformAction();

private:
    Client::ActionParams GetActionParams() const;

    Ref<QzAudioManager> _audio;
    Ref<IDeepLinks> _deepLinkManager;
};
void Describe(DescriptionOf<PressControl::ButtonResult>& type);

} // namespace Brackwen::Client
