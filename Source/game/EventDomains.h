#pragma once
// The domains on which the game's events are published.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
#include "core/events/EventDomain.h"

namespace Brackwen::Sim {

namespace SimEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Meta();         // events of the player's simulation
const Qz::Ref<Qz::Core::EventDomain>& ZidorSim();     // events of the player's bingo round
const Qz::Ref<Qz::Core::EventDomain>& ZidorRoomSim(); // events of the bingo room
} // namespace SimEventDomains

namespace ClientEventDomains {
const Qz::Ref<Qz::Core::EventDomain>& Presentation(); // events for the client's screens
} // namespace ClientEventDomains

} // namespace Brackwen::Sim
