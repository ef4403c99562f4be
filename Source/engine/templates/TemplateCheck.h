#pragma once
// Finds the faults of all templates before anyone opens them.
//
//     Templates templates("Data/screens/");
//     EXPECT_THAT(CheckTemplates(templates), IsEmpty());     // all component types must be registered
#include "engine/templates/Templates.h"

namespace Qz::Engine {

// A sentence for each file below the folder that can't be read, in the order of their paths.
std::vector<std::string> CheckTemplates(Templates& templates);

} // namespace Qz::Engine
