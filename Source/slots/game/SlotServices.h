#pragma once
// The services of a slot machine that listen to its events from the start on. Others begin when someone asks for them.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

void BeginServices(SlotGame& game);

} // namespace ZodaDerira2
