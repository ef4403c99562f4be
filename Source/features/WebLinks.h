#pragma once
// Opens a dialog's links to web pages. The links are buttons that trigger "Goto" with the model that contains the URL.
//
//     ListenForLinks(_actions, *_container.Lock(), this);
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "Goto", "ActionParams": ["TermsOfServiceWeblink"]}
#include "core/injection/Container.h"
#include "screens/binding/BinderServices.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

// Opens the link whenever "Goto" is triggered, and reports it to telemetry, if available.
template<class T> void ListenForLinks(ActionSubscriber& subscriber, Container& services, T* listener) {
    const auto links = services.Resolve<IDeepLinks>();
    const auto telemetry = services.TryResolve<IUITelemetry>();
    subscriber.On(services.Resolve<UIActionRegistry>(), "Goto", listener,
                  [links, telemetry](T&, const Ref<StringModel>& address) {
                      if (address->Value().empty()) return;
                      links->OpenLink(address->Value(), {});
                      if (telemetry) telemetry->EmitUIInteractionEvent("external_link_button", address->Value());
                  });
}

} // namespace Brackwen::Client
