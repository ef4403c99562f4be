#pragma once
// A line for the telemetry's log.
#include "content/Names.h"

#include <string>

namespace Brackwen::Sim {

struct DebugEvent {
    std::string Message;
    int64_t QZID = -99; // the player; if negative, the simulation's own player
};

} // namespace Brackwen::Sim
