#pragma once
// Loads what a slot machine knows: its configuration, and how it stands with the player.
//
//     game.StartRoutine(LoadModel(game));         // MODEL_READY says that it is done; without that, it has failed
//
// On the way GAME_CONFIG_LOADED and GAME_CONFIG_HANDLED_COMPLETE say how far it is.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadModel(SlotGame& game);

} // namespace ZodaDerira2
