#pragma once
// Records of everything that a player has: the progress, each kind of resource and chest, and the casinos.
//
//     ReportSnapshots(*sim, "session_start");              // the occasion
#include "content/Names.h"

#include <string>

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void ReportSnapshots(const MetaSimulation& sim, const std::string& from);

} // namespace Brackwen::Sim::Meta
