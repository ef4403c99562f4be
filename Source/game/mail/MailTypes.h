#pragma once
// The types of the mail by name, and its commands.

namespace Brackwen::Sim {

void RegisterMailTypes();

} // namespace Brackwen::Sim
