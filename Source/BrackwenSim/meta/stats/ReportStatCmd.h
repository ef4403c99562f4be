#pragma once
// Reports a stat to the player's simulation.
//
//     co_await dispatcher.CheckAndDispatchAsync(New<ReportStatCmd>(request.Data));
#include "BrackwenSim/meta/stats/StatTracker.h"
#include "QzDeferredSim/commands/ISimCommand.h"

namespace Brackwen::Sim::Meta::Commands {

void RegisterStatCommands();

class ReportStatCmd final : public Object, public ISimCommand {
public:
    explicit ReportStatCmd(StatReportedData data = {}) : Data(std::move(data)) {}
    static void Describe(DescriptionOf<ReportStatCmd>& type);

    StatReportedData Data;
};

} // namespace Brackwen::Sim::Meta::Commands
