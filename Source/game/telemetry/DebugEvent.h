#pragma once
// A message for the telemetry's debug log.
#include "content/Names.h"

#include <string>

namespace Brackwen::Sim {

struct DebugEvent {
    std::string Message;
    int64_t QZID = -99; // the player's id; if negative, the id of the simulation's player is used
};

} // namespace Brackwen::Sim
