#pragma once
// Events for the start and the end of a bingo round. They are published on the client's presentation domain.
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
struct FailToStartZidor {}; // the player couldn't enter the round

} // namespace Brackwen::Client
