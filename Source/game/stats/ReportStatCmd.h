#pragma once
// Reports a stat to the player's simulation.
//
//     co_await dispatcher.CheckAndDispatchAsync(New<ReportStatCmd>(request.Data));
#include "game/commands/SimCommand.h"
#include "game/stats/StatTracker.h"

namespace Brackwen::Sim::Meta::Commands {

class ReportStatCmd final : public MetaCommand {
public:
    explicit ReportStatCmd(StatReportedData data = {}) : Data(std::move(data)) {}
    static void Describe(DescriptionOf<ReportStatCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    StatReportedData Data;
};

} // namespace Brackwen::Sim::Meta::Commands
