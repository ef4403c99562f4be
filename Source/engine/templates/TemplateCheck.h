#pragma once
// Finds errors in templates before they are used.
//
//     Templates templates("Data/screens/");
//     EXPECT_THAT(CheckTemplates(templates), IsEmpty());     // all component types must be registered
#include "engine/templates/Templates.h"

namespace Qz::Engine {

// Returns an error message for each template that can't be read, sorted by path.
std::vector<std::string> CheckTemplates(Templates& templates);

} // namespace Qz::Engine
