#pragma once
// The moments at which popups open, as offers know them: what an offer does when it closes depends on why it opened.
//
//     TriggerOf("return_from_game")                              // EnumTriggerType::PostZidorGame
#include "game/offers/TacticalOffer.h"

namespace Brackwen::Client {

// Sent with the action that a popup triggers instead of opening a panel.
struct PopupMoment {
    std::string EventName;
    Ref<Sim::Meta::TacticalOffer> Offer; // the offer to which the popup belongs; most belong to none
};

// Unknown for moments that only the content names.
Sim::Proto::EnumTriggerType TriggerOf(std::string_view eventName);

} // namespace Brackwen::Client
