#pragma once
// The types of live events by name, and their commands.

namespace Brackwen::Sim {

void RegisterEventTypes();

} // namespace Brackwen::Sim
