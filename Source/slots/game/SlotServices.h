#pragma once
// Creates the services of a slot machine that must listen to its events from the start. Other services are created
// on first use.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

void CreateInitialServices(SlotGame& game);

} // namespace ZodaDerira2
