#pragma once
// Actions for the buttons on the popups of offers and live events:
//
//     "tactical_link_button_clicked"        with a link as a StringModel: closes the popup and opens the link
//     "event_play_requirement_failed"       tells the player to play a little more first
//
//     ListenToPopupButtons(_actions, *_container.Lock(), this, "offer_popup_close");
#include "features/MetaServices.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

void FollowLink(Container& services, const Value& param, const char* closeAction);
void AskToPlayMore(const MetaServices& services);

template<class T>
void ListenToPopupButtons(ActionSubscriber& actions, Container& services, T* listener, const char* closeAction) {
    const auto registry = services.Resolve<UIActionRegistry>();
    actions.On(registry, "tactical_link_button_clicked", listener,
               [container = WeakTo(&services), closeAction](T&, const Value& param) {
                   FollowLink(*container.Lock(), param, closeAction);
               });
    actions.On(registry, "event_play_requirement_failed", listener,
               [container = WeakTo(&services)](T&) { AskToPlayMore(MetaServices(*container.Lock())); });
}

} // namespace Brackwen::Client
