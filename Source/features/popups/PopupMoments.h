#pragma once
// Translates the moments at which popups open into the triggers of offers: what an offer does when it closes depends on
// why it opened.
//
//     TriggerOf("return_from_game")                              // EnumTriggerType::PostZidorGame
#include "game/offers/TacticalOffer.h"

namespace Brackwen::Client {

// Sent with the action that a popup triggers instead of opening a panel.
struct PopupMoment {
    std::string EventName;
    Ref<Sim::Meta::TacticalOffer> Offer; // the offer to which the popup belongs; most belong to none
};

// Returns Unknown for moments that are named only in the content.
Sim::Proto::EnumTriggerType TriggerOf(std::string_view eventName);

} // namespace Brackwen::Client
