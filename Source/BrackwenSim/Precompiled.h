#pragma once
// Heavy headers that most files of this layer use. Its base has the same, so nothing of the other folders belongs here.
#include "BrackwenSim/Names.h"
#include "BrackwenSim/content/HardCodedProtoIDs.h"
#include "QzDeferredSim/Precompiled.h"
#include "QzDeferredSim/content/ProtoDescription.h"
