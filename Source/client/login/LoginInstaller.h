#pragma once
// The player's way into the game: the login, and the lobby to which it leads.
//
//     Game game(clock, {.data = InProject("Data"), …, .install = InstallLogin});
#include "core/injection/Container.h"

namespace Brackwen::Client {

void InstallLogin(Qz::Core::Container& services);

} // namespace Brackwen::Client
