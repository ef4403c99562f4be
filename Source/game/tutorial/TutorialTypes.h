#pragma once

namespace Brackwen::Sim {

// Makes the tutorial known: its content and its commands.
void RegisterTutorialTypes();

} // namespace Brackwen::Sim
