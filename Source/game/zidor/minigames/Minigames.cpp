#include "game/zidor/minigames/Minigames.h"

#include "game/MetaSimulation.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

void IMinigameCostContext::Describe(DescriptionOf<IMinigameCostContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Property("BetAmount", &IMinigameCostContext::GetBetAmount);
}

CONTENT(ProtoMinigame, Category("minigames"), KEY(FeatureUnlockRequirement, "feature_requirement"),
        KEY(StatId, "stat_id").Required(), KEY(TelemetryName, "telemetry_name"), KEY(BaseBetAmount, "base_bet_amount"),
        KEY(CostPerPlay, "cost_per_play").Required())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(PlaySlotsQuest, Minigame, BetAmount)

void PlaySlotsMinigameCmdContext::Describe(DescriptionOf<PlaySlotsMinigameCmdContext>& type) {
    type.Implements<Proto::IMinigameCostContext>();
    type.Field("Minigame", &PlaySlotsMinigameCmdContext::Minigame);
}

COMMAND(PlaySlotsMinigameCmd, "meta_sim_commands.play_slots_minigame", Minigame)
Ref<PlaySlotsMinigameCmdContext> PlaySlotsMinigameCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                     const SharedViews&) const {
    return New<Context>(sim, Minigame.Proto());
}
void PlaySlotsMinigameCmd::PreExecute(Context& context) const {
    context.Sim()->Publish(
        SetSourceSinkFieldsEvent{.Cat01 = "minigame", .Cat02 = "slots", .Name = Minigame->TelemetryName});
}
void PlaySlotsMinigameCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    sim.Publish(PlaySlotsQuest{context.Minigame, context.BetAmount});
    sim.Stats()->ReportStat({Minigame->StatId->Id, 1});
    sim.Stats()->ReportStat({"ltv_slots_played", 1});
}

} // namespace Brackwen::Sim::Meta::Commands
