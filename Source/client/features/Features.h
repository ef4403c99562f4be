#pragma once
// What the game has beyond its shell: the login, and the lobby to which that leads.
//
//     Game game(clock, {.data = InProject("Data"), …, .install = InstallFeatures});
#include "core/injection/Container.h"

namespace Brackwen::Client {

void InstallFeatures(Qz::Core::Container& services);

} // namespace Brackwen::Client
