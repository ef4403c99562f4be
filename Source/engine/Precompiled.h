#pragma once
// Heavy headers that most files in this layer use.
#include "core/Precompiled.h"
