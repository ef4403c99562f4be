#pragma once

namespace Brackwen::Sim {

// Of DCC/DCCSyncCmd.h: the player's simulation uses the patched content from then on.
void RegisterContentCommands();

} // namespace Brackwen::Sim
