#pragma once

namespace Brackwen::Sim {

// Makes the types of this folder known by name, and its content classes to the library "BrackwenSim".
// RegisterMetaTypes() calls it.
void RegisterLootTypes();

} // namespace Brackwen::Sim
