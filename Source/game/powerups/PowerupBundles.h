#pragma once
// Before a round, players roll bundles of powerups for the room that they are going to play in: one powerup from each
// of the room's tables. The room keeps the bundles (ZidorRoom.h) until the round begins. PowerupRolls.h has the room's
// content.
//
//     auto roll = New<RollPowerupBundleCmd>();
//     roll->ZidorRoomProtoRef = room;
//     roll->AdventurePointRef = point;
//     roll->NumCards = 2;
//     co_await dispatcher.CheckAndDispatchAsync(roll);
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "game/zidor/content/PowerupRolls.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {

// Tables for powerup rolls that don't belong to a room.
class ProtoPrebingoPowerupRoll final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrebingoPowerupRoll>& type);

    Array<Ref<BundleRollTables>> PowerupRollsAvailable;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// The player got a powerup in a bundle. For quests.
struct PowerupDrawQuest {
    bool IsPremium = false;
    Ref<ProtoPowerup> PowerUp;
    Ref<ProtoZidorRoom> ZidorRoom;
    Ref<ProtoAdventurePoint> AdventurePoint;
    static void Describe(DescriptionOf<PowerupDrawQuest>& type);
};

std::vector<SerializedCost> Serialize(const std::vector<SpendableAndAmount>& costs); // only those in resources

// Gives back what the player has paid for a round in this room, or for its powerups.
void RefundRound(MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room, const std::vector<SerializedCost>& costs);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class RollPowerupBundleCmd;

// Counts the bundles that wait for the round. The price of the next bundle depends on this number. It's at least 1
// while an earlier round may still give back its bundles. Otherwise, players who never reach their rounds could roll
// for free each time.
int32_t CountBundles(const Adventures::AdventurePoint& point, const ProtoRef<ProtoZidorRoom>& room, int32_t numCards);

// The prices in the room's content see it as a PowerupRollCostContext.
class RollPowerupBundleContext final : public PowerupRollCostContext, public ICostAwareContext {
public:
    RollPowerupBundleContext(Ref<MetaSimulation> sim, const RollPowerupBundleCmd& command);
    static void Describe(DescriptionOf<RollPowerupBundleContext>& type);
    void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) override { SpentCosts = costs; }

    const Ref<RollPowerupBundleCmd> Command;
    std::vector<SpendableAndAmount> SpentCosts;
};

class RollPowerupBundleCmd : public ContextualMetaCommand<RollPowerupBundleContext> {
public:
    using RollTables = ProtoRandomTable<PowerupRollContext, PowerupBundlePowerupEntry>;

    static void Describe(DescriptionOf<RollPowerupBundleCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePointRef.RequireResolve(sim); }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    bool IsPremium = false;
    int32_t NumCards = 0;
    ProtoRef<ProtoZidorRoom> ZidorRoomProtoRef;
    SimInstanceRef<Adventures::AdventurePoint> AdventurePointRef;

protected:
    virtual ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t place,
                                        const Ref<PowerupRollContext>& context) const;

private:
    const Array<Ref<BundleRollTables>>& Schedule() const;
};

// Rolls a bundle whose first powerups are chosen by the tester.
class DEBUG_CheatRollPowerupBundleCmd final : public RollPowerupBundleCmd {
public:
    static void Describe(DescriptionOf<DEBUG_CheatRollPowerupBundleCmd>& type);

    std::vector<ProtoRef<ProtoPowerup>> SelectedPowerups;

protected:
    ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t place,
                                const Ref<PowerupRollContext>& context) const override;
};

// Clears the bundles of a room whose round has begun. There should be none, because paying for the round takes them
// all. If there are any, they wait for another round, and the command is refused: otherwise, players could throw them
// away, and roll for free again and again.
class ClearPowerupBundleCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClearPowerupBundleCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePoint.RequireResolve(sim); }
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<Adventures::AdventurePoint> AdventurePoint;
    ProtoRef<ProtoZidorRoom> ZidorRoom;
    int32_t NumCards = 0;
};

// The player left the screen for rolling. Later telemetry events get a new link id (LinkIdManager.h).
class PlayerClosedPowerupRollCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<PlayerClosedPowerupRollCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
