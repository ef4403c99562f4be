#pragma once
// What most files of this layer include.
#include "core/Precompiled.h"
