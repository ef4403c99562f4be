#pragma once
// Records of all that a player has: how far he is, each kind of resource and chest, and his casinos.
//
//     ReportSnapshots(*sim, "session_start");              // when it was
#include "content/Names.h"

#include <string>

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void ReportSnapshots(const MetaSimulation& sim, const std::string& from);

} // namespace Brackwen::Sim::Meta
