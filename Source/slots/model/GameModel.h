#pragma once
// Loads the data of a slot machine: its configuration, and its current state for the player.
//
//     game.StartRoutine(LoadModel(game));         // sends MODEL_READY at its end, unless it has failed
//
// In between, it sends GAME_CONFIG_LOADED and GAME_CONFIG_HANDLED_COMPLETE.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadModel(SlotGame& game);

} // namespace ZodaDerira2
