#pragma once
// The channels on which the game's events travel.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
#include "core/events/EventDomain.h"

namespace Brackwen::Sim {

namespace SimEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Meta();         // the player's simulation
const Qz::Ref<Qz::Core::EventDomain>& ZidorSim();     // his round
const Qz::Ref<Qz::Core::EventDomain>& ZidorRoomSim(); // the room that it is played in
} // namespace SimEventDomains

namespace ClientEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Presentation(); // what the client shows
} // namespace ClientEventDomains

} // namespace Brackwen::Sim
