#include "game/pass/BattlePass.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/Reward.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(ProtoBattlePassEntry, QZ_KEY(ResourceCap, "resource_cap"), QZ_KEY(Loot, "loot").Required().Validated(),
                QZ_KEY(ReachMilestoneAnimTime, "reach_milestone_anim_time"), QZ_KEY(ImageFields, "images"))
QZ_CONTENT_PART(ProtoBattlePass, QZ_KEY(IsTypeMilestoneGraph, "is_type_milestone_graph"),
                QZ_KEY(MovingAnimTimeBetweenMilestones, "moving_anim_time_between_milestones"),
                QZ_KEY(BattlePassEntries, "entries").Validated())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void BattlePassManager::Describe(DescriptionOf<BattlePassManager>& type) {
    using Self = BattlePassManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _battlePassIndex)
    type.Method("GetIndex", &Self::GetIndex, {"event"});
    type.Method("GetIndex", &Self::IndexOf, {"event"});
    type.Method("IsFull", &Self::IsBarFull, {"event"});
}

// Resets the progress when an event starts, so that recurring events begin with the first reward each time.
void BattlePassManager::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), [this](const ScheduledEventStartedEvent& started) {
        if (const Ref<ProtoScheduledEvent> event = started.Event->Proto()) _battlePassIndex.Remove(event);
    });
}

int32_t BattlePassManager::GetIndex(const Event& event) const {
    const int32_t* index = _battlePassIndex.Find(event);
    return index ? *index : 0;
}

// Clamps the index, because a patch may have shortened the list.
Ref<ProtoBattlePassEntry> BattlePassManager::NextEntry(const Event& event) const {
    const Ref<ProtoScheduledEvent> proto = Current(event);
    const Ref<ProtoEventHUDData> hud = proto ? Current(proto->HUDData) : nullptr;
    if (!hud || !hud->BattlePass || hud->BattlePass->BattlePassEntries.empty()) return {};
    const auto& entries = hud->BattlePass->BattlePassEntries;
    return entries[static_cast<size_t>(std::clamp<int64_t>(GetIndex(event), 0, std::ssize(entries) - 1))];
}

static Ref<Resource> EnergyOf(const MetaSimulation& sim) {
    return sim.Resources()->Find(HardCodedProtoIDs::Resources::EventBarEnergy);
}

bool BattlePassManager::IsFull(const Event& event) const {
    const Ref<ProtoBattlePassEntry> next = NextEntry(event);
    const Ref<Resource> energy = EnergyOf(*MetaSim());
    return next && energy && energy->CanSpend(next->ResourceCap);
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(AwardBattlePassEntryCmd, "meta_sim_commands.award_battle_pass", ScheduledEventProto)
bool AwardBattlePassEntryCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                           IFailedPreconditionHandler& failed) const {
    const BattlePassManager& bars = *sim.BattlePassManager();
    if (bars.IsFull(ScheduledEventProto)) return true;
    const char* why = bars.NextEntry(ScheduledEventProto)
                          ? "Invalid amount of resources.event_bar_energy. Unable to award Battle Pass Entry Loot"
                          : "Invalid battlePassEntry. Unable to award Battle Pass";
    return Refuse(failed, Format("{0} in Event {1}", why, ScheduledEventProto ? ScheduledEventProto->ProtoPath() : ""));
}
void AwardBattlePassEntryCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "event",
                                         .Cat02 = std::string(ScheduledEventProto->ProtoName()),
                                         .Name = "infinite_bar",
                                         .MilestoneIndex = sim.BattlePassManager()->GetIndex(ScheduledEventProto)});
}
void AwardBattlePassEntryCmd::Apply(MetaSimulation& sim) const {
    const Ref<ProtoBattlePassEntry> entry = sim.BattlePassManager()->NextEntry(ScheduledEventProto);
    EnergyOf(sim)->Spend(entry->ResourceCap);
    std::vector<GeneratedLoot> boxes = Reward(sim, *entry->Loot, New<LootMetaSimContext>(RefTo(&sim)));
    const auto last = static_cast<int32_t>(ScheduledEventProto->HUDData->BattlePass->BattlePassEntries.size()) - 1;
    sim.BattlePassManager()->SetIndex(ScheduledEventProto,
                                      std::min(sim.BattlePassManager()->GetIndex(ScheduledEventProto) + 1, last));
    std::erase_if(boxes, [](const GeneratedLoot& item) { return !item.ProtoAs<ProtoPrizeBox>(); });
    if (!boxes.empty()) sim.PendingLootContainers.push_back(std::move(boxes)); // the boxes are opened together
}

QZ_COMMAND(SetBattlePassIndexCmd, "meta_sim_commands.set_battle_pass_index", ScheduledEventProto, NewIndex)
void SetBattlePassIndexCmd::Apply(MetaSimulation& sim) const {
    sim.BattlePassManager()->SetIndex(ScheduledEventProto, NewIndex);
}

} // namespace Brackwen::Sim::Meta::Commands
