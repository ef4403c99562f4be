#pragma once
// Heavy headers that most files in this layer use.
#include "engine/Precompiled.h"
#include "slots/game/SlotGame.h"
