#pragma once
// Tells the player's statistics and the telemetry of a round of bingo.
//
//     _report.emplace(round, player);                            // when it begins: the telemetry hears of each daub
//     _report->End(end, commands, cost);                         // before the round is gone
#include "game/MetaSimulation.h"
#include "game/telemetry/RoundTelemetry.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/root/ZidorRoundEvents.h"

namespace Brackwen::Client {

class RoundReport {
public:
    RoundReport(Ref<Sim::ZidorSim> round, Ref<MetaSimulation> player);

    // The cost is that of the round.
    void End(const ZidorRoundEndEvent& end, DeferredClient::CommandDispatcher& commands,
             const std::vector<SpendableAndAmount>& cost) const;

private:
    const Ref<Sim::ZidorSim> _round;
    const Ref<MetaSimulation> _player;
    const RoundTelemetry _telemetry;
};

} // namespace Brackwen::Client
