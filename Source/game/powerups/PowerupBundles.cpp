#include "game/powerups/PowerupBundles.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/RollStrategy.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/resources/Payments.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoPrebingoPowerupRoll, Category("prebingo_powerup_rolls"), QZ_KEY(PowerupRollsAvailable, "roll_tables"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

QZ_RECORD(PowerupDrawQuest, IsPremium, PowerUp, ZidorRoom, AdventurePoint)

std::vector<SerializedCost> Serialize(const std::vector<SpendableAndAmount>& costs) {
    std::vector<SerializedCost> serialized;
    for (const auto& [spendable, amount] : costs)
        if (const auto resource = spendable.As<Resource>()) serialized.push_back({resource->GetProtoId(), amount});
    return serialized;
}

void RefundRound(MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room, const std::vector<SerializedCost>& costs) {
    std::vector<SpendableAndAmount> paid;
    for (const auto& [id, amount] : costs)
        if (const Ref<Resource> resource = sim.Resources()->Find(id)) paid.push_back({resource, amount});
    if (paid.empty()) return;
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "pve",
                                         .Cat02 = "campaign_refund",
                                         .Name = room ? std::string(room->ProtoName()) : "",
                                         .Instance = room.ProtoID(),
                                         .Push = true});
    Refund(sim, paid);
    sim.Publish(PopSourceSinkFieldsEvent());
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

static bool IsRoomThere(const Adventures::AdventurePoint& point, const ProtoRef<ProtoZidorRoom>& room,
                        IFailedPreconditionHandler& failed) {
    return (room && point.ActiveZidorRooms.Contains(room)) ||
           Refuse(failed, Format("There is no room '{0}' at '{1}'", room, point.Proto()->ProtoPath()));
}

int32_t CountBundles(const Adventures::AdventurePoint& point, const ProtoRef<ProtoZidorRoom>& room, int32_t numCards) {
    const Ref<ZidorRoom>* activeRoom = room ? point.ActiveZidorRooms.Find(room) : nullptr;
    if (!activeRoom) return 0;
    const Ref<MetaSimulation> sim = point.MetaSim();
    const bool isSplit = room->GetPowerupsSplitByCard(sim);
    const auto waiting =
        static_cast<int32_t>((*activeRoom)->RoomPowerups->GetPowerupsBundles(numCards, isSplit).size());
    return std::max(waiting, sim->HasPowerupsInUnsettledRound(room, numCards, isSplit) ? 1 : 0);
}

RollPowerupBundleContext::RollPowerupBundleContext(Ref<MetaSimulation> sim, const RollPowerupBundleCmd& command)
    : PowerupRollCostContext(sim), Command(RefTo(const_cast<RollPowerupBundleCmd*>(&command))) {
    const Adventures::AdventurePoint& point = *command.AdventurePointRef.Instance();
    NumRoundsPlayed = point.CompletionCount();
    NumBundles = CountBundles(point, command.ZidorRoomProtoRef, command.NumCards);
}
void RollPowerupBundleContext::Describe(DescriptionOf<RollPowerupBundleContext>& type) {
    type.Base<PowerupRollCostContext>().Field("Command", &RollPowerupBundleContext::Command);
}

QZ_COMMAND(RollPowerupBundleCmd, "meta_sim_commands.roll_powerup_bundle", IsPremium, NumCards, ZidorRoomProtoRef,
           AdventurePointRef)
Ref<RollPowerupBundleContext> RollPowerupBundleCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                  const SharedViews&) const {
    return New<Context>(sim, *this);
}

const Array<Ref<BundleRollTables>>& RollPowerupBundleCmd::TablesByRoll() const {
    const RollSettings& settings = *ZidorRoomProtoRef->PowerupRollSettings;
    return IsPremium ? settings.PremiumRollsAvailable : settings.StandardRollsAvailable;
}

bool RollPowerupBundleCmd::CheckAdditionalPreconditions(Context&, IFailedPreconditionHandler& failed) const {
    if (!IsRoomThere(*AdventurePointRef.Instance(), ZidorRoomProtoRef, failed)) return false;
    return !TablesByRoll().empty() ||
           Refuse(failed, Format("Room '{0}' has no such powerups to roll", ZidorRoomProtoRef));
}

void RollPowerupBundleCmd::PreExecute(Context& context) const {
    context.Sim()->Publish(SetSourceSinkFieldsEvent{.Cat01 = "pve",
                                                    .Cat02 = "campaign",
                                                    .Name = std::string(ZidorRoomProtoRef->ProtoName()),
                                                    .Instance = ZidorRoomProtoRef.ProtoID()});
}

// Advances `index` to the next tables in the schedule. Returns false if there are none.
static bool Advance(int32_t& index, const Array<Ref<BundleRollTables>>& schedule) {
    const bool isNext = index < std::ssize(schedule) - 1;
    index += isNext;
    return isNext;
}

void RollPowerupBundleCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    const Ref<Adventures::AdventurePoint>& point = AdventurePointRef.Instance();
    const Ref<ZidorRoom> room = point->ActiveZidorRooms.At(ZidorRoomProtoRef);
    ZidorRoomPowerups& powerups = *room->RoomPowerups;
    sim.PowerupReinforcement()->ResetConsecutiveRollSkipsCount();

    // The index may be past the end, because a patch may have shortened the list since the last roll.
    const int32_t index = IsPremium ? powerups.PremiumRollsIndex : powerups.StandardRollsIndex;
    const auto last = static_cast<int32_t>(TablesByRoll().size()) - 1;
    const auto rollContext = New<PowerupRollContext>(point, room);
    Array<ProtoRef<ProtoPowerup>> bundle;
    try {
        for (const Ref<RollTables>& table : TablesByRoll()[static_cast<size_t>(std::min(index, last))]->RollTables) {
            const ProtoRef<ProtoPowerup> powerup = Draw(*table, bundle.size(), rollContext);
            bundle.push_back(powerup);
            sim.Publish(PowerupDrawQuest{IsPremium, powerup.Proto(), ZidorRoomProtoRef.Proto(), point->Proto()});
        }
    } catch (...) { // a table may contain no powerup for this player
        Refund(sim, context.SpentCosts);
        throw;
    }
    point->AddAvailablePowerupsBundle(std::move(bundle), ZidorRoomProtoRef, NumCards, IsPremium,
                                      Serialize(context.SpentCosts));

    // Once premium rolls have reached the last premium tables, they advance the standard tables instead.
    const RollSettings& settings = *ZidorRoomProtoRef->PowerupRollSettings;
    if (!IsPremium || !Advance(powerups.PremiumRollsIndex, settings.PremiumRollsAvailable))
        Advance(powerups.StandardRollsIndex, settings.StandardRollsAvailable);
    ++powerups.TotalRollCounter;
}

ProtoRef<ProtoPowerup> RollPowerupBundleCmd::Draw(const RollTables& table, size_t,
                                                  const Ref<PowerupRollContext>& context) const {
    for (const auto& entry : table.Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), context))
        return entry->Powerup;
    throw InvalidOperationException(Format("A table of room '{0}' yields no powerup", ZidorRoomProtoRef));
}

void DEBUG_CheatRollPowerupBundleCmd::Describe(DescriptionOf<DEBUG_CheatRollPowerupBundleCmd>& type) {
    using Self = DEBUG_CheatRollPowerupBundleCmd;
    type.Base<RollPowerupBundleCmd>();
    DescribeCommand(type, &NewObject<Self>,
                    {"meta_sim_commands.DEBUG_roll_powerup_bundle", &TypeOf<RollPowerupBundleContext>()});
    QZ_EACH(QZ_SERIALIZED_FIELD, SelectedPowerups)
}
ProtoRef<ProtoPowerup> DEBUG_CheatRollPowerupBundleCmd::Draw(const RollTables& table, size_t index,
                                                             const Ref<PowerupRollContext>& context) const {
    return index < SelectedPowerups.size() ? SelectedPowerups[index]
                                           : RollPowerupBundleCmd::Draw(table, index, context);
}

QZ_COMMAND(ClearPowerupBundleCmd, "meta_sim_commands.clear_powerup_bundle", AdventurePoint, ZidorRoom, NumCards)
bool ClearPowerupBundleCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                         IFailedPreconditionHandler& failed) const {
    const Adventures::AdventurePoint& point = *AdventurePoint.Instance();
    if (!IsRoomThere(point, ZidorRoom, failed)) return false;
    const ZidorRoomPowerups& powerups = *point.ActiveZidorRooms.At(ZidorRoom)->RoomPowerups;
    return !powerups.HasPowerupsBundle(NumCards, ZidorRoom->GetPowerupsSplitByCard(RefTo(&sim))) ||
           Refuse(failed, "The powerups are waiting for a round");
}
void ClearPowerupBundleCmd::Apply(MetaSimulation&) const {
    AdventurePoint.Instance()->ClearPowerupsBundles(ZidorRoom, NumCards);
}

QZ_COMMAND(PlayerClosedPowerupRollCmd, "meta_sim_commands.player_closed_powerup_roll")
void PlayerClosedPowerupRollCmd::Apply(MetaSimulation& sim) const {
    Ref<LinkIdManager> links;
    if (sim.PersistencyStore()->TryLoad<LinkIdManager>(LinkIdManager::PID(), links)) links->UnlockLinkId();
}

} // namespace Brackwen::Sim::Meta::Commands
