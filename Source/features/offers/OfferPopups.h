#pragma once
// Opens the popups of offers, and the popup that explains the economy modifiers (EconEQInforPopup.h).
//
//     actions->TryTriggerAction("offer_show_popup", OfferPopupParam{offer, "roundel", "lobby"});
//     actions->TryTriggerAction("offer_show_popup");              // an offer not yet seen in this session
//     actions->TryTriggerAction("econ_eq_show_popup");
//
// Popups in the content can trigger these actions, too. The parameter is then a PopupMoment with the popup's offer, and
// "popup_done" is triggered when the popup has closed:
//
//     "pop_ups": {"treasure": {"event_names": ["back_in_town"], "on_show_event": "offer_show_popup"}}
#include "features/offers/TacticalOfferDataProvider.h"

namespace Brackwen::Client {

// Returns the templates that must be on the device before the offer's popup can open.
std::vector<std::string> TemplatesOf(const Sim::Proto::ProtoTacticalOffer& offer);

// Returns false if the popup can't be shown. In this case, `whenClosed` isn't called.
bool ShowOffer(const MetaServices& services, const Ref<TacticalOfferIntent>& intent,
               std::function<void()> whenClosed = nullptr);

} // namespace Brackwen::Client
