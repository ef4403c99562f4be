#pragma once
// What most files of this layer include.
#include "engine/Precompiled.h"
#include "slots/game/SlotGame.h"
