#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "core/logging/QzLogger.h"
#include "runtime/Precompiled.h"
