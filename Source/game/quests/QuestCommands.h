#pragma once
// Commands for claiming quest rewards and for reporting quest progress from bingo rounds.
//
//     co_await dispatcher.CheckAndDispatchAsync(New<ClaimQuestRewardsCmd>(quest));
//
// These commands grant a reward even if it has already been claimed. Their requirements in the content must ensure that
// each reward is claimed only once.
#include "game/commands/SimCommand.h"
#include "game/quests/QuestSlot.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Meta::Commands {

using Quests::QuestBase;
using Quests::QuestSlot;

class ClaimQuestRewardsCmd final : public MetaCommand {
public:
    explicit ClaimQuestRewardsCmd(const Ref<QuestBase>& quest = {}) : QuestRef(quest) {}
    static void Describe(DescriptionOf<ClaimQuestRewardsCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { QuestRef.RequireResolve(sim); }
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    const Ref<QuestBase>& Quest() const noexcept { return QuestRef.Instance(); }

    SimInstanceRef<QuestBase> QuestRef;
};

class ClaimQuestProgressAwardCmd final : public MetaCommand {
public:
    using RewardRef = ProtoRef<Proto::ProtoQuestProgressReward>;

    explicit ClaimQuestProgressAwardCmd(const Ref<QuestSlot>& slot = {}, RewardRef reward = {})
        : QuestSlotRef(slot), ProtoQuestProgressReward(std::move(reward)) {}
    static void Describe(DescriptionOf<ClaimQuestProgressAwardCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { QuestSlotRef.RequireResolve(sim); }
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<QuestSlot> QuestSlotRef;
    RewardRef ProtoQuestProgressReward;
};

// Claims the reward of a quest with the category "None". Such quests don't belong to a slot.
class ClaimFulfillmentQuestCmd final : public MetaCommand {
public:
    explicit ClaimFulfillmentQuestCmd(ProtoRef<ProtoQuestFulfillment> quest = {}) : QuestRef(std::move(quest)) {}
    static void Describe(DescriptionOf<ClaimFulfillmentQuestCmd>& type);
    bool CanClaim(const Ref<MetaSimulation>& sim) const; // whether the quest is done but not claimed yet
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoQuestFulfillment> QuestRef;
};

class ProgressQuestCmd final : public MetaCommand {
public:
    explicit ProgressQuestCmd(const Ref<QuestBase>& quest = {}, int32_t objectiveIndex = 0, int32_t progress = 0)
        : QuestRef(quest), ObjectiveIndex(objectiveIndex), Progress(progress) {}
    static void Describe(DescriptionOf<ProgressQuestCmd>& type);
    // If the quest no longer exists, the command does nothing instead of failing.
    void ResolveSimInstances(Simulation& sim) override { Ignore = !QuestRef.Resolve(sim); }
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<QuestBase> QuestRef;
    int32_t ObjectiveIndex, Progress;
    bool Ignore = false;
};

class SyncQuestAvailabilityCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SyncQuestAvailabilityCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class DEBUG_IncrementQuestProgressCmd final : public MetaCommand {
public:
    explicit DEBUG_IncrementQuestProgressCmd(const Ref<QuestBase>& quest = {}, int32_t progress = 0)
        : QuestRef(quest), Progress(progress) {}
    static void Describe(DescriptionOf<DEBUG_IncrementQuestProgressCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { QuestRef.RequireResolve(sim); }
    void Apply(MetaSimulation& sim) const override; // credits the first unfinished objective

    SimInstanceRef<QuestBase> QuestRef;
    int32_t Progress;
};

class DEBUG_ResetQuestSlotCmd final : public MetaCommand {
public:
    explicit DEBUG_ResetQuestSlotCmd(const Ref<QuestSlot>& slot = {}) : QuestSlotRef(slot) {}
    static void Describe(DescriptionOf<DEBUG_ResetQuestSlotCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { QuestSlotRef.RequireResolve(sim); }
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<QuestSlot> QuestSlotRef;
};

class DEBUG_IncrementEventQuestsCmd final : public MetaCommand { // does nothing
public:
    static void Describe(DescriptionOf<DEBUG_IncrementEventQuestsCmd>& type);
    void Apply(MetaSimulation&) const override {}
};

} // namespace Brackwen::Sim::Meta::Commands
