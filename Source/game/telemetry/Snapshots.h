#pragma once
// Sends a snapshot of the player's state to the telemetry: progress, resources, chests and casinos.
//
//     ReportSnapshots(*sim, "session_start");              // the reason for the snapshot
#include "content/Names.h"

#include <string>

namespace Brackwen::Sim::Meta {

class MetaSimulation;

void ReportSnapshots(const MetaSimulation& sim, const std::string& from);

} // namespace Brackwen::Sim::Meta
