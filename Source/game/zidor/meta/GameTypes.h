#pragma once

namespace Brackwen::Sim {

// Of rounds as the meta game sees them.
void RegisterMetaGameTypes();

} // namespace Brackwen::Sim
