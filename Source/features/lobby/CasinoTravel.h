#pragma once
// Takes the player from wherever he is in the lobby to a casino: what is open there closes, and the camera goes along
// the street before his eyes.
//
//     co_await TravelToCasino(services, casino, 500);
//     services.Actions->TryTriggerAction("drevask_strip_select_casino", casino);          // and in
//     services.Actions->TryTriggerAction("drevask_strip_select_casino",                   // or on, to the room's cards
//                                        CameraMoveParam{.Casino = casino, .ZidorRoom = room});
#include "features/MetaServices.h"
#include "game/adventures/AdventurePoint.h"

namespace Brackwen::Client {

// When he is there, the HUD and the casinos answer again. Without a casino that is all that happens.
Task<> TravelToCasino(MetaServices services, Ref<Sim::Adventures::AdventurePoint> casino, int32_t milliseconds);

} // namespace Brackwen::Client
