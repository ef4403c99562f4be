#pragma once
// What screens of the lobby and of rounds ask of the player's session: who the others are, his account, what is new.
//
//     InstallSessionFeatures(*container);          // after client/session/SessionInstaller.h
#include "core/injection/Container.h"

namespace Brackwen::Client {

void InstallSessionFeatures(Qz::Core::Container& services);

} // namespace Brackwen::Client
