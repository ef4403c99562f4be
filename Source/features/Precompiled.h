#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "features/MetaDataProvider.h"
#include "features/MetaServices.h"
#include "screens/Precompiled.h"
