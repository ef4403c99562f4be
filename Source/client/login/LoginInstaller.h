#pragma once
// Installs the login and the lobby that opens after it.
//
//     Game game(clock, {.data = InProject("Data"), …, .install = InstallLogin});
#include "core/injection/Container.h"

namespace Brackwen::Client {

void InstallLogin(Qz::Core::Container& services);

} // namespace Brackwen::Client
