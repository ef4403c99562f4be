#include "game/EventDomains.h"

namespace Brackwen::Sim {

#define DOMAIN(NAME, TAG)                                                                                              \
    const Qz::Ref<Qz::Core::EventDomain>& NAME() {                                                                     \
        static const auto sDomain = Qz::New<Qz::Core::EventDomain>(TAG);                                               \
        return sDomain;                                                                                                \
    }
DOMAIN(SimEventDomains::Meta, "meta")
DOMAIN(SimEventDomains::ZidorSim, "zidor_sim")
DOMAIN(SimEventDomains::ZidorRoomSim, "zidor_room_sim")
DOMAIN(ClientEventDomains::Presentation, "presentation")
#undef DOMAIN

} // namespace Brackwen::Sim
