#include "game/quests/QuestCommands.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestKinds.h"
#include "game/quests/QuestManager.h"
#include "game/telemetry/DebugEvent.h"
#include "game/telemetry/SourceSinkEvents.h"

#include <algorithm>

namespace Brackwen::Sim::Meta::Commands {

using Quests::QuestContext;

QZ_COMMAND(ClaimQuestRewardsCmd, "meta_sim_commands.claim_quest_rewards", QuestRef)

void ClaimQuestRewardsCmd::PreExecute(MetaSimulation& sim) const {
    const Ref<QuestSlot> slot = sim.QuestManager()->FindSlot(Quest());
    const Ref<ProtoQuestSlot> protoSlot = slot ? slot->Proto() : nullptr;
    const Ref<ProtoQuest> proto = Quest()->Proto();
    if (!protoSlot || !proto) return;
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "quests",
                                         .Cat02 = std::string(protoSlot->ProtoName()),
                                         .Name = std::string(proto->ProtoName()),
                                         .Instance = static_cast<int32_t>(Quest()->InstanceID().RawEncodedID())});
}

void ClaimQuestRewardsCmd::Apply(MetaSimulation& sim) const {
    const Ref<QuestSlot> slot = sim.QuestManager()->FindSlot(Quest());
    const std::string channel = GetType().FullName();
    if (!slot)
        QzLogger::LogWarning(channel, "[{0}] The quest {1} was claimed normally but not in any slot: {2} ",
                             sim.Player()->QzID(), Quest()->FriendlyName(), Quest()->FriendlyDescription());
    else if (!slot->HasUnClaimedActiveQuest(Quest()))
        QzLogger::LogWarning(channel, "[{0}] The quest {1} was claimed but still keep claiming: {2} ",
                             sim.Player()->QzID(), Quest()->FriendlyName(), Quest()->FriendlyDescription());
    else if (!Quest()->TryCompleteQuest()) // also stops progress updates, so that the reward can't lower the progress
        return;
    if (const auto rewards = Quest()->Rewards()) Reward(sim, *rewards, Quest()->Context());
    if (slot) slot->CompleteQuest(Quest());
}

QZ_COMMAND(ClaimQuestProgressAwardCmd, "meta_sim_commands.claim_quest_progress_award", QuestSlotRef,
           ProtoQuestProgressReward)

bool ClaimQuestProgressAwardCmd::CheckAdditionalPreconditions(MetaSimulation&, IFailedPreconditionHandler&) const {
    return QuestSlotRef.Instance()->HasReward(ProtoQuestProgressReward);
}

void ClaimQuestProgressAwardCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "quests",
                                         .Cat02 = std::string(QuestSlotRef.Instance()->Proto()->ProtoName()),
                                         .Name = std::string(ProtoQuestProgressReward->ProtoName())});
}

void ClaimQuestProgressAwardCmd::Apply(MetaSimulation& sim) const {
    QuestSlot& slot = *QuestSlotRef.Instance();
    if (slot.IsClaimed(ProtoQuestProgressReward)) {
        const int64_t player = sim.Player()->QzID();
        const std::string message =
            Format("Check claim prize {0} ApplySimConsequences :: ClaimQuestProgressAwardCmd {1}", player,
                   ProtoQuestProgressReward);
        QzLogger::LogWarning(GetType().Name(), "[Server] {0}", message);
        sim.Publish(DebugEvent{"[Client] " + message, player});
    }
    Reward(sim, *ProtoQuestProgressReward->Rewards, New<LootMetaSimContext>(RefTo(&sim)));
    slot.ClaimProgressLoot(ProtoQuestProgressReward);
}

void ClaimFulfillmentQuestCmd::Describe(DescriptionOf<ClaimFulfillmentQuestCmd>& type) {
    using Self = ClaimFulfillmentQuestCmd;
    DescribeCommand(type, &NewObject<Self>, {"meta_sim_commands.claim_quest", &TypeOf<Context>()});
    QZ_EACH(QZ_SERIALIZED_FIELD, QuestRef)
    type.Method("CanClaim", &Self::CanClaim, {"sim"});
}

bool ClaimFulfillmentQuestCmd::CanClaim(const Ref<MetaSimulation>& sim) const {
    const Ref<ProtoQuestFulfillment> quest = QuestRef.Proto();
    const auto& claimed = sim->ClaimedFulfillmentQuests;
    return quest && quest->Category == Proto::eQuestCategory::None && quest->CheckQuestRequirements(sim, nullptr) &&
           quest->IsFulfilled(sim) && std::ranges::find(claimed, QuestRef) == claimed.end();
}

void ClaimFulfillmentQuestCmd::Apply(MetaSimulation& sim) const {
    const Ref<ProtoQuestFulfillment> quest = QuestRef.Proto();
    if (quest->Rewards) Reward(sim, *quest->Rewards, New<QuestContext>(RefTo(&sim), quest));
    sim.ClaimedFulfillmentQuests.push_back(QuestRef);
}

// The client only counts events from bingo rounds. Quests count events from the player's simulation themselves.
static bool IsCountedByClient(const QuestEventBased& quest) {
    const Ref<ProtoQuestEventBased> proto = quest.Proto();
    return proto && proto->Kind().HappensInRounds();
}

QZ_COMMAND(ProgressQuestCmd, "meta_sim_commands.progress_quest", QuestRef, ObjectiveIndex, Progress, Ignore)
void ProgressQuestCmd::Apply(MetaSimulation&) const {
    if (Ignore)
        QzLogger::LogError("ProgressQuestCmd",
                           "Phew, just saved the game from an OOS :O.  Please find a better fix when time permits.");
    else if (const auto quest = QuestRef.Instance().As<QuestEventBased>(); quest && IsCountedByClient(*quest))
        quest->CreditProgress(ObjectiveIndex, Progress);
}

QZ_COMMAND(SyncQuestAvailabilityCmd, "meta_sim_commands.sync_quest_availability")
void SyncQuestAvailabilityCmd::Apply(MetaSimulation& sim) const { sim.QuestManager()->UpdateQuestSlots(); }

QZ_COMMAND(DEBUG_IncrementQuestProgressCmd, "meta_sim_commands.DEBUG_increment_quest_progress", QuestRef, Progress)
void DEBUG_IncrementQuestProgressCmd::Apply(MetaSimulation&) const {
    const auto quest = QuestRef.Instance().As<QuestEventBased>();
    if (!quest) return;
    const auto unfinished = std::ranges::find_if(
        quest->Objectives(), [](const auto& objective) { return objective.Current != objective.Goal; });
    quest->CreditProgress(static_cast<int32_t>(unfinished - quest->Objectives().begin()), Progress);
}

QZ_COMMAND(DEBUG_ResetQuestSlotCmd, "meta_sim_commands.DEBUG_reset_quest_slot", QuestSlotRef)
void DEBUG_ResetQuestSlotCmd::Apply(MetaSimulation& sim) const {
    QuestSlot& slot = *QuestSlotRef.Instance();
    slot.Reset();
    if (slot.Proto()->Category != Proto::eQuestCategory::Event) return;
    for (const Ref<ISimInstance>& instance : sim.SimInstances())
        if (const auto event = instance.As<ScheduledEvent>(); event && event->IsActive()) event->StartQuests();
}

QZ_COMMAND(DEBUG_IncrementEventQuestsCmd, "meta_sim_commands.DEBUG_increment_event_quests")

} // namespace Brackwen::Sim::Meta::Commands
