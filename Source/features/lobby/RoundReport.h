#pragma once
// Reports a round of bingo to the player's statistics and to telemetry.
//
//     _report.emplace(round, player);                            // at the start of the round, to record every daub
//     _report->End(end, commands, cost);                         // before the round is destroyed
#include "game/MetaSimulation.h"
#include "game/telemetry/RoundTelemetry.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/root/ZidorRoundEvents.h"

namespace Brackwen::Client {

class RoundReport {
public:
    RoundReport(Ref<Sim::ZidorSim> round, Ref<MetaSimulation> player);

    // `cost` is the price of the round.
    void End(const ZidorRoundEndEvent& end, DeferredClient::CommandDispatcher& commands,
             const std::vector<SpendableAndAmount>& cost) const;

private:
    const Ref<Sim::ZidorSim> _round;
    const Ref<MetaSimulation> _player;
    const RoundTelemetry _telemetry;
};

} // namespace Brackwen::Client
