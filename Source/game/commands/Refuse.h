#pragma once
// Logs why a command isn't allowed, and returns false, so that a check can end with it:
//
//     return BetLevel >= 0 || Refuse(failed, Format("There is no bet level {0}", BetLevel));
#include "content/Names.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim {

inline bool Refuse(IFailedPreconditionHandler& failed, std::string_view why) {
    failed.RequirementFailureHandler().OnLoggingFailure(Utils::LoggingLevel::Error, why);
    return false;
}

} // namespace Brackwen::Sim
