#pragma once
// The types of the clubs' leagues by name, and their commands.

namespace Brackwen::Sim {

void RegisterLeagueTypes();

} // namespace Brackwen::Sim
