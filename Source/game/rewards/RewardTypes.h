#pragma once

namespace Brackwen::Sim {

// Makes the types of this folder and of loot/providers known by name, and their content classes to the library
// "BrackwenSim".
void RegisterRewardTypes();

} // namespace Brackwen::Sim
