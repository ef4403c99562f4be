#pragma once
// Marks clubs and slot machines as seen if they are already unlocked, so that they aren't announced as new.
//
//     MarkOpenFeaturesSeen(*sim);
#include "content/Names.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void MarkOpenFeaturesSeen(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta
