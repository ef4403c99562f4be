#pragma once
// Maps the moments at which popups open to the triggers of offers, because an offer's behaviour on closing depends on
// why the offer was opened.
//
//     TriggerOf("return_from_game")                              // EnumTriggerType::PostZidorGame
#include "game/offers/TacticalOffer.h"

namespace Brackwen::Client {

// The parameter of actions that popups trigger instead of opening a panel.
struct PopupMoment {
    std::string EventName;
    Ref<Sim::Meta::TacticalOffer> Offer; // the offer that the popup belongs to; null for most popups
};

// Returns Unknown for moments that are defined only in the content.
Sim::Proto::EnumTriggerType TriggerOf(std::string_view eventName);

} // namespace Brackwen::Client
