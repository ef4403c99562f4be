#pragma once
// The game's events travel on these domains.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
#include "core/events/EventDomain.h"

namespace Brackwen::Sim {

namespace SimEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Meta();         // events of the player's simulation
const Qz::Ref<Qz::Core::EventDomain>& ZidorSim();     // events of the player's bingo round
const Qz::Ref<Qz::Core::EventDomain>& ZidorRoomSim(); // events of the room that it is played in
} // namespace SimEventDomains

namespace ClientEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Presentation(); // events for all that the client shows
} // namespace ClientEventDomains

} // namespace Brackwen::Sim
