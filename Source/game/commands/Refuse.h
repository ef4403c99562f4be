#pragma once
// Logs why a command is refused, and returns false, so that it can be used in a return statement:
//
//     return BetLevel >= 0 || Refuse(failed, Format("There is no bet level {0}", BetLevel));
#include "content/Names.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim {

inline bool Refuse(IFailedPreconditionHandler& failed, std::string_view reason) {
    failed.RequirementFailureHandler().OnLoggingFailure(Utils::LoggingLevel::Error, reason);
    return false;
}

} // namespace Brackwen::Sim
