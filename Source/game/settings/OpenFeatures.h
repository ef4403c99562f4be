#pragma once
// Marks the clubs and the slot machines as seen if they are already open, so that they aren't announced as new.
//
//     MarkOpenFeaturesSeen(*sim);                     // features that are already open aren't news
#include "content/Names.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void MarkOpenFeaturesSeen(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta
