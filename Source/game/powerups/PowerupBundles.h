#pragma once
// Before a round, players roll powerup bundles for the room that they are about to play in. A bundle contains one
// powerup from each of the room's tables (PowerupRolls.h). The room stores its bundles until the round starts
// (ZidorRoom.h).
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

// Powerup roll tables that don't belong to a specific room.
class ProtoPrebingoPowerupRoll final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrebingoPowerupRoll>& type);

    Array<Ref<BundleRollTables>> PowerupRollsAvailable;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Published for quests when the player gets a powerup from a bundle.
struct PowerupDrawQuest {
    bool IsPremium = false;
    Ref<ProtoPowerup> PowerUp;
    Ref<ProtoZidorRoom> ZidorRoom;
    Ref<ProtoAdventurePoint> AdventurePoint;
    static void Describe(DescriptionOf<PowerupDrawQuest>& type);
};

std::vector<SerializedCost> Serialize(const std::vector<SpendableAndAmount>& costs); // excludes non-resource costs

// Refunds what the player has paid for a round in this room, or for its powerups.
void RefundRound(MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room, const std::vector<SerializedCost>& costs);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class RollPowerupBundleCmd;

// Returns the number of bundles that are waiting for the next round. The price of another bundle depends on this
// number. The result is at least 1 while an earlier round may still return its bundles. Otherwise, players could roll
// for free indefinitely by never reaching their rounds.
int32_t CountBundles(const Adventures::AdventurePoint& point, const ProtoRef<ProtoZidorRoom>& room, int32_t numCards);

// The context of RollPowerupBundleCmd. Prices in the room's content access it as a PowerupRollCostContext.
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
    virtual ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t index,
                                        const Ref<PowerupRollContext>& context) const;

private:
    const Array<Ref<BundleRollTables>>& TablesByRoll() const;
};

// Rolls a bundle whose first powerups are chosen by the tester.
class DEBUG_CheatRollPowerupBundleCmd final : public RollPowerupBundleCmd {
public:
    static void Describe(DescriptionOf<DEBUG_CheatRollPowerupBundleCmd>& type);

    std::vector<ProtoRef<ProtoPowerup>> SelectedPowerups;

protected:
    ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t index,
                                const Ref<PowerupRollContext>& context) const override;
};

// Clears a room's bundles after the start of a round. Normally, no bundles are left, because paying for the round uses
// them all. If there are any, they are waiting for another round, and the command is refused. Otherwise, players could
// discard their bundles and roll for free indefinitely.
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

// Sent when the player leaves the screen for powerup rolls. Subsequent telemetry events get a new link id
// (LinkIdManager.h).
class PlayerClosedPowerupRollCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<PlayerClosedPowerupRollCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
