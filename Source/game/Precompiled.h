#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "simulation/Precompiled.h"
