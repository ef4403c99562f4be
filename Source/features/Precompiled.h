#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "features/MetaDataProvider.h"
#include "features/MetaServices.h"
#include "screens/Precompiled.h"
