#pragma once
// The screens on the way to a round: the rooms of a casino, the cards and the bet, and what one can look up there.
#include "client/EngineNames.h"
#include "core/injection/Container.h"

namespace Brackwen::Client {

void RegisterPrebingoTypes(); // the components of their templates
void InstallPrebingo(Container& services);

} // namespace Brackwen::Client
