#pragma once
// Finds the errors in all templates before any of them is opened.
//
//     Templates templates("Data/screens/");
//     EXPECT_THAT(CheckTemplates(templates), IsEmpty());     // all component types must be registered
#include "engine/templates/Templates.h"

namespace Qz::Engine {

// Returns a message for each file below the folder that can't be read, in the order of their paths.
std::vector<std::string> CheckTemplates(Templates& templates);

} // namespace Qz::Engine
