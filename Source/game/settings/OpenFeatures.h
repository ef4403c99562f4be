#pragma once
// Features that open with the player's level, and whether the player has been told about them: slots and the clubs.
//
//     MarkOpenFeaturesSeen(*sim);                     // features that are already open aren't news
#include "content/Names.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void MarkOpenFeaturesSeen(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta
