#pragma once
// The moments at which popups come, as offers know them: what an offer does when it closes depends on why it came.
//
//     TriggerOf("return_from_game")                              // EnumTriggerType::PostZidorGame
#include "game/offers/OfferTrigger.h"

namespace Brackwen::Client {

// Unknown for moments that only the content names.
Sim::Proto::EnumTriggerType TriggerOf(std::string_view eventName);

} // namespace Brackwen::Client
