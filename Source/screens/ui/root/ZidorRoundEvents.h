#pragma once
// The events at the start and the end of a bingo round, published on the client's presentation domain.
#include "content/Names.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Client {

struct ZidorRoundStartEvent {
    int32_t NumberOfCards = 0, CardsPerPage = 0;
};
struct ZidorRoundEndEvent {
    SimTime Time;
    bool UserExit = false;
};
struct FailToStartZidor {}; // the server didn't let the player in

} // namespace Brackwen::Client
