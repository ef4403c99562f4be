#include "game/tutorial/TutorialCommands.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/Reward.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/tutorial/TutorialEvents.h"

namespace Brackwen::Sim::Meta::Commands {

void FTUEStepCmdBase::DescribeBase(TypeDescription& type) {
    MetaCommand::DescribeBase(type);
    type.Property("ProtoStep", &FTUEStepCmdBase::ProtoStep);
}
Ref<ProtoFTUEStep> FTUEStepCmdBase::ProtoStep() const {
    return ProtoSequenceRef ? ProtoSequenceRef->Item(StepIndex) : nullptr;
}
void FTUEStepCmdBase::SetProtoStep(const Ref<ProtoFTUEStep>& step) {
    if (!step) return;
    ProtoSequenceRef = step->Sequence;
    StepIndex = step->Index();
}

QZ_COMMAND(StartFTUEStepCmd, "meta_sim_commands.start_ftue_step", ProtoSequenceRef, StepIndex)
void StartFTUEStepCmd::Apply(MetaSimulation& sim) const { sim.StartFTUEStep(ProtoSequenceRef.Proto(), StepIndex); }

QZ_COMMAND(EndFTUEStepCmd, "meta_sim_commands.end_ftue_step", ProtoSequenceRef, StepIndex, StepDuration, SequenceIndex,
           LastStep)
bool EndFTUEStepCmd::CheckAdditionalPreconditions(MetaSimulation&, IFailedPreconditionHandler&) const {
    return ProtoSequenceRef && StepIndex >= 0 && StepIndex < ProtoSequenceRef->Count();
}
void EndFTUEStepCmd::Apply(MetaSimulation& sim) const {
    sim.EndFTUEStep(ProtoSequenceRef.Proto(), StepIndex);
    sim.IncrementFTUEStepCount();
    sim.Publish(CheckEnableDailyRewardsEvent());
    const auto& step = *ProtoSequenceRef->Item(StepIndex);
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::FTUE,
                            {{"sequence_name", ProtoSequenceRef->ProtoName()},
                             {"step_name", step.Name},
                             {"step_description", step.Description},
                             {"total_step_count", sim.FTUEStepCount()},
                             {"step_index", StepIndex},
                             {"step_duration", StepDuration.TotalMilliseconds()},
                             {"sequence_index", SequenceIndex},
                             {"last_step", LastStep}});
}

QZ_COMMAND(EndAllFTUEStepsCmd, "meta_sim_commands.end_all_ftue_steps")
void EndAllFTUEStepsCmd::Apply(MetaSimulation& sim) const {
    sim.EndAllFTUESteps();
    sim.Publish(CheckEnableDailyRewardsEvent());
}

void FTUEGrantLootCmd::Describe(DescriptionOf<FTUEGrantLootCmd>& type) {
    using Self = FTUEGrantLootCmd;
    DescribeCommand(type, &NewObject<Self>, {"meta_sim_commands.ftue_grant_loot", &TypeOf<Context>()});
    QZ_EACH(QZ_SERIALIZED_FIELD, GrantLootEffectRef)
    type.Method("IsGranted", &Self::IsGranted, {"sim"});
}
bool FTUEGrantLootCmd::CheckAdditionalPreconditions(MetaSimulation&, IFailedPreconditionHandler&) const {
    return GrantLootEffectRef && GrantLootEffectRef->Loot;
}
bool FTUEGrantLootCmd::IsGranted(const Ref<MetaSimulation>& sim) const {
    return sim->GrantedFTUELoot.Contains(GrantLootEffectRef);
}
void FTUEGrantLootCmd::Apply(MetaSimulation& sim) const {
    sim.GrantedFTUELoot.Add(GrantLootEffectRef);
    ClaimLoot(sim, RollLoot(*GrantLootEffectRef->Loot, New<LootMetaSimContext>(RefTo(&sim))));
}

static std::vector<Ref<Adventures::AdventurePoint>> PointsOf(MetaSimulation& sim,
                                                             const ProtoRef<ProtoAdventurePoint>& proto) {
    std::vector<Ref<Adventures::AdventurePoint>> points;
    for (const Ref<Adventures::Adventure>& adventure : sim.AdventureManager()->GetAdventures())
        for (const Ref<Adventures::AdventurePoint>& point : adventure->GetPoints(proto.Proto()))
            points.push_back(point);
    return points;
}

QZ_COMMAND(FTUEUnlockAdventurePointCmd, "meta_sim_commands.ftue_unlock_adventure_point", AdventurePointRef)
void FTUEUnlockAdventurePointCmd::Apply(MetaSimulation& sim) const {
    for (const Ref<Adventures::AdventurePoint>& point : PointsOf(sim, AdventurePointRef))
        if (point->State() == PointState::Locked) point->Unlock();
}

QZ_COMMAND(FTUECompleteAdventurePointCmd, "meta_sim_commands.ftue_complete_adventure_point", AdventurePointRef)
void FTUECompleteAdventurePointCmd::Apply(MetaSimulation& sim) const {
    for (const Ref<Adventures::AdventurePoint>& point : PointsOf(sim, AdventurePointRef))
        if (point->State() == PointState::Locked || point->State() == PointState::Unlocked) point->Complete(false);
}

QZ_COMMAND(DEBUG_DisableFTUECmd, "meta_sim_commands.DEBUG_disable_ftue")
void DEBUG_DisableFTUECmd::Apply(MetaSimulation& sim) const { sim.DisableFtue(); }

} // namespace Brackwen::Sim::Meta::Commands
