#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "QzDeferredSim/content/ProtoCollection.h"
#include "QzDeferredSim/simulation/Simulation.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "expressions/Precompiled.h"
