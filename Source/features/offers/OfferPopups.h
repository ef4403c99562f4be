#pragma once
// Opens the popups of offers, and the one that explains the economy modifiers (EconEQInforPopup.h).
//
//     actions->TryTriggerAction("offer_show_popup", OfferPopupParam{offer, "roundel", "lobby"});
//     actions->TryTriggerAction("offer_show_popup");              // one that the player hasn't seen in this session
//     actions->TryTriggerAction("econ_eq_show_popup");
//
// Content can open them, too: it sends a PopupMoment with the popup's offer, and waits for "popup_done":
//
//     "pop_ups": {"treasure": {"event_names": ["back_in_town"], "on_show_event": "offer_show_popup"}}
#include "features/offers/TacticalOfferDataProvider.h"

namespace Brackwen::Client {

// Returns what has to be on the device before the offer's popup can open.
std::vector<std::string> TemplatesOf(const Sim::Proto::ProtoTacticalOffer& offer);

// Returns false if it can't be shown; `whenClosed` isn't called then.
bool ShowOffer(const MetaServices& services, const Ref<TacticalOfferIntent>& intent,
               std::function<void()> whenClosed = nullptr);

} // namespace Brackwen::Client
