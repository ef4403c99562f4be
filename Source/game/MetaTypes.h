#pragma once

namespace Brackwen::Sim {

// Makes the types of this layer and of those below known by name, and the content classes to the library "BrackwenSim".
// Every program that compiles or loads content, or works with players, calls it at its start.
void RegisterMetaTypes();

} // namespace Brackwen::Sim
