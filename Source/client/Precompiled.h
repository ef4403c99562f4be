#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "screens/Precompiled.h"
