#pragma once

namespace Brackwen::Sim {

// Makes the types of this folder known by name, its content classes and its commands.
void RegisterPowerupTypes();

} // namespace Brackwen::Sim
