#pragma once
// Loads a slot machine's configuration and the player's current state in the machine.
//
//     game.StartRoutine(LoadModel(game));         // sends MODEL_READY at the end, unless loading fails
//
// GAME_CONFIG_LOADED and GAME_CONFIG_HANDLED_COMPLETE are sent before MODEL_READY.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadModel(SlotGame& game);

} // namespace ZodaDerira2
