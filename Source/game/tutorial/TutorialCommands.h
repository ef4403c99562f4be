#pragma once
// The commands for the player's progress in the tutorial. The client sends one for each step or effect that changes it.
//
//     auto end = New<EndFTUEStepCmd>();
//     end->SetProtoStep(step);
//     end->StepDuration = clock.Elapsed() - started;
#include "game/commands/SimCommand.h"
#include "game/tutorial/Effects.h"

namespace Brackwen::Sim::Meta::Commands {

class FTUEStepCmdBase : public MetaCommand {
public:
    static void DescribeBase(TypeDescription& type);
    Ref<ProtoFTUEStep> ProtoStep() const; // throws ArgumentOutOfRangeException if the sequence has no such step
    void SetProtoStep(const Ref<ProtoFTUEStep>& step);

    ProtoRef<ProtoFTUESequence> ProtoSequenceRef;
    int32_t StepIndex = 0;
};

class StartFTUEStepCmd final : public FTUEStepCmdBase {
public:
    static void Describe(DescriptionOf<StartFTUEStepCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class EndFTUEStepCmd final : public FTUEStepCmdBase {
public:
    static void Describe(DescriptionOf<EndFTUEStepCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    // For the telemetry.
    TimeSpan StepDuration;
    int32_t SequenceIndex = 0; // index of the sequence in the main tutorial
    bool LastStep = false;
};

class EndAllFTUEStepsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<EndAllFTUEStepsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class FTUEGrantLootCmd final : public MetaCommand {
public:
    explicit FTUEGrantLootCmd(ProtoRef<GrantLootEffect> effect = {}) : GrantLootEffectRef(std::move(effect)) {}
    static void Describe(DescriptionOf<FTUEGrantLootCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;
    bool IsGranted(const Ref<MetaSimulation>& sim) const;

    ProtoRef<GrantLootEffect> GrantLootEffectRef;
};

// Unlocks every adventure point with this content.
class FTUEUnlockAdventurePointCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<FTUEUnlockAdventurePointCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoAdventurePoint> AdventurePointRef;
};
class FTUECompleteAdventurePointCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<FTUECompleteAdventurePointCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoAdventurePoint> AdventurePointRef;
};

class DEBUG_DisableFTUECmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_DisableFTUECmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
