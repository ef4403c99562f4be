#pragma once
// What opens with the player's level, and whether he has heard of it: his slots and the clubs.
//
//     MarkOpenFeaturesSeen(*sim);                     // those that are open already are no news
#include "content/Names.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void MarkOpenFeaturesSeen(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta
