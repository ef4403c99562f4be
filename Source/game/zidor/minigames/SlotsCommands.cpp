#include "game/zidor/minigames/SlotsCommands.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/LootEvents.h"
#include "game/loot/Reward.h"
#include "game/stats/StatTracker.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/minigames/SlotsManager.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(PlaySlotsQuest, Minigame, BetAmount)

void StartSlotMachineCmdContext::Describe(DescriptionOf<StartSlotMachineCmdContext>& type) {
    type.Base<MetaSimContext>().Field("Minigame", &StartSlotMachineCmdContext::Minigame);
}
QZ_COMMAND(StartSlotMachineCmd, "meta_sim_commands.start_slot_machine", Minigame)
Ref<StartSlotMachineCmdContext> StartSlotMachineCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                   const SharedViews&) const {
    return New<Context>(sim, Minigame.Proto());
}
bool StartSlotMachineCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    return !context.Sim()->SlotsManager()->IsSlotMachineRunning(context.Minigame) ||
           Refuse(failed, Format("Slot machine {0} is running", Minigame));
}
void StartSlotMachineCmd::Apply(Context& context) const {
    context.Sim()->SlotsManager()->StartSlotsGame(context.Minigame);
}

void SetSlotsBetLevelCmdContext::Describe(DescriptionOf<SetSlotsBetLevelCmdContext>& type) {
    type.Base<StartSlotMachineCmdContext>().Field("BetLevel", &SetSlotsBetLevelCmdContext::BetLevel);
}
QZ_COMMAND(SetSlotsBetLevelCmd, "meta_sim_commands.set_slots_bet_level", Minigame, BetLevel)
Ref<SetSlotsBetLevelCmdContext> SetSlotsBetLevelCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                   const SharedViews&) const {
    return New<Context>(sim, Minigame.Proto(), BetLevel);
}
bool SetSlotsBetLevelCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    return context.Sim()->SlotsManager()->HasBetLevel(context.Minigame, BetLevel) ||
           Refuse(failed, Format("Slot machine {0} has no bet level {1}", Minigame, BetLevel));
}
void SetSlotsBetLevelCmd::Apply(Context& context) const {
    context.Sim()->SlotsManager()->SetBetLevel(context.Minigame, BetLevel);
}

void PlaySlotsMinigameCmdContext::Describe(DescriptionOf<PlaySlotsMinigameCmdContext>& type) {
    type.Implements<IMinigameCostContext>();
    type.Field("Minigame", &PlaySlotsMinigameCmdContext::Minigame);
}
QZ_COMMAND(PlaySlotsMinigameCmd, "meta_sim_commands.play_slots_minigame", Minigame)
Ref<PlaySlotsMinigameCmdContext> PlaySlotsMinigameCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                     const SharedViews&) const {
    return New<Context>(sim, Minigame.Proto(), sim->SlotsManager()->GetCostToPlay(Minigame.Proto()));
}
void PlaySlotsMinigameCmd::PreExecute(Context& context) const {
    const std::string& name = Minigame->TelemetryName;
    context.Sim()->Publish(
        SetSourceSinkFieldsEvent{.Cat01 = "minigame", .Cat02 = "slots", .Name = name.empty() ? "invalid" : name});
}
void PlaySlotsMinigameCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    const std::vector<GeneratedLoot> loot = sim.SlotsManager()->SpinSlotsGame(context.Minigame);
    {
        const auto group = PublishEventGroup(sim.EventDispatcher(), context.Sim(), LootGeneratedEvent{loot});
        GrantLoot(sim, loot, {.Celebration = false}); // the reels already show the win
    }
    sim.Publish(PlaySlotsQuest{context.Minigame, context.BetAmount});
    sim.Stats()->ReportStat({Minigame->StatId->Id, 1});
    sim.Stats()->ReportStat({"ltv_slots_played", 1});
}

QZ_COMMAND(SeenSlotUnlockCmd, "meta_sim_commands.seen_slot_unlock", Slot)
void SeenSlotUnlockCmd::Apply(MetaSimulation& sim) const {
    // Ignores unknown ids, because they would only take up space in the player's state.
    if (Slot) sim.SeenSlotUnlocks[Slot.ProtoID()] = Slot;
}

} // namespace Brackwen::Sim::Meta::Commands
