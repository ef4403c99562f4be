#pragma once
// Events that the client publishes to the presentation domain during a round. The events for the start and the end of a
// round are in screens/ui/root/ZidorRoundEvents.h.
#include "runtime/objects/Ref.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Brackwen::Client {

struct ZidorSetupCardEvent { // published before the round starts, when the cards can be laid out
    int32_t NumberOfCards = 0, CardsPerPage = 0;
};
struct BallCalledEvent {
    SimTime Time;
    int32_t Number = 0;
    int32_t TotalBallsCalled = 0, BallsRemaining = 0; // TotalBallsCalled includes this ball
    bool IsPowerball = false;
};
struct CalledBallFoundOnSpaceEvent { // published for each card on which the ball can be daubed
    int32_t CardIndex = 0, BallNumber = 0;
    bool IsOffScreen = false; // whether the card is on another page
};
struct SwappedCardsEvent {
    int32_t CardPage = 0;
};
struct PowerupReadyEvent {
    Ref<ProtoPowerup> Powerup;
};

} // namespace Brackwen::Client
